import type * as KZWEB2 from '../../../api-v2';
import ServiceActions, { MIN_SUPPORTED_VERISON } from '../../actions/ServiceActions';
import { getServiceStatus } from '../../libs/aggregators/Service';
import { formatString } from '../../libs/UiUtils';
import APIFetchStore from '../../stores/APIFetchStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import type { ConnectionState } from './Connection';

/** For a web service that shows no recorders, which would tell for themselves. */
export function describeService(service: KZWEB2.Service): ConnectionState {
  switch (getServiceStatus(service)) {
    case ServiceConnectionState.connected:
      return { text: KZ.N_('Connected'), tone: 'good', advice: KZ.N_('It has no recorders.') };
    case ServiceConnectionState.requiresAuth:
      return { text: KZ.N_('Login Required'), tone: 'attention', remedy: 'logIn' };
    case ServiceConnectionState.error:
      return describeFailure(service);
    default:
      return connecting;
  }
}

const connecting: ConnectionState = { text: KZ.N_('Connecting'), tone: 'busy' };

function describeFailure(service: KZWEB2.Service): ConnectionState {
  const calls = APIFetchStore.getAPIFetchStates(service) ?? {};
  // The address that the user entered may be silent while others are being tried.
  if (Object.values(calls).includes(APIFetchState.started)) return connecting;

  const { error } = APIFetchState;
  if (calls[ServiceActions.PERFORM_EXTERNAL_AUTH_LOGIN] === error) {
    const advice = KZ.N_('Check the user name and the password.');
    return { text: KZ.N_('Login Failed'), tone: 'error', advice, remedy: 'logIn' };
  }
  const isUnreachable = calls[ServiceActions.PERFORM_PROTOCOL_SELECTION] === error;
  const hasNoVersion = calls[ServiceActions.FETCH_VERSION] === error;
  const advice = explain(isUnreachable, hasNoVersion);
  return { text: KZ.N_('Connection Failed'), tone: 'error', advice, remedy: 'tryAgain' };
}

/** A web service that is too old counts as unreachable, although it has told its version. */
function explain(isUnreachable: boolean, hasNoVersion: boolean): string {
  if (isUnreachable && hasNoVersion) {
    const text = KZ._('The web service is too old. Update it to version {0} or later.');
    return formatString(text, [MIN_SUPPORTED_VERISON.toString()]);
  }
  if (isUnreachable) return KZ.N_('Nothing answers at this address. Check the address and your network.');
  if (hasNoVersion) return KZ.N_('What answers at this address is no web service. Check the address.');
  return KZ.N_('The web service does not name its recorders. Try again in a moment.');
}
