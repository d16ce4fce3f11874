import * as KZWEB2 from '../../../api-v2';
import { hasRefusedLogin } from '../../actions/refusedLogins';
import ServiceActions from '../../actions/ServiceActions';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState, type ServiceConnectionStateType } from '../../types/ServiceConnectionState';
import APIFetchStore from '../APIFetchStore';
import ServiceStore from '../ServiceStore';
import { hasFailedCall } from './calls';

export function getServiceStatus(service: KZWEB2.Service): ServiceConnectionStateType {
  const userData = ServiceStore.getUserData(service);
  const calls = APIFetchStore.getAPIFetchStates(service);
  if (!userData?.enabled || !calls) return ServiceConnectionState.disabled;
  if (hasListedServers(service))
    return isUnavailable(service) ? ServiceConnectionState.error : ServiceConnectionState.connected;
  if (isUnavailable(service) || hasFetchError(service)) return ServiceConnectionState.error;
  const wantsLogin = service.auth.type === KZWEB2.serviceAuthTypes.qdm;
  if (wantsLogin && !(userData.authUsername && userData.authPassword)) {
    return ServiceConnectionState.requiresAuth;
  }
  return ServiceConnectionState.connecting;
}

/** Whether the web service has been brought up, be it cut off by now. */
export function hasListedServers(service: KZWEB2.Service): boolean {
  return APIFetchStore.getAPIFetchState(service, ServiceActions.fetchServers) === APIFetchState.success;
}

/** Whether the web service wasn't found when it was last looked for. That holds until it is. */
export function isCutOff(service: KZWEB2.Service): boolean {
  return (
    APIFetchStore.getLastOutcome(service, ServiceActions.performAddressSelection) === APIFetchState.error
  );
}

/** Whether nothing behind the web service can be used: it is cut off, or has refused the log-in to itself. */
export function isUnavailable(service: KZWEB2.Service): boolean {
  return isCutOff(service) || hasRefusedLogin(service);
}

/** Whether a call to the web service has failed since it was last enabled. */
export function hasFetchError(service: KZWEB2.Service): boolean {
  return hasFailedCall(APIFetchStore.getAPIFetchStates(service) ?? {}, HARMLESS_FAILURES);
}

/** Many web services have no resource key or name no capabilities, and a log-out that is lost ends by itself. */
export const HARMLESS_FAILURES: readonly string[] = [
  ServiceActions.FETCH_RESOURCE_KEY,
  ServiceActions.FETCH_FCMCAPABILITY,
  ServiceActions.PERFORM_EXTERNAL_AUTH_LOGOUT,
];

export function getConnectedServices(): readonly KZWEB2.Service[] {
  return ServiceStore.getServices().filter(
    (service) => getServiceStatus(service) === ServiceConnectionState.connected,
  );
}
