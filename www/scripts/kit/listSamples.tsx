/*
 * Turns plain trees of names into list entries and offers a complete list with filter, groups and
 * counts. The filter text is kept under the list's id, where the header and the list find their
 * state too. A change of text yields a filtered tree, from which rows and the displayed count are
 * made, while the total and the groups to expand come from the full tree. Names double as keys, so
 * they must be unique within a list.
 */
import { type ReactNode, useMemo } from 'react';
import { Scrollbars } from '../ovra.app.bundle/common/components/Scrollbars';
import { Icons } from '../ovra.app.bundle/common/icons/Icons';
import { DefaultEmptyList } from '../ovra.app.bundle/common/list/DefaultEmptyList';
import { List } from '../ovra.app.bundle/common/list/List';
import type { ListEntry } from '../ovra.app.bundle/common/list/ListEntry';
import { ListHeader } from '../ovra.app.bundle/common/list/ListHeader';
import { ListIconPrimary } from '../ovra.app.bundle/common/list/ListIcon';
import { ListItem } from '../ovra.app.bundle/common/list/ListItem';
import {
  filterTree,
  matchesText,
  useExpandWhileFiltering,
  useListState,
} from '../ovra.app.bundle/common/list/listState';
import { ParentListItem } from '../ovra.app.bundle/common/list/ParentListItem';
import { ListItems } from '../ovra.app.bundle/libs/ListTypes';
import styles from './listSamples.module.css';

/* What the samples of lists share. */

const PLACES = ['Gate', 'Loading Dock', 'Aisle', 'Parking', 'Corridor', 'Entrance', 'Roof', 'Yard'];
/**
 * The places repeat after eight, but the number keeps the names apart: 0 gives "Gate 1" and 8
 * gives "Gate 9". Rows rely on this, as the name becomes their key. The index must be a whole
 * number from zero up.
 */
export const nameOf = (index: number): string => `${PLACES[index % PLACES.length]} ${index + 1}`;

/** As high as a phone, with an area that scrolls. */
export const Phone = ({ children, footer }: { children: ReactNode; footer?: ReactNode }) => (
  <div className={styles.phone}>
    <div className={styles.room}>
      <Scrollbars>{children}</Scrollbars>
    </div>
    {footer}
  </div>
);

export type Item = { name: string; children?: readonly Item[] };
type Row = ListEntry<{ name: string }>;

const drawRow: Row['content'] = ({ name }) => (
  <ListItem left={<ListIconPrimary icon={Icons.video} />} lines={[name, 'Northgate']} onTap={() => {}} />
);
const drawGroup: Row['content'] = ({ key, name }, listId) => (
  <ParentListItem id={key} listId={listId} left={<ListIconPrimary icon={Icons.folder} />} lines={[name]} />
);
/**
 * The presence of children decides, not their number: an empty array still gives a group.
 */
export const toRow = ({ name, children }: Item): Row => ({
  key: name,
  name,
  content: children ? drawGroup : drawRow,
  children: children?.map(toRow),
});

const TEXTS = {
  filteredContent: 'Displaying {0} of {1} cameras.',
  totalContent: 'Displaying {0} cameras.',
  totalContentSingle: 'Displaying {0} camera.',
};

/**
 * Lists the names of the groups at every depth, parents first. They must equal the keys that toRow
 * gives, because a group's key is the id by which it is expanded.
 */
const listGroups = (items: readonly Item[]): string[] =>
  items.flatMap(({ name, children }) => (children ? [name, ...listGroups(children)] : []));
/**
 * Counts cameras, not groups: a group of three beside a single camera makes 4, and an empty group
 * adds nothing.
 */
const count = (items: readonly Item[]): number =>
  items.reduce((sum, { children }) => sum + (children ? count(children) : 1), 0);

/** With all that a usual list has. */
export function FilteredList({ id, items }: { id: string; items: readonly Item[] }) {
  const { filterText } = useListState(id);
  // Filters again only for another text or another items array. A caller that builds the array at
  // every drawing loses the benefit of this and of the memos below.
  const filtered = useMemo(
    () =>
      filterTree(
        items,
        ({ name }) => matchesText([name], filterText),
        (item, children) => ({ ...item, children }),
      ),
    [items, filterText],
  );
  const rows = useMemo(() => filtered.map(toRow), [filtered]);
  useExpandWhileFiltering(
    id,
    useMemo(() => listGroups(items), [items]),
  );
  const header = (
    <ListHeader
      id={id}
      displayed={count(filtered)}
      total={count(items)}
      texts={TEXTS}
      selections={Object.values(ListItems)}
    />
  );
  return <List id={id} header={header} items={rows} noItems={<DefaultEmptyList />} />;
}
