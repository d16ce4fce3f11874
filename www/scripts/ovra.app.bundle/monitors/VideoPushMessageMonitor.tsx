import { Poll } from '../common/Poll';
import { useStores } from '../libs/useStores';
import VideoPushStore from '../stores/VideoPushStore';

/** Shows what others send to this device. Draws nothing. */
export function VideoPushMessageMonitor() {
  const isReceiving = useStores(VideoPushStore.getReceivingEnabled);
  return <Poll action={checkMessages} enabled={isReceiving} />;
}

function checkMessages(): void {
  import('./videoPush/checkMessages').then(
    (late) => late.checkMessages(),
    () => undefined, // there is no network; the next time it is tried again
  );
}
