import type * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import type { DeviceLogin, GrantedLogin } from '../types/SecurityIntegrations';
import { getSecurityIntegrationDeviceKey } from '../types/StoreUtils';
import { addFarewell } from './farewells';
import { watchUse } from './outdatedCalls';
import { isRightService } from './proofs';

/*
 * The log-ins to access-control and intrusion devices, as the web service knows them. Whoever has the token of one can
 * open doors, so none is left behind that nobody uses.
 */

type Device = KZWEB2.SecurityIntegrationsDevice;

/** The log-ins that are on their way, and still wanted. */
const attempts = new Set<DeviceLogin>();

/**
 * Logs in to a device, after the end of the log-in before: the web service knows one at a time. A log-in that nobody wants
 * any more when it is granted, as when its recorder has been left, ends at once and counts as failed.
 */
export function logInToDevice(
  login: DeviceLogin,
  report: (answer: GrantedLogin | 'refused' | 'failed') => void,
  signal: AbortSignal,
): void {
  const { device, credentials, expiration } = login;
  attempts.add(login);
  const isInUse = watchUse(device.server);
  const isGivenUp = new Promise<false>((resolve) => {
    signal.addEventListener('abort', () => resolve(false));
  });
  const prepare = async () => {
    if (!(await isRightService(device.server.service)) || signal.aborted) return false;
    await endDeviceLogin(device); // also one that counts no longer here
    return true;
  };
  const heard = new Promise<void>((resolve) => {
    const send = () => {
      const attempt = Object.assign(device.snapshot(), { token: null, tokenExpiration: null });
      attempt.login(
        (status, _token, _expiration, sensorIds = []) => {
          const isWanted = attempts.delete(login) && isInUse();
          const { token, tokenExpiration } = attempt;
          if (isWanted && token && attempt.isLoggedIn()) {
            report({ token, tokenExpiration, sensorIds });
            resolve();
          } else {
            report(isWanted && isRefusal(status) ? 'refused' : 'failed');
            void endDeviceLogin(attempt).then(resolve);
          }
        },
        credentials,
        expiration,
        signal,
      );
    };
    void Promise.race([prepare(), isGivenUp]).then((isReady) => {
      if (isReady) {
        send();
      } else {
        attempts.delete(login);
        report('failed');
        resolve();
      }
    });
  });
  addFarewell(getSecurityIntegrationDeviceKey(device), heard);
}

/** Has log-ins end as soon as they are granted. */
export function abandonLogins(isMeant: (login: DeviceLogin) => boolean = () => true): void {
  for (const login of attempts) if (isMeant(login)) attempts.delete(login);
}

/**
 * Has the web service end the log-in to a device, and forgets it here whatever the answer is.
 *
 * @param token that of a kept log-in, which the device may not have got since the start
 * @param isKeptAgain is asked when the present run is over, and spares a log-in that something has brought back by then
 */
export function endDeviceLogin(
  device: Device,
  token = device.token,
  isKeptAgain?: (token: string) => boolean,
): Promise<void> {
  const ended = Object.assign(device.snapshot(), { token });
  device.token = device.tokenExpiration = null;
  if (!token) return Promise.resolve();
  const logOut = () => new Promise<void>((resolve) => ended.logout(() => resolve(), true));
  const heard = isKeptAgain
    ? Promise.resolve().then(() => (isKeptAgain(token) ? undefined : logOut()))
    : logOut();
  addFarewell(getSecurityIntegrationDeviceKey(device), heard);
  return heard;
}
