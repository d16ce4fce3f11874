import type { DeviceConfig } from '../admin/DeviceConfig';
import { urls } from '../head/urls';
import { type Callback, call, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import type { Parameters } from '../request/Request';
import type { Server } from '../Server';

export function addDevice(server: Server, callback: Callback, device: DeviceConfig, password?: string): void {
  const { type: deviceType, connectionProtocol } = device;
  const data = {
    s: server.sessionId,
    ...accessFields(device),
    deviceType,
    connectionProtocol,
    ...passwordField(password),
  };
  const request = { path: urls.devices, method: 'POST', data } as const;
  call(server.service, request, callback, readConfirmation, { allowsFormPost: true });
}

export function updateDevice(device: DeviceConfig, callback: Callback, password?: string): void {
  const { server, id, connectionProtocol } = device;
  const data = {
    s: server?.sessionId,
    id,
    ...accessFields(device),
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

/** How the recorder reaches the device. */
const accessFields = ({ hostName: host, port, username: user, enabled }: DeviceConfig) => ({
  host,
  port,
  user,
  enabled,
});

/** An empty password is one, too: some devices have none. */
const passwordField = (password?: string): Parameters => (password === undefined ? {} : { password });
