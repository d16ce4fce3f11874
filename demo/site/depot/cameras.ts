/*
 * Describes the depot's cameras: their ids, picture sizes, on-screen text, bars and peculiarities.
 * The ids stand in a table of their own, so that entries can point to one another, as a small
 * stream does to its parent, and other modules can name a camera. The entries are written into a
 * private list first, and the exported one adds the usual text where an entry has none. All this
 * happens once, when the module is loaded, so the times after which some cameras have no
 * recordings are reckoned from then.
 */
import {
  fontColor,
  fontFamily,
  fontStyle,
  fontWeight,
  osdDisplay,
  osdPosition,
} from '../../../www/scripts/api-v2/head/fonts';
import { defaultOsd, nameAndClock } from '../cameraSettings';
import type { Camera } from '../records';
import { daysAgo, hoursAgo } from '../times';
import { yardPresets } from '../yardPresets';
import { associations } from './associations';

/** The cameras' ids by name, for everything that shows or watches one. */
export const cameraIds = {
  frontDoor: 257,
  loadingDock: 513,
  loadingDockSmall: 514,
  aisle: 769,
  mainGate: 1025,
  mainGateSmall: 1026,
  carPark: 1281,
  reception: 1537,
  corridor: 1793,
  yard: 2049,
  canteen: 2305,
  packingHall: 2561,
  workshop: 2817,
  serverRoom: 3073,
  garage: 3329,
  fence: 3585,
  roofStair: 3841,
  roof: 4097,
  sideGate: 4353,
  fuelStore: 4609,
} as const;

/** Every second line of what an old camera sees, sent through a device that makes video of it. */
const ANALOGUE = { width: 704, height: 288, hasHalfLines: true, frameRate: 15, quality: 6 };
/**
 * This and the sizes below are spread at the end of an entry and so win over a width, height or
 * frame rate written before them. A camera that differs, such as the canteen with its square
 * picture, spells out its own numbers instead.
 */
const OLD = { width: 640, height: 480, frameRate: 8, quality: 6 };
const HD = { width: 1280, height: 720, frameRate: 15 };
const FULL_HD = { width: 1920, height: 1080, frameRate: 15 };
/**
 * More pixels, but 10 pictures a second instead of 15.
 */
const LARGE = { width: 2560, height: 1440, frameRate: 10 };

/**
 * An id is a multiple of 256 plus 1, and a small stream takes the next number: the loading dock is
 * 2 × 256 + 1 = 513, its small stream 514. The parent marks such a stream, and the view of
 * everything leaves it out for that. Texts start from one of two bases: the car park takes the
 * empty one and shows its name alone, while the server room adds the time zone to name, date and
 * time with a bitwise or. The yard copies the shared presets before adding a nameless one, so the
 * campus does not get it.
 */
