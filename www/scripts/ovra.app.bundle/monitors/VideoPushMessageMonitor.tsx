import { useSyncExternalStore } from 'react';
import { Poll } from '../common/Poll';
import { useStores } from '../libs/useStores';
import VideoPushStore from '../stores/VideoPushStore';

/**
 * Shows what others send to this device. Draws nothing.
 *
 * All tabs of a browser are one display, and a web service hands out each message once. So only the tab that is seen asks.
 */
export function VideoPushMessageMonitor() {
  const isReceiving = useStores(VideoPushStore.getReceivingEnabled);
  const isSeen = useSyncExternalStore(followVisibility, () => !document.hidden);
  return <Poll action={checkMessages} enabled={isReceiving && isSeen} />;
}

function followVisibility(onChange: () => void): () => void {
  document.addEventListener('visibilitychange', onChange);
  return () => document.removeEventListener('visibilitychange', onChange);
}

function checkMessages(): void {
  import('./videoPush/checkMessages').then(
    (late) => late.checkMessages(),
    () => undefined, // there is no network; the next time it is tried again
  );
}
