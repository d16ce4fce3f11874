import { sumBy } from 'es-toolkit';
import { type ReactNode, useMemo } from 'react';
import type { ListOption } from '../../libs/ListTypes';
import type { CountTexts } from './FilterCount';
import { List } from './List';
import type { ListEntry } from './ListEntry';
import { ListHeader } from './ListHeader';
import { filterTree, useExpandWhileFiltering, useListState } from './listState';

/** Only a folder has `children`. */
type Filed<Item> = { readonly children?: readonly Item[] };

type TreeListProps<Item> = {
  id: string;
  /** All that there is for the user's choice. */
  items: readonly Item[];
  /** Whether the row of an item, or of a folder with just these children, shows a text. */
  containsText: (item: Item, text: string) => boolean;
  /** Gives the row of an item, with the rows below it. As the function above, it is the very same one every time. */
  toRow: (item: Item) => ListEntry;
  texts: CountTexts;
  selections?: readonly ListOption[];
  noItems: ReactNode;
};

/** A list of items in folders. The filter opens them, and leaves in each what it has found there. */
export function TreeList<Item extends Filed<Item>>({
  id,
  items,
  containsText,
  toRow,
  texts,
  selections,
  noItems,
}: TreeListProps<Item>) {
  const { filterText } = useListState(id);
  const filtered = useMemo(
    () =>
      filterText === ''
        ? items
        : filterTree(
            items,
            (item) => containsText(item, filterText),
            (folder, children) => ({ ...folder, children }),
          ),
    [items, containsText, filterText],
  );
  const rows = useMemo(() => filtered.map(toRow), [filtered, toRow]);
  const parentKeys = useMemo(() => getParentKeys(items.map(toRow)), [items, toRow]);
  useExpandWhileFiltering(id, parentKeys);

  const header = (
    <ListHeader
      id={id}
      displayed={countItems(filtered)}
      total={countItems(items)}
      texts={texts}
      selections={selections}
    />
  );
  return <List id={id} header={header} items={rows} noItems={noItems} />;
}

/** Folders don't count. */
const countItems = <Item extends Filed<Item>>(items: readonly Item[]): number =>
  sumBy(items, ({ children }) => (children ? countItems(children) : 1));

/** The keys of the rows that can be opened, at every depth. */
const getParentKeys = (rows: readonly ListEntry[]): string[] =>
  rows.flatMap(({ key, children = [] }) => (children.length > 0 ? [key, ...getParentKeys(children)] : []));
