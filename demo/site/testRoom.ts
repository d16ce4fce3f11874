/*
 * Builds a recorder on which video, sound, views, maps and tours can be tried out with regular,
 * countable content. `testRoom` puts it together from the constants and helpers above it, and its
 * options vary the rest: `h264` goes into every camera, `hasFurtherStreams` adds three smaller
 * streams to each, and `earlier` moves this room's row on the shared map. Views, maps and tours
 * refer to cameras and views by id or name, so these have to agree. In the result, `unfurnished()`
 * must be spread before the security devices, views, maps and tours, or its empty lists would
 * replace them.
 */
import { associationType, overlayPosition } from '../../www/scripts/api-v2/head/associationTypes';
import { mapItemTypes } from '../../www/scripts/api-v2/head/itemTypes';
import { audioDeviceNativeFormatTypes } from '../../www/scripts/api-v2/head/mediaTypes';
import { accountTypes } from '../../www/scripts/api-v2/head/permissionTables';
import { securityIntegrationsAuthType } from '../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { frameRateOfTraits, type H264Trait } from '../clips/h264Traits';
import type { SceneName } from '../pictures/scenes';
import type { FloorPlan, View } from './arrangements';
import { cameras as depotCameras } from './depot/cameras';
import { grid, oneLarge } from './layouts';
import type { AudioDevice, Camera, Recorder, RecorderOptions } from './records';
import { securityDevice, sensor } from './securityDevices';
import { system } from './systems';
import { daysAgo } from './times';
import { unfurnished } from './unfurnished';
import { administrators, listeners, operators, powerUsers } from './userGroups';

/**
 * A scene that several depot cameras show is kept once, at its first place. The order matters,
 * since the ids of the cameras follow from it.
 */
const scenes: readonly SceneName[] = [...new Set(depotCameras.map(({ scene }) => scene))];

/**
 * Ids are the index plus one: index 0 becomes 'Camera 1' with the baseline clip, index 1 'Camera
 * 2' with the high one, and so on in turn. A condition that is false spreads to nothing, so the
 * other cameras don't have the key at all. `ENLARGED`, `AT_A_DOOR` and `twinDoor` are declared
 * further down, which works because this runs only when `testRoom` is called and not while the
 * module loads.
 */
const camerasWith = (h264Traits: readonly H264Trait[]) =>
  scenes.map(
    (scene, index): Camera => ({
      id: index + 1,
      name: `Camera ${index + 1}`,
      scene,
      clip: index % 2 === 0 ? 'numberedBaseline' : 'numberedHigh',
      h264Traits,
      width: 640,
      height: 360,
      frameRate: frameRateOfTraits(h264Traits),
      isNumbered: true,
      ...(index + 1 === ENLARGED && { digitalPtz: ['panorama'] }),
      ...(index + 1 === AT_A_DOOR && { associated: { position: overlayPosition.right, items: [twinDoor] } }),
    }),
  );

/** What each camera sends beside its own video, which then is the largest. */
const furtherStreams = [
  { suffix: 'large', clip: 'stream720', width: 1280, height: 720 },
  { suffix: 'medium', clip: 'stream360', width: 640, height: 360 },
  { suffix: 'small', clip: 'stream180', width: 320, height: 180 },
] as const;

/** The further streams of camera 1 are 101, 201 and 301, from the largest to the smallest. */
const withFurtherStreams = (camera: Camera): Camera[] => [
  { ...camera, clip: 'stream1080', width: 1920, height: 1080 },
  ...furtherStreams.map(({ suffix, ...stream }, index) => ({
    ...camera,
    digitalPtz: undefined,
    ...stream,
    id: 100 * (index + 1) + camera.id,
    name: `${camera.name}, ${suffix}`,
    parent: camera.id,
  })),
];

/** The only camera with digital PTZ, of a kind for which clients have the recorder make a view. */
const ENLARGED = 16;

/** The only camera at a door, and nobody can say at which: both panels have one of this id. */
const AT_A_DOOR = 15;
const twinDoor = { id: 1, type: associationType.securityIntegrations };

/**
 * Counts the cameras with ids from 1 on, without their further streams. What takes a remainder by
 * it starts again at camera 1 after the last: with 16 scenes, panel 15 shows camera 16 and panel
 * 16 camera 1. There must be at least `ENLARGED` scenes, or no camera would have that id.
 */
const CAMERAS = scenes.length;

/**
 * An item of a map that still lacks its place, which `maps` adds. On the large map, twenty items
 * make a row: index 20 begins the second one, at x 50 and y 210. On the shared map, a room with
 * `earlier` 1 has its four cameras at y 600, below those of the first room at y 200.
 */
const camera = (id: number) => ({ id, type: mapItemTypes.camera });

/**
 * Used both for the device and for the view 'With Sound', so that the view can't point to another
 * microphone.
 */
const TIME_MICROPHONE = 2;

const PCM = { enabled: true, format: audioDeviceNativeFormatTypes.pcm, isSearchOnly: false };

/**
 * Both microphones have the same gaps. The longer one lasts 90 seconds, which at 8000 samples a
 * second and two bytes for each is 1,440,000 bytes.
 */
const microphone = {
  ...PCM,
  input: true,
  output: false,
  frequency: 8000,
  gaps: [
    { every: 70_000, last: 2_000 },
    { every: 13 * 60_000, last: 90_000 }, // in raw sound more than a mebibyte
  ],
};

/**
 * Has no frequency, because the two speakers differ in theirs.
 */
const speaker = { ...PCM, input: false, output: true };

