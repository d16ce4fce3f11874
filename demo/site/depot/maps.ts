import { mapItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import { type PlanName, placeOn } from '../../pictures/plans/extents';
import type { FloorPlan, MapItem } from '../arrangements';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds } from './cameras';

export const mapIds = { ground: 1, yard: 2, roof: 3, basement: 4 } as const;

type Look = Pick<MapItem, 'caption' | 'rotation'>;

/** What stands on a plan, each in metres. A caption's colour tells the kinds apart. */
const itemsOn = (plan: PlanName) => ({
  camera: (id: keyof typeof cameraIds, x: number, y: number, look: Look): MapItem => ({
    id: cameraIds[id],
    type: mapItemTypes.camera,
    shape: 'pin',
    ...placeOn(plan, x, y),
    ...look,
  }),
  trigger: (id: keyof typeof triggerIds, x: number, y: number, look: Look = {}): MapItem => ({
    id: triggerIds[id],
    type: mapItemTypes.softTrigger,
    shape: 'square',
    color: 'FFE3A3',
    ...placeOn(plan, x, y),
    ...look,
  }),
  link: (id: keyof typeof mapIds, x: number, y: number, look: Look = {}): MapItem => ({
    id: mapIds[id],
    type: mapItemTypes.group,
    shape: 'balloon',
    color: 'A9D6FF',
    ...placeOn(plan, x, y),
    ...look,
  }),
  microphone: (id: keyof typeof audioIds, x: number, y: number): MapItem => ({
    id: audioIds[id],
    type: mapItemTypes.audio,
    ...placeOn(plan, x, y),
  }),
});

const yard = itemsOn('yard');
const ground = itemsOn('groundFloor');
const roof = itemsOn('roofLevel');
const basement = itemsOn('basement');

export const maps: FloorPlan[] = [
  {
    id: mapIds.ground,
    parent: mapIds.yard,
    name: 'Ground Floor',
    description: 'Hall and offices',
    plan: 'groundFloor',
    items: [
      ground.camera('workshop', 57, 45, { rotation: 225 }),
      ground.camera('aisle', 63, 39.7, { rotation: 0, caption: 'right' }),
      ground.camera('packingHall', 73.5, 56, { rotation: 45, caption: 'right' }),
      ground.camera('canteen', 50, 61, { rotation: 270 }),
      ground.camera('corridor', 46.5, 75.5, { rotation: 0 }),
      ground.camera('reception', 72, 79, { rotation: 135 }),
      ground.microphone('reception', 58, 82),
      ground.link('roof', 62.5, 55, { caption: 'top' }),
      ground.link('basement', 63.5, 66),
      ground.link('yard', 136, 60, { caption: 'left' }),
    ],
  },
  {
    id: mapIds.yard,
    name: 'Yard',
    description: 'Gates, parking and containers',
    plan: 'yard',
    items: [
      yard.camera('mainGate', 155, 116, { rotation: 90, caption: 'left' }),
      yard.camera('sideGate', 13, 96, { rotation: 180, caption: 'right' }),
      yard.camera('fence', 118, 22, { rotation: 180, caption: 'right' }),
      yard.camera('carPark', 40, 62, { rotation: 180 }),
      yard.camera('frontDoor', 61, 94, { rotation: 270 }),
      yard.camera('loadingDock', 130, 62, { rotation: 180 }),
      yard.camera('yard', 155, 90, { rotation: 270 }),
      yard.camera('fuelStore', 182, 106, { rotation: 90 }),
      yard.microphone('yard', 150, 96),
      yard.trigger('yardLights', 128, 82, { caption: 'left' }),
      yard.trigger('gate', 163, 128),
      yard.link('ground', 79, 47),
    ],
  },
  {
    id: mapIds.roof,
    parent: mapIds.ground,
    name: 'Roof Level',
    description: '',
    plan: 'roofLevel',
    items: [
      roof.camera('roofStair', 60, 57, { rotation: 0, caption: 'left' }),
      roof.camera('roof', 84, 65, { rotation: 225 }),
      roof.trigger('siren', 98, 58, { caption: 'right' }),
      roof.link('ground', 65, 22),
    ],
  },
  {
    id: mapIds.basement,
    parent: mapIds.ground,
    name: 'Basement',
    description: 'Garage and servers',
    plan: 'basement',
    items: [
      basement.camera('garage', 53, 45, { rotation: 0, caption: 'right' }),
      basement.camera('serverRoom', 70, 86, { rotation: 270, caption: 'right' }),
      basement.link('ground', 47.5, 52.7, { caption: 'right' }),
      basement.link('yard', 136, 50.5, { caption: 'left' }),
    ],
  },
];
