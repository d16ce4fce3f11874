/** Fills the placeholders "{0}", "{1}" ... of a translated text. One without a value stays as it is. */
export function formatString(text: string, values: readonly unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (placeholder, index) =>
    Number(index) < values.length ? String(values[Number(index)]) : placeholder,
  );
}
