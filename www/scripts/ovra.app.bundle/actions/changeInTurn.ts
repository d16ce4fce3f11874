import type * as KZWEB2 from '../../api-v2';
import { getCameraKey } from '../types/StoreUtils';

/** By camera key: the last change that was begun and has yet to end. */
const changes = new Map<string, Promise<unknown>>();

/** Begins a change of a camera's settings once the one before has ended, which might otherwise take it back. */
export function changeInTurn<Result>(camera: KZWEB2.Camera, begin: () => Promise<Result>): Promise<Result> {
  const key = getCameraKey(camera);
  const change = (changes.get(key) ?? Promise.resolve()).then(begin);
  const end = change.catch(() => undefined); // its failure is none of the next one's
  changes.set(key, end);
  end.then(() => changes.get(key) === end && changes.delete(key));
  return change;
}
