import type * as KZWEB2 from '../../../api-v2';
import { getRefusal } from '../../actions/refusedLogins';
import ServiceActions from '../../actions/ServiceActions';
import { appFlux } from '../../libs/appFlux';
import { followStores } from '../../libs/followStores';
import ServerStore from '../../stores/ServerStore';

/**
 * Minutes from one refusal to the next try, long and few enough that a wrong password locks no account. Those who know the passwords
 * may be away for a whole night, and nobody may be there to try again.
 */
const PAUSES = [1, 5, 15, 2 * 60, 8 * 60, 24 * 60];

/**
 * Has a refused log-in to a web service made again some times, until the returned function is called. After a power cut, a web service
 * that can't reach those who know the passwords yet refuses each of them, in the same words as a wrong one. Where no log-in has ever
 * led to a recorder, only the user tries again: they have probably mistyped it.
 */
export function repeatRefusedLogin(service: KZWEB2.Service, logIn: () => void): () => void {
  let repeats = 0;
  let refusal: KZWEB2.ResponseStatus | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const unfollow = followStores(() => {
    const latest = getRefusal(service);
    if (latest === refusal) return;
    refusal = latest;
    clearTimeout(timer);
    const pause = PAUSES[repeats];
    if (!refusal || pause === undefined || !ServerStore.hasEnabledServer(service)) return;
    timer = setTimeout(() => {
      repeats += 1;
      logIn();
    }, pause * 60_000);
  });
  const unlisten = appFlux.listenTo(ServiceActions.performExternalAuthLoginSuccess, (open) => {
    if (open === service) repeats = 0;
  });
  return () => {
    unfollow();
    unlisten();
    clearTimeout(timer);
  };
}
