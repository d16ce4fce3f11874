import { type KeyboardEvent, useMemo } from 'react';
import { Scrollbars } from '../../common/components/Scrollbars';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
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
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault(); // or it would also leave the panel
    onClose();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the rows are the controls, and their taps end here
    <div className={styles.menu} data-edge={edge} onClick={onClose} onKeyDown={onKeyDown}>
      <Scrollbars autoHeight autoHeightMin={MIN_HEIGHT} autoHeightMax={MAX_HEIGHT}>
        <List id="association-overflow" items={rows} />
      </Scrollbars>
    </div>
  );
}
