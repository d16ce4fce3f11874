import { isEqual, uniqBy } from 'es-toolkit';
import type { ItemId } from '../../../api-v2/ItemId';

/**
 * Takes over what a newer list says of the records that are held already. They stay the same objects, since others hold
 * them, too.
 *
 * @param keep what a list doesn't know, and must not undo
 */
export function renewRecords<Item extends { id: ItemId }>(
  held: readonly Item[] = [],
  listed: readonly Item[],
  keep: (item: Item) => Partial<Item> = () => ({}),
): { records: readonly Item[]; hasChanged: boolean } {
  const heldById = new Map(held.map((item) => [`${item.id}`, item]));
  let hasChanged = false;
  const records = uniqBy(listed, ({ id }) => `${id}`).map((item, index) => {
    const known = heldById.get(`${item.id}`);
    if (!known) {
      hasChanged = true;
      return item;
    }
    const news = Object.entries({ ...item, ...keep(known) }).filter(
      ([name, value]) => !isEqual(value, known[name as keyof Item]),
    );
    if (news.length > 0 || known !== held[index]) hasChanged = true;
    return Object.assign(known, Object.fromEntries(news));
  });
  return { records, hasChanged: hasChanged || records.length !== held.length };
}
