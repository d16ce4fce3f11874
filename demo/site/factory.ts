import { associationType, overlayPosition } from '../../www/scripts/api-v2/head/associationTypes';
import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { securityIntegrationsAuthType } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import type { SceneName } from '../pictures/scenes';
import type { Camera, Recorder } from './records';
import { type SecurityDevice, type Sensor, securityDevice, sensor } from './securityDevices';
import { system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { administrators } from './userGroups';

/** The cameras see the first so many doors of their halls. */
const SEEN_DOORS = 12;

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

const HALLS = 4;
const DOORS = 20;
const WINGS = 10;
const ZONES = 9;

/** The ids of a hall's door and of the four sensors after it. */
const doorId = (hall: number, door: number) => 1000 * hall + 10 * door;

function doorSensors(hall: number, door: number): Sensor[] {
  const id = doorId(hall, door);
  const name = `Hall ${hall} Door ${door}`;
  return [
    sensor('door', id, name, { inputs: [id + 1, id + 2, id + 3, id + 4] }),
    sensor('lock', id + 1, `${name} Lock`),
    sensor('reader', id + 2, `${name} Reader`),
    sensor('rex', id + 3, `${name} Exit Button`),
    sensor('relay', id + 4, `${name} Light`),
  ];
}

function wingSensors(wing: number): Sensor[] {
  const id = 10_000 + 10 * wing;
  const name = `Wing ${wing}`;
  const zones = numbers(ZONES).map((zone) => sensor('zone', id + zone, `${name} Zone ${zone}`));
  return [sensor('partition', id, name, { inputs: zones.map(({ sensorId }) => sensorId) }), ...zones];
}

const panel = (id: number, name: string, sensors: Sensor[]): SecurityDevice =>
  securityDevice({ id, name, auth: securityIntegrationsAuthType.none, sensors });

const securityDevices = (): SecurityDevice[] => [
  ...numbers(HALLS).map((hall) =>
    panel(
      hall,
      `Hall ${hall}`,
      numbers(DOORS).flatMap((door) => doorSensors(hall, door)),
    ),
  ),
  panel(HALLS + 1, 'Burglar Alarm', numbers(WINGS).flatMap(wingSensors)),
];

const scenes: readonly SceneName[] = ['dock', 'packing', 'workshop', 'aisle'];

/** One camera for each hall, which sees the first doors of it. */
const cameras = scenes.map(
  (scene, index): Camera => ({
    id: index + 1,
    name: `Hall ${index + 1}`,
    scene,
    width: 1280,
    height: 720,
    frameRate: 10,
    associated: {
      position: overlayPosition.bottom,
      items: numbers(SEEN_DOORS).map((door) => ({
        id: doorId(index + 1, door) + 1,
        type: associationType.securityIntegrations,
      })),
    },
  }),
);

/** Five panels of a hundred sensors each and a hundred soft triggers, open to anyone: for whoever works on large sites. */
export const factory = (): Recorder => ({
  id: 50,
  name: 'Factory',
  needsLogin: false,
  firstSession: 0x9a,
  address: '10.80.0.11',
  port: 22609,
  macAddress: '00-16-3E-80-00-11',
  daysRecorded: 7,
  minutesEastOfGreenwich: 0,
  system: system('SN-5050', { model: 'NVR-16' }),
  lastChange: daysAgo(5, '08:15:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: [administrators()],
  users: [
    { name: 'admin', password: 'machine', groupName: 'Administrators', accountType: accountTypes.local },
  ],
  cameras,
  audioDevices: [],
  triggers: numbers(100).map((id) => ({ id, name: `Machine ${id}` })),
  ...unfurnished(),
  securityDevices: securityDevices(),
});