const settings: Camera[] = [
  {
    id: cameraIds.frontDoor,
    name: 'Front Door',
    scene: 'entrance',
    clip: 'entrance',
    associated: associations.frontDoor,
    ...HD,
  },
  {
    id: cameraIds.loadingDock,
    name: 'Loading Dock',
    scene: 'dock',
    clip: 'dockLarge',
    associated: associations.loadingDock,
    ...FULL_HD,
  },
  {
    id: cameraIds.loadingDockSmall,
    name: 'Loading Dock, small',
    scene: 'dock',
    clip: 'dockMedium',
    parent: cameraIds.loadingDock,
    width: 640,
    height: 360,
    frameRate: 15,
    quality: 5,
  },
  { id: cameraIds.aisle, name: 'Aisle 3', scene: 'aisle', clip: 'aisle', ...HD },
  {
    id: cameraIds.mainGate,
    name: 'Main Gate',
    scene: 'gate',
    clip: 'gate',
    associated: associations.mainGate,
    hidesFrameRate: true,
    ...HD,
  },
  {
    id: cameraIds.mainGateSmall,
    name: 'Main Gate, small',
    scene: 'gate',
    clip: 'gateMedium',
    parent: cameraIds.mainGate,
    width: 640,
    height: 360,
    frameRate: 15,
    quality: 5,
  },
  {
    id: cameraIds.carPark,
    name: 'Car Park West',
    scene: 'carpark',
    associated: associations.carPark,
    recordsOnMotion: true,
    osd: {
      ...defaultOsd,
      position: osdPosition.topLeft,
      display: osdDisplay.name,
      kzFontColor: 0xff8c00, // a client that knows basic colours alone must keep it all the same
      backgroundEnabled: true,
      backgroundColor: 0x1c2530,
      backgroundAlpha: 50,
    },
    ...LARGE,
  },
  {
    id: cameraIds.reception,
    name: 'Reception',
    scene: 'lobby',
    digitalPtz: ['normal'],
    associated: associations.reception,
    osd: {
      ...nameAndClock,
      position: osdPosition.bottomCenter,
      display: osdDisplay.name | osdDisplay.time,
      fontName: 'Georgia',
      fontSize: 12,
      kzFontFamily: fontFamily.roman,
      kzFontStyle: fontStyle.italic,
    },
    ...HD,
  },
  {
    id: cameraIds.corridor,
    name: 'Office Corridor',
    scene: 'corridor',
    clip: 'corridorAnalogue',
    osd: {
      ...nameAndClock,
      position: osdPosition.topRight,
      fontName: 'Courier New',
      fontSize: 10,
      kzFontFamily: fontFamily.teletype,
      kzFontWeight: fontWeight.bold,
      kzFontColor: fontColor.yellow,
    },
    ...ANALOGUE,
  },
  {
    id: cameraIds.yard,
    name: 'Container Yard',
    scene: 'yard',
    ptz: true,
    associated: associations.yard,
    presets: [...yardPresets, { name: '', pan: 0, tilt: 0, zoom: 1 }],
    ...FULL_HD,
  },
  {
    id: cameraIds.canteen,
    name: 'Canteen',
    scene: 'canteen',
    digitalPtz: ['dewarp', 'panorama', 'dualView'], // looks down from the ceiling through a fisheye lens
    presets: [
      { name: 'Counter', pan: 97, tilt: -27, zoom: 1.4 },
      { name: 'Windows', pan: -90, tilt: -25, zoom: 1.2 },
    ],
    width: 2048,
    height: 2048,
    frameRate: 12,
  },
  {
    id: cameraIds.packingHall,
    name: 'Packing Hall',
    scene: 'packing',
    associated: associations.packingHall,
    recordedUntil: hoursAgo(12),
    ...FULL_HD,
  },
  {
    id: cameraIds.workshop,
    name: 'Workshop',
    scene: 'workshop',
    associated: associations.workshop,
    osd: defaultOsd,
    ...HD,
  },
  {
    id: cameraIds.serverRoom,
    name: 'Server Room',
    scene: 'serverroom',
    associated: associations.serverRoom,
    neighbour: cameraIds.corridor,
    protection: { password: 'racks', liftedFor: [] },
    osd: {
      ...nameAndClock,
      position: osdPosition.bottomLeft,
      display: nameAndClock.display | osdDisplay.timezone,
      kzFontColor: fontColor.aqua,
    },
    ...OLD,
  },
  { id: cameraIds.garage, name: 'Underground Garage', scene: 'garage', recordsOnMotion: true, ...HD },
  { id: cameraIds.fence, name: 'North Fence', scene: 'perimeter', ptz: true, ...HD },
  {
    id: cameraIds.roofStair,
    name: 'Roof Stair',
    scene: 'stairwell',
    width: 1080,
    height: 1920,
    frameRate: 10,
  },
  { id: cameraIds.roof, name: 'Roof', scene: 'roof', ...LARGE },
  { id: cameraIds.sideGate, name: 'Side Gate', scene: 'gate', disabled: true, ...HD },
  {
    id: cameraIds.fuelStore,
    name: 'Fuel Store',
    scene: 'garage',
    associated: associations.fuelStore,
    hasNoVideo: true,
    recordedUntil: daysAgo(1, '16:40:00'),
    ...HD,
  },
];

/**
 * The default comes before the spread, so a camera's own text replaces it as a whole and nothing
 * is merged: the front door gets name and clock, the car park keeps its own. The workshop names
 * the empty text expressly, as leaving it out would bring the clock back. The copies are shallow:
 * cameras without a text of their own share one object, and changing it in place would change it
 * for all of them.
 */
export const cameras = settings.map((camera): Camera => ({ osd: nameAndClock, ...camera }));
