import type { ItemId } from '../ItemId';
import { countOf } from '../request/damagedReply';
import type { Server } from '../Server';
import { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';

export type DeviceReply = {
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

export const readDevice = (device: DeviceReply, server: Server): SecurityIntegrationsDevice =>
  new SecurityIntegrationsDevice(
    server,
    device.id,
    device.name,
    device.host,
    device.port,
    device.type,
    device.enabled,
    countOf(device.connectionStatus),
    device.firmware,
    device.serial,
    device.user,
    device.auth,
  );
