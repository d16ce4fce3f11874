import { foldLetters } from '@brinmoor/localization/foldLetters';

/** The entry of a menu to which a key leads from the focused one, by arrow, to either end, or by its first letter. */
export function findByKey(
  { key, ctrlKey, altKey, metaKey }: KeyboardEvent,
  entries: readonly HTMLElement[],
): HTMLElement | undefined {
  const index = entries.indexOf(document.activeElement as HTMLElement);
  if (key === 'ArrowDown') return entries[(index + 1) % entries.length];
  if (key === 'ArrowUp') return entries.at(Math.max(index, 0) - 1);
  if (key === 'Home') return entries[0];
  if (key === 'End') return entries.at(-1);
  if (key.length !== 1 || key === ' ' || ctrlKey || altKey || metaKey) return undefined;
  const following = [...entries.slice(index + 1), ...entries.slice(0, index + 1)];
  const letter = foldLetters(key);
  return following.find(({ lastElementChild }) =>
    foldLetters(lastElementChild?.textContent ?? '').startsWith(letter),
  );
}
