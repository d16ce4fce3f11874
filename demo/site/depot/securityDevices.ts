import {
  securityIntegrationsAuthType as auth,
  securityIntegrationsSensorDirection as direction,
  securityIntegrationsDeviceConnectionStatus,
} from '../../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { guarded, type SecurityDevice, securityDevice, sensor } from '../securityDevices';

export const deviceIds = { doors: 1, burglarAlarm: 2, yardGates: 3, oldBarrier: 4 } as const;

/** Those of different devices differ, too, since what belongs with a camera names no device. */
export const sensorIds = {
  mainGate: 301,
  mainGateLock: 302,
  dockDoor2: 311,
  dockDoor2Lock: 312,
  yardHorn: 320,
  sideGateLock: 330,
  frontDoor: 101,
  frontDoorLock: 102,
  frontDoorReader: 103,
  frontDoorExit: 104,
  serverRoom: 111,
  serverRoomLock: 112,
  serverRoomReader: 113,
  serverRoomHeat: 114,
  workshop: 121,
  workshopLock: 122,
  workshopLight: 123,
  fuelStoreHatch: 130,
  offices: 201,
  officeWindows: 202,
  reception: 203,
  warehouse: 211,
  rollerDoor: 212,
  packingHall: 213,
  fence: 220,
  carParkBarrier: 401,
} as const;

const ids = sensorIds;

/** Needs no log-in, so that a newcomer can open a gate at once. */
const yardGates = () =>
  securityDevice({
    id: deviceIds.yardGates,
    name: 'Yard Gates',
    auth: auth.none,
    sensors: [
      sensor('door', ids.mainGate, 'Main Gate', { inputs: [ids.mainGateLock] }),
      sensor('lock', ids.mainGateLock, 'Main Gate Lock'),
      sensor('door', ids.dockDoor2, 'Dock Door 2', { inputs: [ids.dockDoor2Lock] }),
      sensor('lock', ids.dockDoor2Lock, 'Dock Door 2 Lock'),
      sensor('relay', ids.yardHorn, 'Yard Horn'),
      sensor('lock', ids.sideGateLock, 'Side Gate Lock'),
    ],
  });

const doors = () =>
  securityDevice({
    id: deviceIds.doors,
    name: 'Doors',
    auth: auth.userPass,
    users: [
      { name: 'admin', secret: 'harbour' },
      {
        name: 'guard',
        secret: 'gate',
        sensors: [ids.frontDoor, ids.frontDoorLock, ids.frontDoorReader, ids.frontDoorExit],
      },
    ],
    sensors: [
      sensor('door', ids.frontDoor, 'Front Door', {
        inputs: [ids.frontDoorLock, ids.frontDoorReader, ids.frontDoorExit],
      }),
      sensor('lock', ids.frontDoorLock, 'Front Door Lock'),
      sensor('reader', ids.frontDoorReader, 'Front Door Reader', { direction: direction.in }),
      sensor('rex', ids.frontDoorExit, 'Front Door Exit Button', { direction: direction.out }),
      sensor('door', ids.serverRoom, 'Server Room', {
        ...guarded,
        inputs: [ids.serverRoomLock, ids.serverRoomReader, ids.serverRoomHeat],
      }),
      sensor('lock', ids.serverRoomLock, 'Server Room Lock'),
      sensor('reader', ids.serverRoomReader, 'Server Room Reader', { direction: direction.in }),
      sensor('input', ids.serverRoomHeat, 'Server Room Heat'),
      sensor('door', ids.workshop, 'Workshop', { inputs: [ids.workshopLock, ids.workshopLight] }),
      sensor('lock', ids.workshopLock, 'Workshop Lock', { maxActionTimeout: 60 }),
      sensor('relay', ids.workshopLight, 'Workshop Warning Light'),
      sensor('input', ids.fuelStoreHatch, 'Fuel Store Hatch'),
    ],
  });

const burglarAlarm = () =>
  securityDevice({
    id: deviceIds.burglarAlarm,
    name: 'Burglar Alarm',
    auth: auth.accessCode,
    port: 7700,
    user: '',
    users: [{ name: 'Night Shift', secret: '2468' }],
    sensors: [
      sensor('partition', ids.offices, 'Offices', { inputs: [ids.officeWindows, ids.reception] }),
      sensor('zone', ids.officeWindows, 'Office Windows'),
      sensor('zone', ids.reception, 'Reception Motion'),
      sensor('partition', ids.warehouse, 'Warehouse', { inputs: [ids.rollerDoor, ids.packingHall] }),
      sensor('zone', ids.rollerDoor, 'Roller Door'),
      sensor('zone', ids.packingHall, 'Packing Hall Motion'),
      sensor('zone', ids.fence, 'North Fence'),
    ],
  });

const oldBarrier = () =>
  securityDevice({
    id: deviceIds.oldBarrier,
    name: 'Old Barrier',
    auth: auth.none,
    connectionStatus: securityIntegrationsDeviceConnectionStatus.notConnected,
    sensors: [sensor('relay', ids.carParkBarrier, 'Car Park Barrier')],
  });

export const securityDevices = (): SecurityDevice[] => [doors(), burglarAlarm(), yardGates(), oldBarrier()];
