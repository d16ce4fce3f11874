import type { SecurityIntegrationsDevice } from '../events';
import { type DeviceReply, readDevice } from '../events/readDevice';
import { urls } from '../head/urls';
import { type Callback, call, listOf } from '../request/call';
import { updateRequestForXss } from '../request/script';
import type { Server } from '../Server';

export function getSecurityIntegrationsDevices(
  server: Server,
  callback: Callback<[SecurityIntegrationsDevice[]]>,
): void {
  const read = ({ devices }: { devices?: DeviceReply[] }): [SecurityIntegrationsDevice[]] => [
    listOf(devices).map((device) => readDevice(device, server)),
  ];
  const request = { path: urls.securityIntegrationDevices, data: { s: server.sessionId } };
  // Across sites this list is only ever given as a script, whatever the version.
  const sent = server.service.isXss() ? updateRequestForXss(request) : request;
  call(server.service, sent, callback, read, { required: ['devices'] });
}
