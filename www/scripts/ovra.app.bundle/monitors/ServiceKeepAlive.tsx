import type * as KZWEB2 from '../../api-v2';
import { unlessOutdated } from '../actions/outdatedCalls';
import { hasRefusedLogin } from '../actions/refusedLogins';
import ServiceActions from '../actions/ServiceActions';
import { confirmAddress } from '../libs/connection/confirmAddress';
import { runLater } from '../libs/flux/runLater';
import { useStores } from '../libs/useStores';
import APIFetchStore from '../stores/APIFetchStore';
import ApplicationStore from '../stores/ApplicationStore';
import { getConnectedServices } from '../stores/aggregators/Service';
import ServiceStore from '../stores/ServiceStore';
import { getServiceKey } from '../types/StoreUtils';
import { getStoredExternalLogin, lacksExternalLogin } from '../utils/steps/externalLogin';
import { KeepAlivePoll } from './KeepAlivePoll';

/** Keeps the log-in to every connected web service itself, and its resource key, from expiring. Draws nothing. */
export function ServiceKeepAlive() {
  const authServices = useConnectedServices(isLoggedIn);
  const csrfServices = useConnectedServices(canRenewKey);
  return (
    <>
      {authServices.map((service) => (
        <KeepAlivePoll key={getServiceKey(service)} source={service} action={authKeepAlive} />
      ))}
      {csrfServices.map((service) => (
        <KeepAlivePoll
          key={getServiceKey(service)}
          source={service}
          action={ServiceActions.fetchResourceKey.defer}
        />
      ))}
    </>
  );
}

const isLoggedIn = (service: KZWEB2.Service) => ServiceStore.getAuthState(service)?.loggedIn === true;

const canRenewKey = (service: KZWEB2.Service) =>
  ServiceStore.getResourceKeyTime(service) !== undefined && !lacksExternalLogin(service);

function useConnectedServices(isWanted: (service: KZWEB2.Service) => boolean): KZWEB2.Service[] {
  const keys = useStores(() => getConnectedServices().filter(isWanted).map(getServiceKey));
  return keys.flatMap((key) => ServiceStore.getService(key) ?? []);
}

/** Logs in again, unless a refresh sees to that: by the next turn, the one after a pause has begun. */
function authKeepAlive(service: KZWEB2.Service): void {
  if (hasRefusedLogin(service)) return;
  const logIn = unlessOutdated(service, (isAddressSafe: boolean) => {
    if (isAddressSafe && isLeftToPoll(service))
      ServiceActions.performExternalAuthLogin(getStoredExternalLogin(service));
  });
  runLater(() => {
    // While a token is known to hold, no password is sent.
    if (service.auth.expirationDate && service.auth.isAuthenticated()) logIn(true);
    else if (isLeftToPoll(service)) confirmAddress(service).then(logIn);
  });
}

const isLeftToPoll = (service: KZWEB2.Service) =>
  !APIFetchStore.isRefreshing(getServiceKey(service)) && !ApplicationStore.isAppPaused();
