import type { DeviceConfig } from '../admin/DeviceConfig';
import { urls } from '../head/urls';
import { type Callback, call, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import type { Parameters } from '../request/Request';
import type { Server } from '../Server';

export function addDevice(server: Server, callback: Callback, device: DeviceConfig, password?: string): void {
  const { hostName: host, port, username: user, enabled, type: deviceType, connectionProtocol } = device;
  const data = {
    s: server.sessionId,
    host,
    port,
    user,
    enabled,
    deviceType,
    connectionProtocol,
    ...passwordField(password),
  };
  const request = { path: urls.devices, method: 'POST', data } as const;
  call(server.service, request, callback, readConfirmation, { allowsFormPost: true });
}

export function updateDevice(device: DeviceConfig, callback: Callback, password?: string): void {
  const { server, id, hostName: host, port, username: user, enabled, connectionProtocol } = device;
  const data = {
    s: server?.sessionId,
    id,
    host,
    port,
    user,
    enabled,
    connectionProtocol,
    ...passwordField(password),
  };
  const request = { path: urls.devices, method: 'PUT', data } as const;
  callOwner(server?.service, request, callback, readConfirmation);
}

export function deleteDevice({ server, id }: DeviceConfig, callback: Callback): void {
  const request = { path: urls.devices, method: 'DELETE', data: { s: server?.sessionId, id } } as const;
  callOwner(server?.service, request, callback, readConfirmation);
}

/** An empty password is one, too: some devices have none. */
const passwordField = (password?: string): Parameters => (password === undefined ? {} : { password });
