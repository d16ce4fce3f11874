import { listOf, needed, type Reader } from '../request/reading';

/** What lies on a map or in a group. Those that say nothing of it are left out; a list that can't be read is empty. */
export const itemsOf = <Item>(read: Reader<Item>) => {
  const listItems = listOf(read);
  return needed<Item[]>((sent, name) => (sent ? (listItems(sent, name) ?? []) : undefined));
};
