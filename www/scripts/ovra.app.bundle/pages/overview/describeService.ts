import type * as KZWEB2 from '../../../api-v2';
import ServiceActions, { MIN_SUPPORTED_VERISON } from '../../actions/ServiceActions';
import { getServiceStatus } from '../../libs/aggregators/Service';
import { formatString } from '../../libs/UiUtils';
import APIFetchStore, { type APIFetchStates } from '../../stores/APIFetchStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import type { ConnectionState } from './Connection';

export function describeService(service: KZWEB2.Service): ConnectionState {
  switch (getServiceStatus(service)) {
    case ServiceConnectionState.connected:
      return { text: KZ._('Connected'), tone: 'good' };
    case ServiceConnectionState.requiresAuth:
      return { text: KZ._('Login Required'), tone: 'attention', remedy: 'logIn' };
    case ServiceConnectionState.error:
      return describeFailure(APIFetchStore.getAPIFetchStates(service) ?? {});
    default:
      return { text: KZ._('Connecting'), tone: 'busy' };
  }
}

function describeFailure(calls: APIFetchStates): ConnectionState {
  const hasFailed = (call: `${string}.${string}`) => calls[call] === APIFetchState.error;
  // The address that the user entered may be silent while others are being tried.
  if (Object.values(calls).includes(APIFetchState.started)) return { text: KZ._('Connecting'), tone: 'busy' };
  if (hasFailed(ServiceActions.PERFORM_EXTERNAL_AUTH_LOGIN)) {
    const advice = KZ._('Check the user name and the password.');
    return { text: KZ._('Login Failed'), tone: 'error', advice, remedy: 'logIn' };
  }
  const failed = { text: KZ._('Connection Failed'), tone: 'error', remedy: 'tryAgain' } as const;
  const [isSilent, hasNoVersion] = [
    ServiceActions.PERFORM_PROTOCOL_SELECTION,
    ServiceActions.FETCH_VERSION,
  ].map(hasFailed);
  if (isSilent && hasNoVersion) {
    const advice = KZ._('The web service is too old. Update it to version {0} or later.');
    return { ...failed, advice: formatString(advice, [MIN_SUPPORTED_VERISON.toString()]) };
  }
  if (isSilent) {
    return {
      ...failed,
      advice: KZ._('Nothing answers at this address. Check the address and your network.'),
    };
  }
  if (hasNoVersion) {
    return { ...failed, advice: KZ._('What answers at this address is no web service. Check the address.') };
  }
  return { ...failed, advice: KZ._('The web service does not name its recorders. Try again in a moment.') };
}
