import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import type { Camera } from '../types/Camera';
import type { GroupItemProps } from './ItemProps';

type ClearPanelItemProps = GroupItemProps & { camera?: Camera; slot: number };

/** Empties a panel, unless there is nothing in it. */
export function ClearPanelItem({ groupId, camera, slot, onTap }: ClearPanelItemProps) {
  const clear = () => {
    TourActions.removeTour(groupId); // it would fill the panel again
    PanelActions.deleteCamera({ id: groupId, slot });
    onTap?.();
  };
  return camera && <ContextMenuItem content={KZ._('Clear Panel')} onTap={clear} />;
}