const audioDevices: AudioDevice[] = [
  { id: 1, name: 'Tone', testSound: 'tone', ...microphone },
  { id: TIME_MICROPHONE, name: 'Time', testSound: 'time', ...microphone },
  { id: 3, name: 'Telephone Speaker', frequency: 8000, ...speaker },
  { id: 4, name: 'Studio Speaker', frequency: 48_000, ...speaker },
];

/**
 * The second number is how many and not the last one: `numbersFrom(4, 6)` gives 4 to 9.
 */
const numbersFrom = (first: number, count: number) =>
  Array.from({ length: count }, (_, index) => first + index);

/**
 * Panels are given by the ids of cameras, so the first three views show cameras 1 to 4, 4 to 9,
 * and 9 and 10. The part in 'Enlarged' is the middle of a picture of 640 × 360, half as wide and
 * half as high: it leaves 160 at the left and right, and 90 above and below.
 */
const views: View[] = [
  { id: '1', name: 'Four', folder: [], layout: grid(2, 2), panels: numbersFrom(1, 4) },
  { id: '2', name: 'Six', folder: [], layout: oneLarge, panels: numbersFrom(4, 6) },
  {
    id: '3',
    name: 'With Sound',
    folder: ['Special'],
    layout: grid(2, 1),
    panels: numbersFrom(9, 2),
    microphone: TIME_MICROPHONE,
  },
  {
    id: '4',
    name: 'Enlarged',
    folder: ['Special'],
    layout: grid(1, 1),
    panels: [{ camera: ENLARGED, digitalPtz: 'panorama', part: { x: 160, y: 90, width: 320, height: 180 } }],
  },
];

/** As many panels as the browser client has, so that each camera is in three of them. */
const everyPanel: View = {
  id: '5',
  name: 'Forty-Eight',
  folder: ['Special'],
  layout: grid(8, 6),
  panels: numbersFrom(0, 48).map((panel) => 1 + (panel % CAMERAS)),
};

/** Two hundred items, and a map that several such rooms have together. */
const maps = (earlier: number): FloorPlan[] => [
  {
    id: 1,
    name: 'Two Hundred',
    description: '',
    plan: 'emptyRoom',
    items: numbersFrom(0, 200).map((index) => ({
      ...camera(1 + (index % CAMERAS)),
      x: 50 + 100 * (index % 20),
      y: 70 + 140 * Math.floor(index / 20),
    })),
  },
  {
    id: 2,
    name: 'All Rooms',
    description: 'One for all test rooms',
    isShared: true,
    plan: 'emptyRoom',
    items: numbersFrom(0, 4).map((index) => ({
      ...camera(1 + index),
      x: 250 + 500 * index,
      y: 200 + 400 * earlier,
    })),
  },
];

/**
 * One step for each of the four views above; 'Forty-Eight' isn't among them. A step names its view
 * by folders and name, with line breaks between them. The long tour repeats this 1000 / 4 = 250
 * times to get its thousand steps, so the number of views has to divide 1000: with three, there
 * would be 333 rounds and 999 steps.
 */
const round = views.map(({ folder, name }) => ({ view: [...folder, name].join('\n'), seconds: 0 }));

/** Two panels whose sensors have the same ids. */
const twins = () =>
  ['Left', 'Right'].map((side, index) =>
    securityDevice({
      id: index + 1,
      name: `${side} Panel`,
      auth: securityIntegrationsAuthType.none,
      sensors: [
        sensor('door', 1, `${side} Door`, { inputs: [2] }),
        sensor('lock', 2, `${side} Lock`),
        sensor('partition', 3, `${side} Wing`, { inputs: [4] }),
        sensor('zone', 4, `${side} Window`),
      ],
    }),
  );

/** For whoever works on video: open to anyone, with a camera for each scene, all alike and all numbered. */
export const testRoom = ({ earlier, h264, hasFurtherStreams }: RecorderOptions): Recorder => ({
  id: 20,
  name: 'Test Room',
  needsLogin: false,
  firstSession: 0x4a,
  address: '10.40.0.11',
  port: 22609,
  macAddress: '00-16-3E-40-00-11',
  daysRecorded: 7,
  gaps: [{ every: 10 * 60_000, last: 10_000 }],
  minutesEastOfGreenwich: 0,
  system: system('SN-2020', { model: 'NVR-16' }),
  lastChange: daysAgo(30, '09:00:00'),
  passthrough: { ...administrators(), name: 'Passthrough' },
  userGroups: [administrators(), powerUsers(), operators(), listeners()],
  users: [
    { name: 'tester', password: 'pattern', groupName: 'Administrators', accountType: accountTypes.local },
    { name: 'keeper', password: 'lens', groupName: 'Power Users', accountType: accountTypes.local },
    { name: 'listener', password: 'hush', groupName: 'Listeners', accountType: accountTypes.local },
    { name: 'watcher', password: 'screen', groupName: 'Operators', accountType: accountTypes.local },
  ],
  cameras: hasFurtherStreams ? camerasWith(h264).flatMap(withFurtherStreams) : camerasWith(h264),
  copiesTo: ['cloud'],
  audioDevices,
  triggers: [],
  ...unfurnished(),
  securityDevices: twins(),
  views: [...views, everyPanel],
  maps: maps(earlier),
  tours: [
    {
      name: 'A Thousand Steps',
      description: 'One second for each.',
      folder: [],
      steps: numbersFrom(1, 1000 / round.length).flatMap(() => round),
    },
    {
      name: 'At Leisure',
      description: 'A minute for each.',
      folder: [],
      steps: round.map(({ view }) => ({ view, seconds: 60 })),
    },
  ],
});
