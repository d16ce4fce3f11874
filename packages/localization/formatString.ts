/** Fills the placeholders "{0}", "{1}" ... of a translated text. One without a value stays as it is. */
export function formatString(text: string, values: readonly unknown[]): string {
  // In one pass, so that a name such as "$&" or "{1}" comes out as it is.
  return text.replace(/\{(\d+)\}/g, (placeholder, index) =>
    Number(index) < values.length ? String(values[Number(index)]) : placeholder,
  );
}
