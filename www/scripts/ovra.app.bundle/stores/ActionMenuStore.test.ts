/*
 * Fills the menu of a panel group through its actions and reads the titles back in the order that
 * the store keeps. The order number does double duty: it sorts the items, and it is what an item
 * is replaced or deleted by. The store is recycled before each test, so no group begins with a
 * list.
 */
import { beforeEach, expect, test } from 'vitest';
import ActionMenuActions from '../actions/ActionMenuActions';
import { appFlux } from '../libs/appFlux';
import type { ActionMenuItemData } from '../types/ActionMenu';
import ActionMenuStore from './ActionMenuStore';

const createItem = (title: string, order?: number): ActionMenuItemData => ({
  icon: null,
  id: title,
  title,
  order,
});
const setItems = (items: readonly ActionMenuItemData[], panelGroup = 'live') => {
  for (const item of items) ActionMenuActions.setItem({ panelGroup, item });
};
const titles = (panelGroup = 'live') => ActionMenuStore.getItems(panelGroup)?.map(({ title }) => title);

beforeEach(() => appFlux.recycle('ActionMenuStore'));

test('a panel group has its items in their order, and one for each order', () => {
  // `old` and `second` share the order 1, so the later one takes the place of the earlier.
  setItems([createItem('third', 2), createItem('first', 0), createItem('old', 1), createItem('second', 1)]);
  setItems([createItem('other group', 1)], 'videoPush');
  expect(titles()).toEqual(['first', 'second', 'third']);
  expect(titles('videoPush')).toEqual(['other group']);
});

// The next order is one above the larger of 1000 and the highest known: 0, 1 and 2 give 1001,
// while 5000 and 3 give 5001.
test.each([
  { known: [], order: 1001 },
  { known: [0, 1, 2], order: 1001 },
  { known: [1001], order: 1002 },
  { known: [5000, 3], order: 5001 },
])('an item without an order comes after $known as $order', ({ known, order }) => {
  setItems(known.map((taken) => createItem(`item ${taken}`, taken)));
  const item = createItem('new');
  setItems([item]);
  // The store writes the order into the very object it was given, as its maker needs it for
  // deleting.
  expect(item.order).toBe(order);
  expect(titles()?.at(-1)).toBe('new');
});

test('an item that has been deleted is gone, and with the last one the list', () => {
  setItems([createItem('first', 0), createItem('second', 1)]);
  // Neither an unknown order nor a group without a list may disturb what is there.
  ActionMenuActions.deleteItem({ panelGroup: 'live', order: 7 });
  ActionMenuActions.deleteItem({ panelGroup: 'videoPush', order: 0 });
  ActionMenuActions.deleteItem({ panelGroup: 'live', order: 0 });
  expect(titles()).toEqual(['second']);
  ActionMenuActions.deleteItem({ panelGroup: 'live', order: 1 });
  expect(ActionMenuStore.getItems('live')).toBeUndefined();
});
