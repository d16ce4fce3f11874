import { type ReactNode, useDeferredValue, useMemo, useRef } from 'react';
import { classNames } from '../../libs/classNames';
import { getExpandedListItems } from '../../stores/container/list';
import { useContainer } from '../../stores/container/useContainer';
import styles from './List.module.css';
import type { ListEntry } from './ListEntry';
import { ListId } from './ListId';
import { useListState } from './listState';
import { recall } from './rows/listMemory';
import { listOpenRows } from './rows/listOpenRows';
import { Rows } from './rows/Rows';
import { useListArea } from './rows/useListArea';

type ListProps = {
  /** Under this id the list keeps its filter text, sort order, selection, open rows and place. */
  id: string;
  /** Stands above the first row and scrolls with it. */
  header?: ReactNode;
  items?: readonly ListEntry[];
  /** Stands in place of the rows when there are none. */
  noItems?: ReactNode;
  /** What the user has chosen of the list beside that, as a text. With another choice, too, the list begins at its top. */
  choice?: string;
  className?: string;
};

const NO_ITEMS: readonly ListEntry[] = [];

/**
 * A column of rows, of any length: only those near the screen are drawn. It is as high as all of them, and scrolls with
 * whatever scrolls around it. Two lists there would both make up for what changes above, so each needs its own.
 */
export function List({ id, header, items = NO_ITEMS, noItems, choice = '', className }: ListProps) {
  const [list, body] = [useRef<HTMLDivElement>(null), useRef<HTMLDivElement>(null)];
  const area = useListArea(list, body);
  const { filterText, sort, selection } = useListState(id);
  // Like the filter, which may open thousands of rows: then only those that it leaves are listed.
  const expanded = useDeferredValue(useContainer((state) => getExpandedListItems(state, id)));
  const isReady = area !== undefined;
  const rows = useMemo(
    () => (isReady ? listOpenRows(items, (key) => expanded[key] === true) : []),
    [isReady, items, expanded],
  );
  const isBelowHeader = recall(id).place !== undefined;
  const view = [filterText, sort, selection, choice].join('\0');
  return (
    <ListId value={id}>
      <div
        ref={list}
        className={classNames(styles.list, !isReady && isBelowHeader && styles.coming, className)}
      >
        {header}
        <div ref={body}>
          {items.length === 0 ? noItems : area && <Rows listId={id} rows={rows} area={area} view={view} />}
        </div>
      </div>
    </ListId>
  );
}
