import type { SerialDevice, SerialProfile, ServerSerialSupport } from '../events';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function getSerialInfo(_server: Server, _callback: Callback<[ServerSerialSupport]>): void {
  throw new Error('not built yet');
}
export function getSerialDevices(_server: Server, _callback: Callback<[SerialDevice[]]>): void {
  throw new Error('not built yet');
}
export function getSerialProfiles(_server: Server, _callback: Callback<[SerialProfile[]]>): void {
  throw new Error('not built yet');
}
