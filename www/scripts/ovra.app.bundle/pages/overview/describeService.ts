import type * as KZWEB2 from '../../../api-v2';
import ServiceActions from '../../actions/ServiceActions';
import { getServiceStatus } from '../../libs/aggregators/Service';
import APIFetchStore from '../../stores/APIFetchStore';
import SystemAlertsStore from '../../stores/SystemAlertsStore';
import { APIFetchState } from '../../types/APIFetchState';
import { ServiceConnectionState } from '../../types/ServiceConnectionState';
import type { ConnectionState } from './StateText';

export function describeService(service: KZWEB2.Service): ConnectionState {
  const connecting = { text: KZ._('Connecting'), tone: 'calm' } as const;
  switch (getServiceStatus(service)) {
    case ServiceConnectionState.connected:
      return { text: KZ._('Connected'), tone: 'good' };
    case ServiceConnectionState.requiresAuth:
      return { text: KZ._('Login Required'), tone: 'attention', remedy: 'logIn' };
    case ServiceConnectionState.error: {
      const calls = APIFetchStore.getAPIFetchStates(service) ?? {};
      if (calls[ServiceActions.PERFORM_EXTERNAL_AUTH_LOGIN] === APIFetchState.error) {
        return { text: KZ._('Login Failed'), tone: 'error', remedy: 'logIn' };
      }
      // The address that the user entered may be silent while others are being tried.
      if (Object.values(calls).includes(APIFetchState.started)) return connecting;
      return { text: getFailure(service) ?? KZ._('Connection Failed'), tone: 'error', remedy: 'tryAgain' };
    }
    default:
      return connecting;
  }
}

/** What was found to be wrong with the web service itself. Its recorders tell for themselves. */
function getFailure(service: KZWEB2.Service): string | undefined {
  const alert = SystemAlertsStore.getConfigAlerts().find((raised) => raised.service === service);
  return alert?.errors.find(({ server }) => !server)?.description;
}
