import type * as KZWEB2 from '../../api-v2';
import type { ItemId } from '../../api-v2/ItemId';
import { appFlux } from '../libs/appFlux';
import type { DeviceLogin, GrantedLogin } from '../types/SecurityIntegrations';
import { getSecurityIntegrationDeviceKey } from '../types/StoreUtils';
import ApplicationActions from './ApplicationActions';
import { addFarewell } from './farewells';
import { watchUse } from './outdatedCalls';

/*
 * The log-ins to access-control and intrusion devices, as the web service knows them. Whoever has the token of one can
 * open doors, so none is left behind that nobody uses.
 */

type Device = KZWEB2.SecurityIntegrationsDevice;

let isPaused = false;
appFlux.listenTo(ApplicationActions.setRunState, (isNowPaused) => {
  isPaused = isNowPaused;
});

/**
 * Logs in to a device, after the end of the log-in before: the web service knows one at a time. A log-in that nobody may
 * use when it is granted, since its recorder has been left or the application put aside, ends at once and counts as
 * failed.
 */
export function logInToDevice(
  { device, credentials, expiration, saveCredentials }: DeviceLogin,
  report: (granted: GrantedLogin | undefined) => void,
): void {
  const isInUse = watchUse(device.server);
  const attempt = Object.assign(device.snapshot(), { token: null, tokenExpiration: null });
  const heard = new Promise<void>((resolve) => {
    const finish = (status: KZWEB2.ResponseStatus, sensorIds: readonly ItemId[]) => {
      const isWanted = isInUse() && (saveCredentials || !isPaused);
      const { token, tokenExpiration } = attempt;
      report(status.success && isWanted && token ? { token, tokenExpiration, sensorIds } : undefined);
      if (isWanted) resolve();
      else void endDeviceLogin(attempt).then(resolve);
    };
    const send = () =>
      attempt.login(
        (status, _token, _expiration, sensorIds = []) => finish(status, sensorIds),
        credentials,
        expiration,
      );
    if (device.isLoggedIn()) void endDeviceLogin(device).then(send);
    else send();
  });
  addFarewell(getSecurityIntegrationDeviceKey(device), heard);
}

/**
 * Has the web service end the log-in to a device, and forgets it here whatever the answer is.
 *
 * @param token that of a kept log-in, which the device may not have got since the start
 */
export function endDeviceLogin(device: Device, token = device.token): Promise<void> {
  const ended = Object.assign(device.snapshot(), { token });
  device.token = device.tokenExpiration = null;
  if (!token) return Promise.resolve();
  const heard = new Promise<void>((resolve) => ended.logout(() => resolve(), true));
  addFarewell(getSecurityIntegrationDeviceKey(device), heard);
  return heard;
}
