import { flagOf, idOf, needed, numberOf, type Read, recordOf, textOf } from '../request/reading';
import type { Server } from '../Server';
import { SecurityIntegrationsDevice } from './SecurityIntegrationsDevice';

export const deviceRecord = recordOf({
  id: needed(idOf),
  name: textOf,
  host: textOf,
  port: numberOf,
  type: textOf,
  enabled: flagOf,
  connectionStatus: numberOf,
  firmware: textOf,
  serial: textOf,
  user: textOf,
  auth: numberOf,
});

export const readDevice = (device: Read<typeof deviceRecord>, server: Server): SecurityIntegrationsDevice =>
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
