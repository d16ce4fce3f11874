import { Poll } from '../common/Poll';
import { UxConstants } from '../libs/UxConstants';
import { useStores } from '../libs/useStores';
import VideoPushStore from '../stores/VideoPushStore';

/** Follows what this device has sent until the display has fetched it. Draws nothing. */
export function VideoPushStatusMonitor() {
  const isWaiting = useStores(() => VideoPushStore.getMessagesOnTheirWay().length > 0);
  return <Poll action={followMessages} interval={UxConstants.interval.fast} enabled={isWaiting} />;
}

function followMessages(): void {
  import('./videoPush/followMessages').then(
    (late) => late.followMessages(),
    () => undefined, // there is no network; the next time it is tried again
  );
}
