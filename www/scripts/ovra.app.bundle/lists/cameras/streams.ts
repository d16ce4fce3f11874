import { sumBy } from 'es-toolkit';
import CameraStore from '../../stores/CameraStore';
import type { Camera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';

/** Whether something that lies below a camera is a further stream of it, and no cloud copy, which has no row. */
export const isStream = ({ sourceType }: Camera): boolean => sourceType !== CameraSourceTypes.cloudArchive;

export const hasStreams = ({ children }: Camera): boolean => children.some(isStream);

/** How many streams there are, the cameras' own included. */
export const countStreams = (cameras: readonly Camera[]): number =>
  sumBy(cameras, ({ children }) => 1 + sumBy(children, (child) => (isStream(child) ? 1 : 0)));

/** Whether there is video of a camera now, be it in a further stream or in the cloud. */
export const hasAnyVideo = (camera: Camera): boolean =>
  [camera, ...camera.children].some(CameraStore.hasVideo);
