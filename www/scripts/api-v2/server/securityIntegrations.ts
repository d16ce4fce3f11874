import type { SecurityIntegrationsDevice } from '../events';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function getSecurityIntegrationsDevices(
  _server: Server,
  _callback: Callback<[SecurityIntegrationsDevice[]]>,
): void {
  throw new Error('not built yet');
}
