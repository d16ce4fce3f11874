import type * as KZWEB2 from '../../../api-v2';
import type { CompletedDeviceLogin } from '../../actions/SecurityIntegrationsActions';
import { isBrowser } from '../../libs/device/device';
import type { SecurityIntegrationsDeviceCredentials } from '../../types/SecurityIntegrations';
import { documentIn, documentsIn, idIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import { getServerKey } from '../../types/StoreUtils';
import { getUserName } from '../server/users';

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

const isOfOther = (login: Login, server: KZWEB2.Server) =>
  login.user !== undefined && login.user !== getUserName(server);

/** One that has expired, or whose token was lost, is none. Nor is that of another user, who may still come back. */
export const findLogin = (logins: Logins, device: Device): Login | undefined =>
  logins.filter(isFor(device)).find((login) => isValid(login) && !isOfOther(login, device.server));

/**
 * Whether a log-in ends since somebody else has taken the place of its user. In a browser, other users may work in other windows: there,
 * that is only so for who was logged in to the recorder in this one.
 */
const isLeft = (login: Login, server: KZWEB2.Server, leftUser: string | undefined) =>
  isOfOther(login, server) && (!isBrowser() || login.user === leftUser);

/** What the user before has kept. */
export const findLeftLogin = (logins: Logins, device: Device, leftUser?: string): Login | undefined =>
  logins.filter(isFor(device)).find((login) => isLeft(login, device.server, leftUser));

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

/** Leaves what other users have kept. */
export function withoutLogin(logins: Logins, device: Device): Logins {
  const left = logins.filter((login) => !isFor(device)(login) || isOfOther(login, device.server));
  return left.length < logins.length ? left : logins;
}

/** Also forgets what was kept of an earlier log-in to the same device. */
export function recordLogin(logins: Logins, completed: CompletedDeviceLogin): Logins {
  const { device, username, saveCredentials, sessionOnly, token, tokenExpiration, sensorIds } = completed;
  const others = withoutLogin(logins, device);
  if (!saveCredentials && !sessionOnly) return others;
  const login = {
    serverKey: getServerKey(device.server),
    deviceId: device.id,
    user: getUserName(device.server),
    username,
    saveToDisk: saveCredentials,
    token,
    tokenExpiration: tokenExpiration?.getTime() ?? 0,
    sensorIds,
  };
  return [...others, login];
}

/**
 * Drops the log-ins to a recorder's devices that the user before has kept. What an earlier version has kept is the
 * present user's, and filed under the present key of the recorder.
 */
export function takeLogins(
  logins: Logins,
  server: KZWEB2.Server,
  devices: readonly Device[],
  leftUser?: string,
): Logins {
  const serverKey = getServerKey(server);
  const keys = [serverKey, getServerKey(server, true)];
  const user = getUserName(server);
  return logins.flatMap((login) => {
    const isListed =
      keys.includes(login.serverKey) && devices.some(({ id }) => `${id}` === `${login.deviceId}`);
    if (!isListed) return login;
    if (isOfOther(login, server)) return isLeft(login, server, leftUser) ? [] : login;
    return { ...login, serverKey, user };
  });
}

export const toStoredLogins = (logins: Logins): StoredDocument => ({
  credentials: logins
    .filter((login) => login.saveToDisk && isValid(login))
    .map(({ serverKey, deviceId, sensorIds, user, username, token, tokenExpiration }) => ({
      serverKey,
      device: deviceId,
      sensors: sensorIds,
      credentials: {
        username,
        token,
        expiration: new Date(tokenExpiration).toISOString(),
        userToken: user, // no more than a name, but by this one it gets into the vault
      },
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
      ...('userToken' in credentials && { user: textIn(credentials, 'userToken') }),
      username: textIn(credentials, 'username'),
      saveToDisk: true,
      token: textIn(credentials, 'token'),
      tokenExpiration: Date.parse(textIn(credentials, 'expiration')),
      sensorIds: Array.isArray(stored.sensors) ? stored.sensors.filter(isId) : [],
    };
    return isValid(login) ? [login] : [];
  });

const isId = (value: unknown) => typeof value === 'number' || typeof value === 'string';
