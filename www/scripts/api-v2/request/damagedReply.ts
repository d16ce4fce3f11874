/*
 * Some lists hold what users have made over many years, on recorders of every age. There one damaged entry must not
 * cost all the others, so these readers put up with anything.
 */

/** The records of a list. Whatever else stands there is left out. */
export const recordsOf = <Entry extends object>(
  list: readonly (Entry | null)[] | null | undefined,
): readonly Entry[] =>
  Array.isArray(list) ? list.filter((entry) => typeof entry === 'object' && entry) : [];

/** A name, also one that is sent as a number; empty for anything else. */
export const nameOf = (value: string | number | null | undefined): string =>
  typeof value === 'string' || typeof value === 'number' ? `${value}` : '';

/** The texts of a list. Whatever else stands there is left out. */
export const textsOf = (list: readonly string[] | null | undefined): readonly string[] =>
  Array.isArray(list) ? list.filter((entry) => typeof entry === 'string') : [];

/** The whole numbers of a list. Whatever else stands there is left out. */
export const countsOf = (list: readonly number[] | null | undefined): readonly number[] =>
  Array.isArray(list) ? list.filter(Number.isSafeInteger) : [];

/** A whole number, also one written as a text. */
export function countOf(value: string | number | null | undefined, fallback = 0): number {
  const number = typeof value === 'number' ? Math.trunc(value) : Number.parseInt(nameOf(value), 10);
  return Number.isSafeInteger(number) ? number : fallback;
}
