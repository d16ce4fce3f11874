/*
 * Shows its row only while PanelStore calls the slot taken. A tap goes through the shared
 * clearPanel, which gets the group and the slot together, and then reports itself.
 */
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import { useStores } from '../libs/useStores';
import PanelStore from '../stores/PanelStore';
import { clearPanel } from '../utils/clearPanel';
import type { GroupItemProps } from './ItemProps';

/** Empties a panel that has something in it. */
export function ClearPanelItem({ groupId, slot, onTap }: GroupItemProps & { slot: number }) {
  const isTaken = useStores(() => PanelStore.isSlotTaken(groupId, slot));
  const clear = () => {
    clearPanel({ id: groupId, slot });
    onTap?.();
  };
  return isTaken && <ContextMenuItem content={KZ._('Clear Panel')} onTap={clear} />;
}
