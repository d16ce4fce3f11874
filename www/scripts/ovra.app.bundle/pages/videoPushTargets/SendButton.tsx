/*
 * Draws the floating button that starts sendContent. It is enabled while there is content to send
 * and at least one target that is still listed is selected, so a leftover selection alone doesn't
 * enable it.
 */
import { FloatingActionButton } from '../../common/buttons/FloatingActionButton';
import { Icons } from '../../common/icons/Icons';
import { useStores } from '../../libs/useStores';
import VideoPushStore from '../../stores/VideoPushStore';
import { sendContent } from './sendContent';

/** Sends to the ticked displays. */
export function SendButton() {
  const isReady = useStores(
    () =>
      VideoPushStore.getTargetContent() !== undefined &&
      VideoPushStore.getTargets().some(VideoPushStore.isTargetSelected), // a ticked one may have gone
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
