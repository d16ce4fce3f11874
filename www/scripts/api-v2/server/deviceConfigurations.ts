import { DeviceConfig, DeviceConfigCameraInfo } from '../admin/DeviceConfig';
import { DeviceTypeInfo } from '../admin/DeviceTypeInfo';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';

export type DeviceConfigReply = {
  id?: number;
  name?: string;
  host?: string;
  port?: number;
  type?: string;
  model?: string;
  macAddress?: string;
  firmware?: string;
  enabled?: unknown;
  isConnected?: boolean;
  cameras?: { cameraId?: ItemId; parentCameraId?: ItemId; name?: string; isPrimary?: boolean }[];
  user?: string;
  serial?: string;
  videoStandard?: number;
  connectionProtocol?: number;
};

export function getDevicesConfiguration(
  server: Server,
  callback: Callback<[devices: DeviceConfig[], server: Server]>,
): void {
  const request = { path: urls.devices, data: { s: server.sessionId } };
  const read = ({ devices }: { devices?: DeviceConfigReply[] }): [DeviceConfig[], Server] => [
    listOf(devices).map((device) => readDeviceConfig(device, server)),
    server,
  ];
  call(server.service, request, callback, read, { content: 'devices' });
}

export const readDeviceConfig = (device: DeviceConfigReply, server: Server): DeviceConfig =>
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
    listOf(device.cameras).map(
      ({ cameraId, parentCameraId, name, isPrimary }) =>
        new DeviceConfigCameraInfo(idTextOf(cameraId), idTextOf(parentCameraId), name, isPrimary),
    ),
    device.user,
    server,
    device.serial,
    device.videoStandard,
    device.connectionProtocol,
  );

function idTextOf(id: ItemId | undefined): string {
  if (id === undefined) throw new TypeError('an id was expected');
  return `${id}`;
}

type DeviceTypesReply = {
  deviceTypes?: {
    name?: string;
    defaultUser?: string;
    defaultPassword?: string;
    defaultPort?: number;
    defaultConnectionProtocol?: number;
    connectionProtocolOptions?: number[];
  }[];
};

export function getDeviceTypes(server: Server, callback: Callback<[types: DeviceTypeInfo[]]>): void {
  const request = { path: urls.deviceTypes, data: { s: server.sessionId } };
  const read = ({ deviceTypes }: DeviceTypesReply): [DeviceTypeInfo[]] => [
    listOf(deviceTypes).map(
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
  call(server.service, request, callback, read, { content: 'deviceTypes' });
}
