/*
 * The row exists only while the group has an audio input in PanelStore. A tap removes that input
 * first and then reports itself through onTap.
 */
import PanelActions from '../actions/PanelActions';
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import { useStores } from '../libs/useStores';
import PanelStore from '../stores/PanelStore';
import type { GroupItemProps } from './ItemProps';

/** Ends what the user hears with a panel group. */
export function ClearAudioInputItem({ groupId, onTap }: GroupItemProps) {
  // Only undefined means that nothing is chosen.
  const isChosen = useStores(() => PanelStore.getAudioInput(groupId) !== undefined);
  const clear = () => {
    PanelActions.removeAudioInput(groupId);
    onTap?.();
  };
  return isChosen && <ContextMenuItem content={KZ._('Clear Audio')} onTap={clear} />;
}
