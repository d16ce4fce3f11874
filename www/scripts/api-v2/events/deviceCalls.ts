import { securityIntegrationsAuthType } from '../head/securityIntegrationsTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ResponseStatus } from '../ResponseStatus';
import { ask, type Callback, call, confirmed, readConfirmation } from '../request/call';
import { idOf, listOf, needed, readList, recordOf, type Sent, textOf, timeOf } from '../request/reading';
import { Date2IETF } from '../util/dates';
import { readSensor, sensorRecord } from './readSensor';
import type { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';
import type { SecurityIntegrationsDeviceSensor } from './SecurityIntegrationsDeviceSensor';

/** Milliseconds after which a list of sensors comes too late to tell how a door stands now. */
const SENSORS_TIMEOUT = 10_000;

export function getSensors(
  device: SecurityIntegrationsDevice,
  callback: Callback<[sensors: SecurityIntegrationsDeviceSensor[]]>,
  timeout = SENSORS_TIMEOUT,
): void {
  const { server, id } = device;
  const data = { s: server.sessionId, device: id };
  const read = (reply: Sent): [SecurityIntegrationsDeviceSensor[]] => [
    readList(reply, 'sensors', sensorRecord).map((sensor) => readSensor(sensor, device)),
  ];
  const request = { path: urls.securityIntegrationsDeviceSensors, data, timeout, rank: 'urgent' } as const; // twenty devices may be asked at once, and doors go first
  ask(server.service, request, callback, read);
}

/** Milliseconds for which a log-in is taken to hold where nobody has named an end that our clock can tell. */
const USUAL_TIME = 12 * 60 * 60_000;

/** What a log-in to a device proves itself with. */
export type DeviceCredentials = {
  readonly authType: number;
  readonly username?: string;
  readonly password?: string;
  readonly accessCode?: string;
};

const loginRecord = recordOf({ token: needed(textOf), expiration: timeOf, sensors: listOf(idOf) });

type LoginResults = [token: string, expiration: Date | null, sensorIds: readonly ItemId[]];

export function logIn(
  device: SecurityIntegrationsDevice,
  callback: Callback<LoginResults> | undefined,
  { authType, username, password, accessCode }: DeviceCredentials,
  wantedEnd?: Date | null,
  signal?: AbortSignal,
): void {
  const { server, id } = device;
  const data = {
    s: server.sessionId,
    device: id,
    username,
    password,
    expiration: Date2IETF(wantedEnd),
    ...(authType === securityIntegrationsAuthType.accessCode && { accessCode }),
  };
  const read = (reply: Sent): LoginResults => {
    const { token, expiration = null, sensors = [] } = needed(loginRecord)(reply);
    if (server.sessionId !== data.s) throw new TypeError('a log-in that can be used was expected');
    device.token = token;
    // An end that has passed already was named by another clock than ours.
    const isOver = expiration && expiration.getTime() <= Date.now();
    device.tokenExpiration = isOver ? (wantedEnd ?? new Date(Date.now() + USUAL_TIME)) : expiration;
    return [token, expiration, sensors];
  };
  const request = { path: urls.securityIntegrationsDeviceLogin, method: 'POST', data, signal } as const;
  const reach = server.keepInReach();
  const close = ({ token }: Sent) =>
    logOut(Object.assign(device.snapshot(), { server: reach(), token: textOf(token) ?? null }));
  call(server.service, request, callback, confirmed(read), { close });
}

export function logOut(device: SecurityIntegrationsDevice, callback?: Callback, outlivesPage = false): void {
  const { server, id, token } = device;
  if (token === null) {
    callback?.(new ResponseStatus(false, 'Not logged in.'));
    return;
  }
  const data = { s: server.sessionId, device: id, token };
  const request = {
    path: urls.securityIntegrationsDeviceLogin,
    method: 'DELETE',
    data,
    outlivesPage,
  } as const;
  const forget = (status: ResponseStatus) => {
    // A log-in that was made meanwhile has a token of its own.
    if (status.success && device.token === token) device.token = device.tokenExpiration = null;
    callback?.(status);
  };
  call(server.service, request, forget, readConfirmation);
}
