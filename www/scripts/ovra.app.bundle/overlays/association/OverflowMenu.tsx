import { useEffect, useEffectEvent, useMemo } from 'react';
import { Scrollbars } from '../../common/components/Scrollbars';
import { List } from '../../common/list/List';
import type { ListEntry } from '../../common/list/ListEntry';
import { listenToPhone } from '../../host/listenToPhone';
import { isLayerOpen } from '../../modals/openLayers';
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
  const close = useEffectEvent(onClose);
  useEffect(() => {
    // Both come before the application's own listeners, which would take the panel out of focus.
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isLayerOpen()) return;
      event.preventDefault();
      close();
    };
    const onBackButton = (event: Event) => {
      if (isLayerOpen()) return;
      event.stopImmediatePropagation();
      close();
    };
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener('keydown', onKeyDown, { signal });
    listenToPhone('backbutton', onBackButton, { capture: true, signal });
    return () => listening.abort();
  }, []);
  return (
    // biome-ignore lint/a11y: the rows are the controls, and their taps end here
    <div className={styles.menu} data-edge={edge} onClick={onClose}>
      <Scrollbars autoHeight autoHeightMin={MIN_HEIGHT} autoHeightMax={MAX_HEIGHT}>
        <List id="association-overflow" items={rows} />
      </Scrollbars>
    </div>
  );
}
