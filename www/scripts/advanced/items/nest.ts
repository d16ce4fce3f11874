import type { ItemId } from '../../api-v2/ItemId';
import { groupBy } from '../../api-v2/util/groupBy';

type Nested = { readonly id: ItemId; readonly parentId: ItemId };

/** What stands for "no parent". */
export const ROOT = '0';

/** Arranges folders, or maps, by the id of what they lie in. Those that lie in each other in a circle lie in the root. */
export function nest<Item extends Nested>(items: readonly Item[]): ReadonlyMap<string, readonly Item[]> {
  const byId = new Map(items.map((item) => [`${item.id}`, item]));
  const isInCircle = (item: Item): boolean => {
    const passed = new Set<Item>();
    let above = byId.get(`${item.parentId}`);
    while (above && above !== item && !passed.has(above)) {
      passed.add(above);
      above = byId.get(`${above.parentId}`);
    }
    return above === item;
  };
  return groupBy(items, (item) => (isInCircle(item) ? ROOT : `${item.parentId}`));
}
