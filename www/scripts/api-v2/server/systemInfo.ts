import type { SystemConfig } from '../admin';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export class SystemUsageInfo {}
export class SystemPluginInfo {}
export function getSystemUsageInfo(_server: Server, _callback: Callback<[SystemUsageInfo[]]>): void {
  throw new Error('not built yet');
}
export function getSystemPluginInfo(_server: Server, _callback: Callback<[SystemPluginInfo[]]>): void {
  throw new Error('not built yet');
}
export function getSystemInformation(_server: Server, _callback: Callback<[SystemConfig]>): void {
  throw new Error('not built yet');
}
