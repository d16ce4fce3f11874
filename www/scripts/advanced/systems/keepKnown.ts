import type { ItemId } from '../../api-v2/ItemId';

/** The new list, in which everything that is known already is the same object as before, brought up to date. */
export function keepKnown<Item extends { id: ItemId }>(
  known: readonly Item[],
  listed: readonly Item[],
  update: (known: Item, listed: Item) => void,
): Item[] {
  const byId = new Map(known.map((item) => [`${item.id}`, item]));
  return listed.map((item) => {
    const same = byId.get(`${item.id}`);
    if (same) update(same, item);
    return same ?? item;
  });
}
