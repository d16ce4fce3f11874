/** What a text holds as JSON; nothing when it is none. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The bare value that some web services answer instead of JSON. A page or cut-off JSON is no such value. */
export function bareWord(text: string): string | undefined {
  const word = text.trim();
  return /^[^\s<{["]+$/.test(word) ? word : undefined;
}

/** An answer as JSON holds it; where that is a mere text or number, what `fromText` makes of it. */
export function readBareValue(answer: unknown, fromText: (text: string) => unknown): unknown {
  const value = typeof answer === 'string' ? (parseJson(answer) ?? answer) : answer;
  return typeof value === 'string' || typeof value === 'number' ? fromText(`${value}`.trim()) : value;
}
