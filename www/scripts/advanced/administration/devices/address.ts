import type { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import { DOTS } from '../PasswordFields';

/** The port that an address has anyway. */
const USUAL_PORT = 80;

/**
 * The password in an address such as rtsp://user:password@host/stream. What looks like a port is none, and a slash in the
 * password is one only where no "@" stands before it.
 */
const credentials = /^((?:[a-z][\w+.-]*:\/\/)?[^:@/?#]*:)(?!\/\/|\d+(?:[/?#]|$))([^/?#]*|.*)@/i;

export const maskPassword = (address: string): string => address.replace(credentials, `$1${DOTS}@`);

/** The address that was typed, in which an untouched mask stands for the password of the stored one. */
export function unmaskPassword(typed: string, stored: string): string {
  const password = credentials.exec(stored)?.[2];
  if (password === undefined || credentials.exec(typed)?.[2] !== DOTS) return typed;
  return typed.replace(credentials, (_all, before: string) => `${before}${password}@`);
}

/** Where a system reaches a device. */
type Place = Pick<DeviceConfig, 'hostName' | 'port'>;

/** Where a device is, as its row says it. */
export function addressText({ hostName, port }: Place): string {
  const address = maskPassword(hostName);
  return port && port !== USUAL_PORT ? `${address}:${port}` : address;
}

/** Whether the system reaches both at the same place. */
export const isSameAccess = (one: Place, other: Place): boolean =>
  one.hostName === other.hostName && Number(one.port) === Number(other.port);

/** Whether a new device would be one that is listed: a row says just what was typed as its address, or means the same place. */
export const isTaken = (place: Place, devices: readonly Place[]): boolean =>
  devices.some(
    (device) => addressText(device) === maskPassword(place.hostName) || isSameAccess(device, place),
  );
