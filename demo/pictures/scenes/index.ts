/*
 * Gathers the scenes under their names in one record, from which both the name type and the public
 * table are derived.
 */
import { aisle } from './aisle';
import { canteen } from './canteen';
import { carpark } from './carpark';
import { corridor } from './corridor';
import { dock } from './dock';
import { entrance } from './entrance';
import { garage } from './garage';
import { gate } from './gate';
import { lobby } from './lobby';
import { packing } from './packing';
import { perimeter } from './perimeter';
import { roof } from './roof';
import type { Scene } from './Scene';
import { serverroom } from './serverroom';
import { stairwell } from './stairwell';
import { workshop } from './workshop';
import { yard } from './yard';

const all = {
  entrance,
  dock,
  aisle,
  gate,
  carpark,
  lobby,
  corridor,
  yard,
  canteen,
  packing,
  workshop,
  serverroom,
  garage,
  perimeter,
  stairwell,
  roof,
};

/**
 * Follows the keys of the record, so a scene added there becomes a valid name without a second
 * list.
 */
export type SceneName = keyof typeof all;

/**
 * The annotation checks that each entry is a full Scene and hides the narrower literal types.
 */
export const scenes: Readonly<Record<SceneName, Scene>> = all;
