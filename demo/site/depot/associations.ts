/*
 * Builds the bars that cameras.ts hands to its cameras, one entry for each camera that has one.
 * Small helpers turn a name into an item by looking up its id and adding the type, so a misspelt
 * name fails to compile. The closing satisfies checks the entries but keeps their exact keys,
 * which gives cameras.ts the same protection.
 */
import { associationType, overlayPosition } from '../../../www/scripts/api-v2/head/associationTypes';
import { fontColor } from '../../../www/scripts/api-v2/head/fonts';
import type { AssociatedItem, Association } from '../associations';
import { audioIds, triggerIds } from './audioAndTriggers';
import { sensorIds } from './securityDevices';

/**
 * An intercom is listed twice, by this and by speaks: reception gives id 2 both times, and only
 * the type tells hearing from speaking. The compiler takes any audio name, so choose one whose
 * device has input set here, and output set for speaks.
 */
const hears = (id: keyof typeof audioIds) => ({ id: audioIds[id], type: associationType.audioInput });
const speaks = (id: keyof typeof audioIds) => ({ id: audioIds[id], type: associationType.audioOutput });
const triggers = (id: keyof typeof triggerIds) => ({ id: triggerIds[id], type: associationType.softTrigger });
/**
 * The names are those of the sensors: reception here is another thing than reception in hears.
 */
const has = (id: keyof typeof sensorIds) => ({
  id: sensorIds[id],
  type: associationType.securityIntegrations,
});
/**
 * The same item as from has, but for display alone, as with the fence in the yard's bar.
 */
const shows = (id: keyof typeof sensorIds): AssociatedItem => ({ ...has(id), statusOnly: true });

/** What belongs with the cameras, by what they see. Between them, the bars show all that one can be. */
export const associations = {
  yard: {
    position: overlayPosition.bottom,
    items: [
      hears('yard'),
      triggers('yardLights'),
      has('dockDoor2'),
      has('sideGateLock'),
      triggers('siren'),
      has('mainGate'),
      has('yardHorn'),
      has('warehouse'),
      shows('fence'),
    ],
  },
  mainGate: {
    position: overlayPosition.right,
    items: [speaks('speaker'), triggers('gate'), has('mainGateLock'), has('yardHorn')],
  },
  frontDoor: {
    position: overlayPosition.left,
    items: [hears('reception'), speaks('reception'), has('frontDoorLock'), shows('frontDoorReader')],
  },
  loadingDock: {
    position: overlayPosition.top,
    items: [triggers('yardLights'), has('dockDoor2Lock'), has('rollerDoor')],
  },
  reception: {
    position: overlayPosition.bottom,
    isHidden: true,
    items: [hears('reception'), speaks('reception'), has('offices'), shows('reception')],
  },
  serverRoom: {
    position: overlayPosition.right,
    items: [has('serverRoomLock'), has('serverRoom'), shows('serverRoomHeat')],
  },
  workshop: {
    position: overlayPosition.right,
    backgroundColor: fontColor.navy,
    opacity: 80,
    items: [has('workshopLock'), has('workshopLight')],
  },
  packingHall: { position: overlayPosition.bottom, items: [has('warehouse'), has('packingHall')] },
  carPark: { position: overlayPosition.left, items: [has('carParkBarrier')] },
  fuelStore: { position: overlayPosition.right, items: [shows('fuelStoreHatch')] },
} satisfies Record<string, Association>;
