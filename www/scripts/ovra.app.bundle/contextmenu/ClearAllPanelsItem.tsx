import PanelActions from '../actions/PanelActions';
import TourActions from '../actions/TourActions';
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import type { GroupItemProps } from './ItemProps';

/** Empties all panels of a group, and ends its sound. */
export function ClearAllPanelsItem({ groupId, onTap }: GroupItemProps) {
  const clear = () => {
    TourActions.removeTour(groupId); // it would fill the panels again
    PanelActions.clearPanelGroup(groupId);
    onTap?.();
  };
  return <ContextMenuItem content={KZ._('Clear All')} onTap={clear} />;
}
