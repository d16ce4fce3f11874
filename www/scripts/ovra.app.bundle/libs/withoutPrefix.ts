/** The entries whose key does not begin with the prefix; the very same record when that is all of them. */
export function withoutPrefix<Value>(
  record: Readonly<Record<string, Value>>,
  prefix: string,
): Readonly<Record<string, Value>> {
  const entries = Object.entries(record);
  const kept = entries.filter(([key]) => !key.startsWith(prefix));
  return kept.length === entries.length ? record : Object.fromEntries(kept);
}
