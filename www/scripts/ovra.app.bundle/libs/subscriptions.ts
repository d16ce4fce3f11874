import type * as KZWEB2 from '../../api-v2';
import { getServerKey, isOwnedBy } from '../types/StoreUtils';

/** An item that is wanted, and by how many. */
export type Subscription<Item> = { item: Item; count: number };

type Subscriptions<Item> = readonly Subscription<Item>[];

/** Counts a subscriber in or out. Gives the very same list when there was none to count out. */
export function countSubscriber<Item>(
  subscriptions: Subscriptions<Item>,
  item: Item,
  change: 1 | -1,
  identify: (item: Item) => unknown = (itself) => itself,
): Subscriptions<Item> {
  const known = subscriptions.find((each) => identify(each.item) === identify(item));
  if (!known) return change > 0 ? [...subscriptions, { item, count: 1 }] : subscriptions;
  return subscriptions
    .map((each) => (each === known ? { ...known, count: known.count + change } : each))
    .filter(({ count }) => count > 0);
}

/** Leaves out the items of the recorders and web services with the given keys, whoever still wants them. */
export const withoutItemsOf = <Item extends { server: KZWEB2.Server }>(
  subscriptions: Subscriptions<Item>,
  ownerKeys: readonly string[],
): Subscriptions<Item> =>
  subscriptions.filter(({ item }) => !isOwnedBy(getServerKey(item.server), ownerKeys));
