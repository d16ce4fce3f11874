/*
 * The counterpart for the microphone: the row follows the audio output that PanelStore holds for
 * the group, and a tap removes it before onTap is called.
 */
import PanelActions from '../actions/PanelActions';
import { ContextMenuItem } from '../common/components/ContextMenuItem';
import { useStores } from '../libs/useStores';
import PanelStore from '../stores/PanelStore';
import type { GroupItemProps } from './ItemProps';

/** Has the voice of the user go nowhere. */
export function ClearAudioOutputItem({ groupId, onTap }: GroupItemProps) {
  // Without an output this is false, and React draws nothing for it.
  const isChosen = useStores(() => PanelStore.getAudioOutput(groupId) !== undefined);
  const clear = () => {
    PanelActions.removeAudioOutput(groupId);
    onTap?.();
  };
  return isChosen && <ContextMenuItem content={KZ._('Clear Microphone')} onTap={clear} />;
}
