import { FloatingActionButton } from '../../common/buttons/FloatingActionButton';
import { Icons } from '../../common/icons/Icons';
import { useStores } from '../../libs/useStores';
import VideoPushStore from '../../stores/VideoPushStore';
import { sendContent } from './sendContent';

/** Sends to the ticked displays. */
export function SendButton() {
  const isReady = useStores(
    [VideoPushStore],
    () => VideoPushStore.getTargetContent() !== undefined && VideoPushStore.getSelectedTargets().length > 0,
  );
  return (
    <FloatingActionButton
      icon={Icons.videoPush}
      label={KZ._('Send')}
      disabled={!isReady}
      onTap={sendContent}
    />
  );
}
