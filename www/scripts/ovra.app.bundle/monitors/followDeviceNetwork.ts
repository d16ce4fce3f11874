import { changeNetwork, fallAsleep, wakeUp } from '../../api-v2/request/network';
import { forgetProofs } from '../actions/proofs';
import { listenToNetwork } from '../libs/connection/listenToNetwork';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';

/** Milliseconds after a pause in which a log-in may still be answered, so that it can be ended. */
const FAREWELL_TIME = 3000;

/** Gives up what waits or hangs whenever the device leaves its network. A phone that sleeps may wake up in another one. */
export function followDeviceNetwork(): () => void {
  const following = new AbortController();
  const { signal } = following;
  const onChange = () => {
    forgetProofs();
    changeNetwork();
  };
  window.addEventListener('offline', onChange, { signal });
  const lookAtNetwork = listenToNetwork(onChange, signal);
  let wasPaused = false;
  const followPauses = () => {
    const isPaused = ApplicationStore.isAppPaused();
    if (isPaused === wasPaused) return;
    wasPaused = isPaused;
    if (isPaused) fallAsleep(FAREWELL_TIME);
    else wakeUp();
  };
  const unsubscribes = [APIFetchStore.listen(lookAtNetwork), ApplicationStore.listen(followPauses)];
  followPauses();

  return () => {
    following.abort();
    for (const unsubscribe of unsubscribes) unsubscribe();
    wakeUp();
  };
}
