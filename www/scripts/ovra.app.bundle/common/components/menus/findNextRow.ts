import { foldLetters } from '@brinmoor/localization/foldLetters';

/**
 * Where a key leads in a list of rows: the arrows to the next row, around the ends, Home and End to the ends, and a
 * letter to the next row that begins with it.
 * @param texts of the rows
 * @param current the row with the focus, -1 for none
 */
export function findNextRow(texts: readonly string[], current: number, key: string): number | undefined {
  const last = texts.length - 1;
  if (last < 0) return undefined;
  if (key === 'Home') return 0;
  if (key === 'End') return last;
  if (key === 'ArrowDown') return current < last ? current + 1 : 0;
  if (key === 'ArrowUp') return current > 0 ? current - 1 : last;
  if (key.length !== 1 || key === ' ') return undefined;

  const begins = texts.map((text) => foldLetters(text).startsWith(foldLetters(key)));
  const below = begins.indexOf(true, current + 1);
  const found = below === -1 ? begins.indexOf(true) : below;
  return found === -1 ? undefined : found;
}
