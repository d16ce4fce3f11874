import type * as KZWEB2 from '../../api-v2';
import { getServerKey, isOwnedBy } from '../types/StoreUtils';

/** An item that is wanted, and by how many. */
export type Subscription<Item> = { item: Item; count: number };

type Subscriptions<Item> = readonly Subscription<Item>[];

/** Counts a subscriber of each item in or out. Gives the very same list when there was none to count out. */
export function countSubscribers<Item>(
  subscriptions: Subscriptions<Item>,
  items: readonly Item[],
  change: 1 | -1,
  identify: (item: Item) => unknown = (itself) => itself,
): Subscriptions<Item> {
  const counted = new Map(subscriptions.map((each) => [identify(each.item), each]));
  let hasChanged = false;
  for (const item of items) {
    const key = identify(item);
    const known = counted.get(key);
    if (!known && change < 0) continue;
    hasChanged = true;
    const count = (known?.count ?? 0) + change;
    if (count > 0) counted.set(key, { item: known?.item ?? item, count });
    else counted.delete(key);
  }
  return hasChanged ? [...counted.values()] : subscriptions;
}

/** Leaves out the items of the recorders and web services with the given keys, whoever still wants them. */
export const withoutItemsOf = <Item extends { server: KZWEB2.Server }>(
  subscriptions: Subscriptions<Item>,
  ownerKeys: readonly string[],
): Subscriptions<Item> =>
  subscriptions.filter(({ item }) => !isOwnedBy(getServerKey(item.server), ownerKeys));
