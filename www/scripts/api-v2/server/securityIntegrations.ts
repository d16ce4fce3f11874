import { SecurityIntegrationsDevice } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import { updateRequestForXss } from '../request/script';
import type { Server } from '../Server';

type DeviceReply = {
  id: ItemId;
  name?: string;
  host?: string;
  port?: number;
  type?: string;
  enabled?: boolean;
  connectionStatus?: number;
  firmware?: string;
  serial?: string;
  user?: string;
  auth?: number;
};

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
  call(server.service, sent, callback, read);
}

const readDevice = (device: DeviceReply, server: Server): SecurityIntegrationsDevice =>
  new SecurityIntegrationsDevice(
    server,
    device.id,
    device.name,
    device.host,
    device.port,
    device.type,
    device.enabled,
    device.connectionStatus,
    device.firmware,
    device.serial,
    device.user,
    device.auth,
  );
