const LENGTH = 600_000;

/** Some time ago. The test room has recorded from their beginning on, and nothing in their last ten seconds. */
export function recordedTenMinutes(): { start: Date; end: Date } {
  const end = Math.floor((Date.now() - 3_600_000) / LENGTH) * LENGTH;
  return { start: new Date(end - LENGTH), end: new Date(end) };
}
