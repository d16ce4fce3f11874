import { Clock, Moment } from '@brinmoor/recordings';
import * as KZWEB2 from '../../api-v2';
import { Camera } from '../types/Camera';

/** Whoever changes one of these makes a new one. They are selected all over; others may just be drawn more often. */
const REPLACED = [Camera, Clock, KZWEB2.Layout, Date, Moment];

/** What was found out about lists and records. These never change: whoever has news makes new ones. */
const known = new WeakMap<object, boolean>();

/**
 * Whether something may say other things by now, though it is the very same object. That goes for the instances of all
 * classes, such as a recorder or a door, unless they are frozen, and for lists and records that hold one.
 */
export function changesInPlace(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  if (!isPlain(value)) return !Object.isFrozen(value) && !REPLACED.some((Class) => value instanceof Class);
  let result = known.get(value);
  if (result === undefined) {
    known.set(value, false); // for a record that holds itself
    result = Object.values(value).some(changesInPlace);
    known.set(value, result);
  }
  return result;
}

const isPlain = (value: object) => Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype;
