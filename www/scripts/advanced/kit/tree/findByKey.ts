import { foldLetters } from '@brinmoor/localization/foldLetters';
import type { PlacedRow } from './TreeRow';

/**
 * The row to which a key leads from the present one: by arrow, to either end, or to the next row whose name begins with the
 * letter.
 * @param seen the rows that nothing hides, from the first to the last
 */
export function findByKey<Item>(
  key: string,
  current: PlacedRow<Item>,
  seen: readonly PlacedRow<Item>[],
): PlacedRow<Item> | undefined {
  const index = seen.indexOf(current);
  if (key === 'ArrowDown') return seen[index + 1];
  if (key === 'ArrowUp') return seen[index - 1];
  if (key === 'Home') return seen[0];
  if (key === 'End') return seen.at(-1);
  if (key.length !== 1) return undefined;
  const letter = foldLetters(key);
  const following = [...seen.slice(index + 1), ...seen.slice(0, index)];
  return following.find(({ row }) => foldLetters(row.name).startsWith(letter));
}
