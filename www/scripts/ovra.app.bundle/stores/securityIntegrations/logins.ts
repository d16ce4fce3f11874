import type * as KZWEB2 from '../../../api-v2';
import type { CompletedDeviceLogin } from '../../actions/SecurityIntegrationsActions';
import type { SecurityIntegrationsDeviceCredentials } from '../../types/SecurityIntegrations';
import { documentIn, documentsIn, idIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import { getServerKey } from '../../types/StoreUtils';

/* The log-ins to devices that the user chose to keep. Their tokens lie in the vault, where the storage puts them. */

/** Milliseconds after its last use for which a log-in holds that isn't kept. Somebody else may come to a browser that is left open. */
const UNUSED_TIME = 5 * 60_000;

type Device = KZWEB2.SecurityIntegrationsDevice;
type Login = SecurityIntegrationsDeviceCredentials;
type Logins = readonly Login[];

const isFor =
  ({ server, id }: Device) =>
  ({ serverKey, deviceId }: Login) =>
    serverKey === getServerKey(server) && `${deviceId}` === `${id}`;

/** One that has expired, or whose token was lost, is none. */
export const findLogin = (logins: Logins, device: Device): Login | undefined =>
  logins.filter(isFor(device)).find(isValid);

export const isValid = ({ token, tokenExpiration }: Login) => token !== '' && tokenExpiration > Date.now();

/**
 * Has a log-in that isn't kept count here for some more minutes, and then end. The web service isn't asked for so short a time: by
 * its clock, that may be over at once.
 *
 * @param granted until when the web service accepts it
 */
export function prolong(device: Device, granted?: Date): void {
  if (device.token === null) return; // the device wants no log-in
  device.tokenExpiration = new Date(
    Math.min(Date.now() + UNUSED_TIME, Number(granted ?? Number.POSITIVE_INFINITY)),
  );
}

export const withoutLogin = (logins: Logins, device: Device): Logins =>
  logins.some(isFor(device)) ? logins.filter((login) => !isFor(device)(login)) : logins;

/** Also forgets what was kept of an earlier log-in to the same device. */
export function recordLogin(logins: Logins, completed: CompletedDeviceLogin): Logins {
  const { device, username, saveCredentials, sessionOnly, token, tokenExpiration, sensorIds } = completed;
  const others = withoutLogin(logins, device);
  if (!saveCredentials && !sessionOnly) return others;
  const login = {
    serverKey: getServerKey(device.server),
    deviceId: device.id,
    username,
    saveToDisk: saveCredentials,
    token,
    tokenExpiration: tokenExpiration?.getTime() ?? 0,
    sensorIds,
  };
  return [...others, login];
}

/** Files the log-ins to a recorder's devices under its present key, where an earlier version has filed them. */
export function renewServerKey(logins: Logins, server: KZWEB2.Server, devices: readonly Device[]): Logins {
  const [serverKey, legacyKey] = [getServerKey(server), getServerKey(server, true)];
  const isLegacy = (login: Login) =>
    login.serverKey === legacyKey && devices.some(({ id }) => `${id}` === `${login.deviceId}`);
  if (serverKey === legacyKey || !logins.some(isLegacy)) return logins;
  return logins.map((login) => (isLegacy(login) ? { ...login, serverKey } : login));
}

export const toStoredLogins = (logins: Logins): StoredDocument => ({
  credentials: logins
    .filter((login) => login.saveToDisk && isValid(login))
    .map(({ serverKey, deviceId, sensorIds, username, token, tokenExpiration }) => ({
      serverKey,
      device: deviceId,
      sensors: sensorIds,
      credentials: { username, token, expiration: new Date(tokenExpiration).toISOString() },
    })),
});

/** Leaves out what is damaged or has expired. The user logs in to those devices again. */
export const readStoredLogins = (document: StoredDocument): Logins =>
  documentsIn(document, 'credentials').flatMap((stored) => {
    const deviceId = idIn(stored, 'device');
    if (deviceId === undefined) return [];
    const credentials = documentIn(stored, 'credentials');
    const login = {
      serverKey: textIn(stored, 'serverKey'),
      deviceId,
      username: textIn(credentials, 'username'),
      saveToDisk: true,
      token: textIn(credentials, 'token'),
      tokenExpiration: Date.parse(textIn(credentials, 'expiration')),
      sensorIds: Array.isArray(stored.sensors) ? stored.sensors.filter(isId) : [],
    };
    return isValid(login) ? [login] : [];
  });

const isId = (value: unknown) => typeof value === 'number' || typeof value === 'string';
