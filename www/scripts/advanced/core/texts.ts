/** The translations of one language, as the web service puts them on the page. */
export type Localization = {
  /** Such as "en_US" or "de". */
  lang?: string;
  messages?: readonly { key: string; value: string }[];
};

/** The language that the texts are written in. */
export const SOURCE_LANGUAGE = 'en_US';

const indexes = new WeakMap<Localization, ReadonlyMap<string, string>>();

/** Gives a text in the user's language, or as it is where there is no translation. */
export function _(text: string): string {
  const catalogue = globalThis.KZ?.localization;
  if (!catalogue || catalogue.lang === SOURCE_LANGUAGE) return text;
  return indexOf(catalogue).get(text) ?? text;
}

/** Marks a text that is translated later, when it is shown. */
export const N_ = <Text extends string>(text: Text): Text => text;

function indexOf(catalogue: Localization): ReadonlyMap<string, string> {
  const known = indexes.get(catalogue);
  if (known) return known;
  const index = new Map<string, string>();
  for (const { key, value } of catalogue.messages ?? []) {
    if (!index.has(key)) index.set(key, value);
  }
  indexes.set(catalogue, index);
  return index;
}
