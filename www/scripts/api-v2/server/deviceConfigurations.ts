import { DeviceConfig, DeviceConfigCameraInfo } from '../admin/DeviceConfig';
import { DeviceTypeInfo } from '../admin/DeviceTypeInfo';
import { urls } from '../head/urls';
import { ask, type Callback } from '../request/call';
import {
  flagOf,
  listOf,
  needed,
  numberOf,
  type Read,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';

export const deviceConfigRecord = recordOf({
  id: needed(numberOf),
  name: textOf,
  host: textOf,
  port: numberOf,
  type: textOf,
  model: textOf,
  macAddress: textOf,
  firmware: textOf,
  enabled: flagOf,
  isConnected: flagOf,
  cameras: listOf(
    recordOf({ cameraId: needed(textOf), parentCameraId: textOf, name: textOf, isPrimary: flagOf }),
  ),
  user: textOf,
  serial: textOf,
  videoStandard: numberOf,
  connectionProtocol: numberOf,
});

export function getDevicesConfiguration(
  server: Server,
  callback: Callback<[devices: DeviceConfig[], server: Server]>,
): void {
  const request = { path: urls.devices, data: { s: server.sessionId } };
  const read = (reply: Sent): [DeviceConfig[], Server] => [
    readList(reply, 'devices', deviceConfigRecord).map((device) => readDeviceConfig(device, server)),
    server,
  ];
  ask(server.service, request, callback, read, { content: 'devices' });
}

export const readDeviceConfig = (device: Read<typeof deviceConfigRecord>, server: Server): DeviceConfig =>
  new DeviceConfig(
    device.id,
    device.name,
    device.host,
    device.port,
    device.type,
    device.model,
    device.macAddress,
    device.firmware,
    device.enabled,
    device.isConnected,
    device.cameras?.map(
      ({ cameraId, parentCameraId, name, isPrimary }) =>
        new DeviceConfigCameraInfo(cameraId, parentCameraId, name, isPrimary),
    ),
    device.user,
    server,
    device.serial,
    device.videoStandard,
    device.connectionProtocol,
  );

const deviceTypeRecord = recordOf({
  name: needed(textOf),
  defaultUser: textOf,
  defaultPassword: textOf,
  defaultPort: numberOf,
  defaultConnectionProtocol: numberOf,
  connectionProtocolOptions: listOf(numberOf),
});

export function getDeviceTypes(server: Server, callback: Callback<[types: DeviceTypeInfo[]]>): void {
  const request = { path: urls.deviceTypes, data: { s: server.sessionId } };
  const read = (reply: Sent): [DeviceTypeInfo[]] => [
    readList(reply, 'deviceTypes', deviceTypeRecord).map(
      (type) =>
        new DeviceTypeInfo(
          type.name,
          type.defaultUser,
          type.defaultPassword,
          type.defaultPort,
          type.defaultConnectionProtocol,
          type.connectionProtocolOptions,
        ),
    ),
  ];
  ask(server.service, request, callback, read, { content: 'deviceTypes' });
}
