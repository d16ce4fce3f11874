import { PtzHead } from './PtzHead';
import type { Camera } from './site/records';

const heads = new WeakMap<Camera, PtzHead>();

/** What turns a mechanical camera; a fixed one has none. It belongs to the camera, whoever steers it. */
export function headOf(camera: Camera): PtzHead | undefined {
  if (!camera.ptz) return undefined;
  const head = heads.get(camera) ?? new PtzHead(camera.scene, camera.presets);
  heads.set(camera, head);
  return head;
}
