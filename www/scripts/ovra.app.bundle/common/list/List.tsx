import type { ReactNode } from 'react';
import store from '../../stores/container';
import { getListItemExpanded, toggleExpandListItems } from '../../stores/container/list';
import { useContainer } from '../../stores/container/useContainer';
import styles from './List.module.css';
import type { ListEntry } from './ListEntry';

type ListProps = {
  /** Under this id the list keeps its filter text, sort order, selection and open rows. */
  id: string;
  /** Stands above the first row and scrolls with it. */
  header?: ReactNode;
  items?: readonly ListEntry[];
  /** Stands in place of the rows when there are none. */
  noItems?: ReactNode;
  className?: string;
};

export const List = ({ id, header, items = [], noItems, className }: ListProps) => (
  <div className={className}>
    {header}
    {items.length === 0 ? noItems : items.map((entry) => <Row key={entry.key} listId={id} entry={entry} />)}
  </div>
);

function Row({ listId, entry }: { listId: string; entry: ListEntry }) {
  const isExpanded = useContainer((state) => getListItemExpanded(state, listId, entry.key));
  const toggle = () => void store.dispatch(toggleExpandListItems(listId, [entry.key]));
  return (
    <div className={styles.row}>
      {entry.content(entry, listId, isExpanded, toggle)}
      {isExpanded && entry.children?.map((child) => <Row key={child.key} listId={listId} entry={child} />)}
    </div>
  );
}
