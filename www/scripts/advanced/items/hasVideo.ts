import type { Camera } from '../../api-v2/video/Camera';
import { oncePerTask } from '../core/oncePerTask';

/** Milliseconds after which a system has listed its cameras again. */
const RENEWAL = 90_000;

/** What systems have reported, by the records of their cameras. */
const reported = new WeakMap<Camera, { readonly isThere: boolean }>();
const listeners = new Set<() => void>();

/**
 * Whether a camera has video now, for all that show it, say it or act on it: the last status of its system counts, and until
 * there is one, its list. A digital-PTZ view is as its camera is.
 */
export const hasVideo = ({ sourceCamera }: Camera): boolean =>
  reported.get(sourceCamera)?.isThere ?? sourceCamera.video;

/** Takes what a system has reported of a camera. */
export const noteVideo = (camera: Camera, isThere: boolean): void =>
  change(camera, () => reported.set(camera.sourceCamera, { isThere }));

/** Nobody watches any more how the camera is. What was reported last counts until the list knows better. */
export function releaseVideo(camera: Camera): void {
  const last = reported.get(camera.sourceCamera);
  const isLast = () => reported.get(camera.sourceCamera) === last;
  setTimeout(() => isLast() && change(camera, () => reported.delete(camera.sourceCamera)), RENEWAL);
}

/** Calls when a camera has lost its video, or has it again, once the running task is over. */
export const followVideo = (onChange: () => void): void => void listeners.add(oncePerTask(onChange));

function change(camera: Camera, work: () => void): void {
  const before = hasVideo(camera);
  work();
  if (hasVideo(camera) !== before) for (const tell of listeners) tell();
}
