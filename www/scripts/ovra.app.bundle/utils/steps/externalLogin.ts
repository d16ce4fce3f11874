import type * as KZWEB2 from '../../../api-v2';
import type { ExternalAuthLogin } from '../../actions/ServiceActions';
import { serviceRequiresAuth } from '../../libs/connection/OvraUtils';
import { follow } from '../../stores/aggregators/follow';
import ServiceStore from '../../stores/ServiceStore';

/**
 * Whether a web service refuses whatever it is asked until somebody logs in to it, as after a pause. The token
 * tells: what `ServiceStore` knows of the log-in outlives it. It counts until it is refused, since the web service and this
 * device may disagree about the time.
 */
export const lacksExternalLogin = (service: KZWEB2.Service): boolean =>
  serviceRequiresAuth(follow(service)) && !service.auth.token;

/** What the user has entered for the log-in to a web service itself. */
export function getStoredExternalLogin(service: KZWEB2.Service): ExternalAuthLogin {
  const { authUsername = '', authPassword = '' } = ServiceStore.getUserData(service) ?? {};
  return { service, username: authUsername, password: authPassword };
}

/** Whether it lacks the log-in, and only the user could make it. */
export function lacksStoredLogin(service: KZWEB2.Service): boolean {
  const { username, password } = getStoredExternalLogin(service);
  return lacksExternalLogin(service) && !(username && password);
}
