import { isEqual } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { isRefusal } from '../../api-v2/request/answers';
import { getCameraKey } from '../types/StoreUtils';
import { changeInTurn } from './changeInTurn';
import { watchUse } from './outdatedCalls';

/** Nobody knows whether the recorder has taken the text. */
export class UnansweredChange extends Error {}

/** By camera key: how often the text was written in this run. */
const writes = new Map<string, number>();

/** Gives a way to ask later whether the on-screen text of a camera has not been written since now. */
export function watchOsd(camera: KZWEB2.Camera): () => boolean {
  const key = getCameraKey(camera);
  const before = writes.get(key);
  return () => writes.get(key) === before;
}

/**
 * Lays some values over the on-screen text that a camera has on its recorder, which takes the settings only as a
 * whole.
 *
 * @returns what the recorder has now; nothing when the recorder has been taken out of use meanwhile
 * @throws Error with the web service's text, an `UnansweredChange` where the text may have changed all the same
 */
export function changeOsdValues(
  camera: KZWEB2.Camera,
  values: Partial<KZWEB2.CameraOsdInfo>,
): Promise<KZWEB2.CameraOsdInfo | undefined> {
  const isStillInUse = watchUse(camera.server);
  return changeInTurn(camera, async () => {
    const known = await ask<KZWEB2.CameraOsdInfo>((callback) => camera.config.getOsdInfo(callback, true));
    const changed = Object.assign(new KZWEB2.CameraOsdInfo(), known, values);
    if (!isStillInUse()) return undefined;
    if (isEqual(changed, known)) return changed;
    await ask((callback) => camera.config.setOsdInfo(callback, changed), UnansweredChange);
    const key = getCameraKey(camera);
    writes.set(key, (writes.get(key) ?? 0) + 1);
    return isStillInUse() ? changed : undefined;
  });
}

/** @param Silence what it fails with unless the web service has refused */
const ask = <Result = undefined>(
  send: (callback: KZWEB2.Callback<[Result]>) => void,
  Silence: new (text: string) => Error = Error,
) =>
  new Promise<Result | undefined>((resolve, reject) => {
    send((status, result) => {
      const Failure = isRefusal(status) ? Error : Silence;
      if (status.success) resolve(result);
      else reject(new Failure(status.errorText));
    });
  });
