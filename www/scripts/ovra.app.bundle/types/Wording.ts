/**
 * What a widget says: a text of the application, which it translates, or a name that somebody has given. A device called "Doors"
 * keeps that in every language.
 */
export type Wording = string | { readonly given: string };

export const wordsOf = (wording: Wording): string =>
  typeof wording === 'string' ? KZ._(wording) : wording.given;
