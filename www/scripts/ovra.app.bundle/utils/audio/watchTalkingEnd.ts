import type * as KZWEB2 from '../../../api-v2';
import ApplicationStore from '../../stores/ApplicationStore';
import { canTalkTo } from '../../stores/aggregators/canTalkTo';
import PermissionsStore from '../../stores/PermissionsStore';
import ServerStore from '../../stores/ServerStore';

/**
 * Calls `end` when talking to a device has to end although the button may still be held: nobody sees the button any more, or
 * the recorder can't be talked to. The returned function ends the watch.
 */
export function watchTalkingEnd(device: KZWEB2.AudioDevice, end: () => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  const { pageId } = ApplicationStore.getCurrentPageInfo();
  const unsubscribes = [
    ApplicationStore.listen(() => ApplicationStore.getCurrentPageInfo().pageId !== pageId && end()),
    PermissionsStore.listen(() => !canTalkTo(device) && end()),
    ServerStore.listen(() => !ServerStore.isEnabled(device.server) && end()),
  ];
  document.addEventListener('visibilitychange', end, { signal });
  document.addEventListener('pause', end, { signal });
  return () => {
    over.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
  };
}
