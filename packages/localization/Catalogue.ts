/** The translations of one language by their English texts. A newer list may take the place of the first. */
export type Catalogue = { texts: ReadonlyMap<string, string> };

/** A gettext catalogue as JSON: each English text with its translation, under the name of an application. */
type JsonCatalogue = { locale_data: Record<string, Record<string, unknown>> };

/** Reads a catalogue file; fails when it is something else, such as the error page of a server. */
export function readTexts(json: string): Catalogue['texts'] {
  const { locale_data } = JSON.parse(json) as JsonCatalogue;
  const texts = new Map<string, string>();
  for (const [text, translations] of Object.values(locale_data).flatMap(Object.entries)) {
    // The entry of the empty text is no list: it tells about the file.
    if (Array.isArray(translations)) texts.set(text, String(translations[0]));
  }
  return texts;
}
