import {
  EventMonitorLinkSourceTypes,
  EventMonitorLinkTargetTypes,
  EventMonitorProfileTypes,
} from '../../www/scripts/api-v2/head/eventTypes';
import type { ClipName } from '../clips/clips';
import type { SceneName } from '../pictures/scenes';
import type { Profile } from './incidents';
import { northGate } from './northGate';
import type { Camera, Recorder, RecorderOptions } from './records';
import { GIGABYTE, system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { administrators } from './userGroups';
import { yardPresets } from './yardPresets';

const buildings = ['Library', 'Science Block', 'Medical School', 'Sports Centre', 'Student Village'];

/** Each building has a camera at each of these. */
const places: [name: string, scene: SceneName, clip?: ClipName][] = [
  ['Entrance', 'entrance', 'entrance'],
  ['Reception', 'lobby'],
  ['Ground Floor', 'corridor'],
  ['First Floor', 'corridor'],
  ['Staircase', 'stairwell'],
  ['Delivery', 'dock', 'dock'],
  ['Store', 'aisle', 'aisle'],
  ['Post Room', 'packing'],
  ['Workshop', 'workshop'],
  ['Server Room', 'serverroom'],
  ['Gate', 'gate', 'gate'],
  ['Visitors Parking', 'carpark'],
  ['Staff Parking', 'carpark'],
  ['Bicycle Garage', 'garage'],
  ['Canteen', 'canteen'],
  ['Side Entrance', 'entrance', 'entrance'],
  ['Waiting Room', 'lobby'],
  ['Yard', 'yard'],
  ['Fence', 'perimeter'],
  ['Roof', 'roof'],
];

/** What tells some cameras from the rest, by their names. */
const differences: Readonly<Record<string, Partial<Camera>>> = {
  'Library Reception': { searchOnly: true },
  'Library Store': { isH264Only: true },
  'Library Side Entrance': { disabled: true },
  'Library Yard': { ptz: true, presets: yardPresets },
  'Library Fence': { hasNoVideo: true },
};

/** The further streams of a camera, the larger one first. */
const streams: (Pick<Camera, 'width' | 'height'> & {
  suffix: string;
  clips: Partial<Record<SceneName, ClipName>>;
})[] = [
  { suffix: 'medium', width: 640, height: 360, clips: { entrance: 'entranceMedium' } },
  {
    suffix: 'small',
    width: 320,
    height: 180,
    clips: { entrance: 'entranceSmall', dock: 'dockSmall', gate: 'gateSmall' },
  },
];

/** Every so many cameras, one has a further stream. */
const STREAM_DISTANCE = 5;

/** A camera and its further streams: none, one, or two where the camera itself is disabled. */
function camerasAt(building: string, [place, scene, clip]: (typeof places)[number], index: number): Camera[] {
  const name = `${building} ${place}`;
  const id = 10 * (index + 1);
  const camera: Camera = {
    id,
    name,
    scene,
    clip,
    width: 1280,
    height: 720,
    frameRate: 15,
    ...differences[name],
  };
  const further = index % STREAM_DISTANCE === 0 ? streams.slice(camera.disabled ? 0 : 1) : [];
  return [
    camera,
    ...further.map(({ suffix, clips, ...size }, stream) => ({
      id: id + stream + 1,
      name: `${name}, ${suffix}`,
      scene,
      clip: clips[scene],
      parent: id,
      frameRate: 15,
      ...size,
    })),
  ];
}

/** The recorder beside it, and the soft trigger there. */
const WAREHOUSE = { id: 12, doorOpener: 3 };

const cameras = buildings.flatMap((building, row) =>
  places.flatMap((place, column) => camerasAt(building, place, row * places.length + column)),
);

/** Belongs with the profile of this name at the depot: someone at the warehouse calls up a camera of the campus. */
const dayWatch = (): Profile => ({
  name: 'Day Watch',
  description: 'Shows what you set off: soft triggers and yard gates.',
  type: EventMonitorProfileTypes.Video,
  showEventsList: true,
  showNewestEvent: true,
  events: [
    {
      guid: '60d1fa8c-27be-4593-8c4e-f5a9037be216',
      priority: 2,
      confirm: false,
      timeout: 15,
      message: 'Someone at the warehouse has a delivery for the campus',
      source: {
        recorder: WAREHOUSE.id,
        id: `${WAREHOUSE.doorOpener}`,
        type: EventMonitorLinkSourceTypes.SoftTrigger,
        extra: '',
        any: false,
      },
      target: { value: '60', type: EventMonitorLinkTargetTypes.Video, extra: '', folders: [] },
    },
  ],
});

/**
 * A hundred cameras, open to anyone. Every other one of several has copies elsewhere. The users are those of North
 * Gate, so that one log-in does for both.
 */
export const campus = ({ earlier }: RecorderOptions): Recorder => ({
  id: 30,
  name: 'Campus',
  needsLogin: false,
  reports: earlier === 0 ? 'nothing' : undefined,
  firstSession: 0x6a,
  address: '10.60.0.11',
  port: 22609,
  macAddress: '00-16-3E-60-00-11',
  daysRecorded: 30,
  minutesEastOfGreenwich: -new Date().getTimezoneOffset(),
  system: system('SN-3030', { model: 'NVR-128', totalMemory: 64 * GIGABYTE }),
  lastChange: daysAgo(9, '14:05:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: northGate().userGroups,
  users: northGate().users,
  cameras,
  copiesTo: earlier % 2 === 0 ? ['cloud', 'share'] : [],
  audioDevices: [],
  triggers: [],
  ...unfurnished(),
  profiles: earlier === 0 ? [dayWatch()] : [],
});
