import type { Camera } from '../records';

/** The cameras' ids by name, for everything that shows or watches one. */
export const cameraIds = {
  loadingDock: 257,
  loadingDockSmall: 258,
  aisle: 513,
  carPark: 769,
  corridor: 1025,
  mainGate: 1281,
  serverRoom: 1537,
  yard: 1793,
  reception: 2049,
  overview: 2305,
  roofStair: 2561,
  sideGate: 2817,
  fuelStore: 3073,
} as const;

const HD = { width: 1280, height: 720, frameRate: 15 };
const FULL_HD = { width: 1920, height: 1080, frameRate: 15 };

export const cameras: Camera[] = [
  { id: cameraIds.loadingDock, name: 'Loading Dock', scene: 'dock', ...FULL_HD },
  {
    id: cameraIds.loadingDockSmall,
    name: 'Loading Dock, small',
    scene: 'dock',
    parent: cameraIds.loadingDock,
    width: 640,
    height: 360,
    frameRate: 5,
    quality: 5,
  },
  { id: cameraIds.aisle, name: 'Aisle 3', scene: 'aisle', ...HD },
  {
    id: cameraIds.carPark,
    name: 'Car Park West',
    scene: 'carPark',
    width: 2560,
    height: 1440,
    frameRate: 10,
  },
  {
    id: cameraIds.corridor,
    name: 'Office Corridor',
    scene: 'corridor',
    width: 640,
    height: 480,
    frameRate: 8,
    quality: 6,
  },
  { id: cameraIds.mainGate, name: 'Main Gate', scene: 'gate', ...FULL_HD },
  {
    id: cameraIds.serverRoom,
    name: 'Server Room',
    scene: 'serverRoom',
    width: 1280,
    height: 960,
    frameRate: 5,
  },
  {
    id: cameraIds.yard,
    name: 'Container Yard',
    scene: 'yard',
    ptz: true,
    digitalPtz: ['normal'],
    ...FULL_HD,
    frameRate: 25,
  },
  { id: cameraIds.reception, name: 'Reception', scene: 'lobby', digitalPtz: ['normal'], ...HD },
  {
    id: cameraIds.overview,
    name: 'Warehouse Overview',
    scene: 'overview',
    digitalPtz: ['dewarp', 'panorama', 'dualView'],
    width: 2048,
    height: 2048,
    frameRate: 12,
  },
  {
    id: cameraIds.roofStair,
    name: 'Roof Stair',
    scene: 'stair',
    width: 1080,
    height: 1920,
    frameRate: 10,
  },
  { id: cameraIds.sideGate, name: 'Side Gate', scene: 'gate', disabled: true, ...HD },
  { id: cameraIds.fuelStore, name: 'Fuel Store', scene: 'yard', hasNoVideo: true, ...HD },
];
