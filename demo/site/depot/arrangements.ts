import { groupIconTypes, mapItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import type { FloorPlan, Group, Tour, View } from '../arrangements';
import { grid, oneLarge } from '../layouts';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds, cameras } from './cameras';

const mapIds = { ground: 1, yard: 2 } as const;

const camera = (id: number) => ({ id, type: mapItemTypes.camera });
const trigger = (id: number) => ({ id, type: mapItemTypes.softTrigger });
const microphone = (id: number) => ({ id, type: mapItemTypes.audio });

export const views: View[] = [
  {
    id: '1',
    name: 'Everything',
    description: 'All cameras that have a picture.',
    folder: [],
    layout: grid(4, 4),
    panels: cameras
      .filter(({ parent, disabled, hasNoVideo }) => !parent && !disabled && !hasNoVideo)
      .map(({ id }) => id),
  },
  {
    id: '2',
    name: 'Gates and Yard',
    folder: ['Outside'],
    layout: oneLarge,
    panels: [cameraIds.yard, cameraIds.mainGate, cameraIds.carPark, cameraIds.loadingDock, null, null],
    microphone: audioIds.yard,
  },
  {
    id: '3',
    name: 'Deliveries',
    description: 'From the gate to the shelf.',
    folder: ['Outside', 'Lorries'],
    layout: grid(2, 2),
    panels: [cameraIds.mainGate, cameraIds.yard, cameraIds.loadingDock, cameraIds.aisle],
  },
  {
    id: '4',
    name: 'Office',
    folder: ['Inside'],
    layout: grid(2, 2),
    panels: [cameraIds.reception, cameraIds.corridor, cameraIds.serverRoom, { map: mapIds.ground }],
    microphone: audioIds.reception,
  },
  {
    id: '5',
    name: 'Hall',
    folder: ['Inside'],
    layout: grid(2, 1),
    panels: [cameraIds.packingHall, cameraIds.aisle],
  },
  {
    id: '6',
    name: 'Reception & Canteen',
    description: 'Where people are, the canteen all around.',
    folder: ['Inside'],
    layout: grid(2, 1),
    panels: [
      cameraIds.reception,
      {
        camera: cameraIds.canteen,
        digitalPtz: 'panorama',
        part: { x: 320, y: 180, width: 640, height: 360 },
      },
    ],
  },
];

export const tours: Tour[] = [
  {
    name: 'Night Round',
    description: 'What the night watch looks at.',
    folder: ['Nights'],
    steps: [
      { view: 'Outside\nGates and Yard', seconds: 20 },
      { view: 'Inside\nHall', seconds: 10 },
      { view: 'Inside\nOffice', seconds: 10 },
    ],
  },
  {
    name: 'Deliveries and Hall',
    description: '',
    folder: [],
    steps: [
      { view: 'Outside\nLorries\nDeliveries', seconds: 15 },
      { view: 'Inside\nHall', seconds: 15 },
    ],
  },
  {
    name: 'Quick Look',
    description: 'Once around the depot in a quarter of a minute.',
    folder: [],
    steps: [
      { view: 'Outside\nGates and Yard', seconds: 4 },
      { view: 'Inside\nHall', seconds: 3 },
      { view: 'Inside\nReception & Canteen', seconds: 4 },
    ],
  },
];

export const maps: FloorPlan[] = [
  {
    id: mapIds.ground,
    name: 'Ground Floor',
    description: 'Hall and office',
    areas: [
      { name: 'Loading Dock', x: 30, y: 30, width: 200, height: 480 },
      { name: 'Packing Hall', x: 230, y: 30, width: 470, height: 200 },
      { name: 'Aisles', x: 230, y: 230, width: 470, height: 340 },
      { name: 'Offices', x: 700, y: 30, width: 130, height: 180 },
      { name: 'Servers', x: 830, y: 30, width: 140, height: 180 },
      { name: 'Corridor', x: 700, y: 210, width: 270, height: 110 },
      { name: 'Reception', x: 700, y: 320, width: 270, height: 250 },
    ],
    items: [
      { ...camera(cameraIds.loadingDock), x: 120, y: 420, rotation: 90 },
      { ...camera(cameraIds.aisle), x: 380, y: 300 },
      { ...camera(cameraIds.packingHall), x: 460, y: 180 },
      { ...camera(cameraIds.corridor), x: 760, y: 260, rotation: 180 },
      { ...camera(cameraIds.serverRoom), x: 900, y: 120, rotation: 225 },
      { ...camera(cameraIds.reception), x: 880, y: 440, rotation: 270 },
      { ...camera(cameraIds.frontDoor), x: 940, y: 500, rotation: 180 },
      { ...microphone(audioIds.reception), x: 840, y: 470 },
      { id: mapIds.yard, type: mapItemTypes.group, x: 60, y: 560 },
    ],
  },
  {
    id: mapIds.yard,
    parent: mapIds.ground,
    name: 'Yard',
    description: 'Gates, parking and containers',
    areas: [
      { name: 'Driveway', x: 30, y: 30, width: 940, height: 130, isOutside: true },
      { name: 'Hall and Office', x: 30, y: 180, width: 380, height: 170 },
      { name: 'Car Park', x: 30, y: 370, width: 380, height: 200, isOutside: true },
      { name: 'Containers', x: 430, y: 180, width: 370, height: 390, isOutside: true },
      { name: 'Fuel Store', x: 820, y: 440, width: 150, height: 130 },
    ],
    items: [
      { ...camera(cameraIds.mainGate), x: 90, y: 80, rotation: 135 },
      { ...camera(cameraIds.sideGate), x: 940, y: 70, rotation: 225 },
      { ...camera(cameraIds.carPark), x: 220, y: 460 },
      { ...camera(cameraIds.fence), x: 500, y: 60, rotation: 90 },
      { ...camera(cameraIds.yard), x: 560, y: 300, rotation: 45 },
      { ...camera(cameraIds.fuelStore), x: 900, y: 520, rotation: 315 },
      { ...trigger(triggerIds.yardLights), x: 540, y: 340 },
    ],
  },
];

export const groups: Group[] = [
  {
    name: 'Outside',
    description: 'Gates, yard and parking',
    icon: groupIconTypes.factory,
    items: [
      camera(cameraIds.mainGate),
      camera(cameraIds.sideGate),
      camera(cameraIds.fence),
      camera(cameraIds.yard),
      camera(cameraIds.carPark),
      camera(cameraIds.fuelStore),
      microphone(audioIds.yard),
      trigger(triggerIds.yardLights),
    ],
  },
  {
    name: 'Office',
    description: '',
    icon: groupIconTypes.office,
    items: [
      camera(cameraIds.reception),
      camera(cameraIds.corridor),
      camera(cameraIds.serverRoom),
      microphone(audioIds.reception),
    ],
  },
];
