import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import { useStores } from '../libs/useStores';
import PanelStore from '../stores/PanelStore';
import type { GroupItemProps } from './ItemProps';

/** Empties a panel, unless there is nothing in it. A camera that is missing gives up its place. */
export function ClearPanelItem({ groupId, slot, onTap }: GroupItemProps & { slot: number }) {
  const isTaken = useStores(() => PanelStore.isSlotTaken(groupId, slot));
  const clear = () => {
    TourActions.removeTour(groupId); // it would fill the panel again
    PanelActions.deleteCamera({ id: groupId, slot });
    onTap?.();
  };
  return isTaken && <ContextMenuItem content={KZ._('Clear Panel')} onTap={clear} />;
}
