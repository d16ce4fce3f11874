import { useEffect } from 'react';
import { useStores } from '../libs/useStores';
import { stateContainer } from '../stores/container';
import { canSendStats, sendUsageStats } from '../stores/container/app';
import { useContainer } from '../stores/container/useContainer';
import ServerStore from '../stores/ServerStore';
import StartupStore from '../stores/StartupStore';
import { getServerKey } from '../types/StoreUtils';

/** By keys, not by their number: the list has repeats, and recorders that were switched off since. */
function isEveryServerReady(): boolean {
  const ready = new Set(StartupStore.getCompletedServers().map((server) => getServerKey(server)));
  return ServerStore.getEnabledServers().every((server) => ready.has(getServerKey(server)));
}

/** Sends the usage statistics when they are allowed and due, and every recorder has told what they need. */
export function SendUsageStats({ startupComplete }: { startupComplete: boolean }) {
  const isReady = useStores(isEveryServerReady);
  const isDue = useContainer(canSendStats) && startupComplete && isReady;
  useEffect(() => {
    // Asked again, since an effect may run twice.
    if (isDue && canSendStats(stateContainer.getState())) void stateContainer.dispatch(sendUsageStats());
  }, [isDue]);
  return null;
}
