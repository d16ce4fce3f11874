import { useSyncExternalStore } from 'react';
import { Poll } from '../common/Poll';
import { PageTypes } from '../libs/PageTypes';
import { useStores } from '../libs/useStores';
import { loadPage } from '../pages/loadPage';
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

/** No message is fetched before the page is there that shows it: after an update of the web service, that would never come. */
function checkMessages(): void {
  Promise.all([import('./videoPush/checkMessages'), loadPage(PageTypes.videoPush)]).then(
    ([late, page]) => page && 'Component' in page && late.checkMessages(),
    () => undefined, // there is no network; the next time it is tried again
  );
}
