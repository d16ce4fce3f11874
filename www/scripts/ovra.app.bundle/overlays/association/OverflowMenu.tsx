import { useMemo } from 'react';
import { Scrollbars } from '../../common/components/Scrollbars';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { useClosingFirst } from '../../modals/useClosingFirst';
import { AssociationDialogItem } from './AssociationDialogItem';
import { type BarItem, getItemKey } from './barItems';
import type { Edge } from './edges';
import styles from './OverflowMenu.module.css';

/** In pixels. */
const MAX_HEIGHT = 300;
/** That of one row. */
const MIN_HEIGHT = 69;

type Row = ListEntry<{ item: BarItem }>;

const drawRow: Row['content'] = ({ item }) => <AssociationDialogItem item={item} />;

type OverflowMenuProps = {
  items: readonly BarItem[];
  edge: Edge;
  onClose: () => void;
};

/** The items for which the bar has no room, just beyond it. What lies beside the menu goes on working. */
export function OverflowMenu({ items, edge, onClose }: OverflowMenuProps) {
  const rows = useMemo(
    () => items.map((item): Row => ({ key: getItemKey(item.instance), item, content: drawRow })),
    [items],
  );
  useClosingFirst(true, onClose);
  return (
    // biome-ignore lint/a11y: the rows are the controls, and their taps end here
    <div className={styles.menu} data-edge={edge} onClick={onClose}>
      <Scrollbars autoHeight autoHeightMin={MIN_HEIGHT} autoHeightMax={MAX_HEIGHT}>
        <List id="association-overflow" items={rows} />
      </Scrollbars>
    </div>
  );
}
