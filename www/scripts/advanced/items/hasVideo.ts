import type { Camera } from '../../api-v2/video/Camera';
import { oncePerTask } from '../core/oncePerTask';

/** What is reported of cameras, by their records, for as long as somebody watches how they are. */
const reported = new WeakMap<Camera, boolean>();
const listeners = new Set<() => void>();

/**
 * Whether a camera has video now, for all that show it, say it or act on it: the last status of its system counts, and until
 * there is one, its list. A digital-PTZ view is as its camera is.
 */
export const hasVideo = ({ sourceCamera }: Camera): boolean =>
  reported.get(sourceCamera) ?? sourceCamera.video;

/** Takes what has been reported of a camera. */
export function noteVideo(camera: Camera, isThere: boolean): void {
  const isNews = isThere !== hasVideo(camera);
  reported.set(camera.sourceCamera, isThere);
  if (isNews) for (const tell of listeners) tell();
}

/** Nobody watches the camera any more: what was reported last holds until its system lists it again. */
export function releaseVideo(camera: Camera): void {
  const { sourceCamera } = camera;
  sourceCamera.video = hasVideo(camera);
  reported.delete(sourceCamera);
}

/** Calls when a system has reported that a camera has lost its video, or has it again, once the running task is over. */
export const followVideo = (onChange: () => void): void => void listeners.add(oncePerTask(onChange));
