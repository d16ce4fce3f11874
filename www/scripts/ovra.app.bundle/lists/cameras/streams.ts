import type { Camera } from '../../types/Camera';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';

/** The further streams of a camera. What else lies below it are cloud copies, which have no rows. */
export const streamsOf = ({ children }: Camera): readonly Camera[] =>
  children.filter(({ sourceType }) => sourceType !== CameraSourceTypes.cloudArchive);

/** How many streams there are, the cameras' own included. */
export const countStreams = (cameras: readonly Camera[]): number =>
  cameras.reduce((count, camera) => count + 1 + streamsOf(camera).length, 0);

/** Whether there is video of a camera, be it in a further stream or in the cloud. */
export const hasAnyVideo = (camera: Camera): boolean =>
  camera.hasVideo() || camera.children.some((child) => child.hasVideo());
