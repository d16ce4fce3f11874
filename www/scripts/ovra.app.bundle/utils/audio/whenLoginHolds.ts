import { steadyNow } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import APIFetchStore from '../../stores/APIFetchStore';
import { getServerKey } from '../../types/StoreUtils';

/** Milliseconds that the first words may wait. A speaker that talks much later frightens people. */
const PATIENCE = 2000;

/**
 * Whether speech can be sent to a recorder: told at once as a rule, and after a pause once there is a new log-in. It can't where
 * that takes too long.
 */
export async function whenLoginHolds(server: KZWEB2.Server): Promise<boolean> {
  const since = steadyNow();
  const isMissing = () => APIFetchStore.isRefreshing(getServerKey(server));
  if (!isMissing()) return true;
  await new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      unlisten();
      resolve();
    };
    const timer = setTimeout(end, PATIENCE);
    const unlisten = APIFetchStore.listen(() => isMissing() || end());
  });
  // The timer stands still while the device sleeps, and the new log-in may come before it ends.
  return !isMissing() && steadyNow() - since < PATIENCE;
}
