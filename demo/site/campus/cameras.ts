import type { ClipName } from '../../clips/clips';
import type { SceneName } from '../../pictures/scenes';
import type { Camera } from '../records';
import { yardPresets } from '../yardPresets';

export const buildings = ['Library', 'Science Block', 'Medical School', 'Sports Centre', 'Student Village'];

/** Each building has a camera at each of these. */
export const places: [name: string, scene: SceneName, clip?: ClipName][] = [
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

/** The id of the camera that is listed after so many others. */
const idAt = (index: number) => 10 * (index + 1);

/** A camera and its further streams: none, one, or two where the camera itself is disabled. */
function camerasAt(building: string, [place, scene, clip]: (typeof places)[number], index: number): Camera[] {
  const name = `${building} ${place}`;
  const id = idAt(index);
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

/** The id of the camera at one of the `places` of a building, which is known by its number. */
export const cameraAt = (building: number, place: string): number =>
  idAt(building * places.length + places.findIndex(([name]) => name === place));

export const cameras = buildings.flatMap((building, row) =>
  places.flatMap((place, column) => camerasAt(building, place, row * places.length + column)),
);
