import type { ItemId } from '../../api-v2/ItemId';
import type { ListLink } from '../systems/Link';
import type { Order } from './Order';
import { Orders } from './Orders';

type Named = { readonly id: ItemId; readonly name: string };

const ordersByList = new WeakMap<object, Orders<Named>>();

/**
 * Has the whole client go by a name from the moment in which the order for it is confirmed, also while lists have the old one.
 *
 * @param list brings what is about to be renamed, again and again
 */
export function expectName(
  list: Pick<ListLink<never>, 'correct'>,
  order: Order<string>,
  { id, name }: Named,
): void {
  const orders = ordersByList.get(list) ?? createOrders();
  ordersByList.set(list, orders);
  list.correct = (items: readonly Named[]) => {
    orders.read(items);
    return orders.areAwaited;
  };
  orders.add(order, { replaces: { id, name }, becomes: { id, name: order.sent } });
}

const createOrders = () =>
  new Orders<Named>({
    keyOf: ({ id }) => `${id}`,
    factsOf: ({ name }) => name,
    put: (listed, { name }) => Object.assign(listed, { name }),
  });
