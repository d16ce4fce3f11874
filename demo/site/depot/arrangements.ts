/*
 * Fills the depot's screens: views place cameras, a map and a part of a picture in a layout, tours
 * step through those views, and groups gather cameras, microphones and triggers under an icon.
 * Devices and maps are named through the id tables of the neighbouring modules, so a new number
 * there is followed here. The tours refer to views by text alone, which the compiler does not
 * check.
 */
import { groupIconTypes, mapItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import type { Group, Tour, View } from '../arrangements';
import { grid, oneLarge } from '../layouts';
import { audioIds, triggerIds } from './audioAndTriggers';
import { cameraIds, cameras } from './cameras';
import { mapIds } from './maps';

/**
 * An id means nothing without its type, for each kind of device is numbered on its own: the yard
 * microphone and the yard lights are both 1.
 */
const camera = (id: number) => ({ id, type: mapItemTypes.camera });
const trigger = (id: number) => ({ id, type: mapItemTypes.softTrigger });
const microphone = (id: number) => ({ id, type: mapItemTypes.audio });

/**
 * The first view picks its cameras by filter: of 20, the two small streams, the disabled side gate
 * and the fuel store without video drop out. That leaves 16, as many as a grid of 4 by 4 has
 * places, so one more camera with a picture calls for a larger grid.
 */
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

/**
 * Deliveries lies in Lorries within Outside, so its step has three lines, the name last. Whoever
 * renames or moves a view must change the steps that lead to it.
 */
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

/**
 * Unlike the first view, a group also takes cameras without a picture, such as the side gate and
 * the fuel store in Outside.
 */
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
