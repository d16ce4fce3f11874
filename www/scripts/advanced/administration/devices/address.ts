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

/** Where a device is, as its row says it. */
export function addressText({ hostName, port }: Pick<DeviceConfig, 'hostName' | 'port'>): string {
  const address = maskPassword(hostName);
  return port && port !== USUAL_PORT ? `${address}:${port}` : address;
}

/** Whether a row says just what was typed for a new device. */
export const isTaken = (address: string, devices: readonly DeviceConfig[]): boolean =>
  devices.some((device) => addressText(device) === maskPassword(address));
