import type { Aim } from '../Picture';
import type { View } from './Lens';
import { minus, type Point, plus, unit } from './points';

const RADIANS = Math.PI / 180;

/** Degrees that a straight picture of a fisheye camera is wide before it is enlarged. */
const STRAIGHTENED = 90;

/**
 * What a camera sees when it has turned. For a fisheye lens that is a straight picture of a part; it hangs under a
 * ceiling, and the aim counts from the horizon.
 */
export function turnView({ eye, target, angle }: View, { pan, tilt, zoom }: Aim): View {
  const [x, y, z] = angle === 'fisheye' ? [0, 0, 1] : unit(minus(target, eye));
  const heading = Math.atan2(x, z) + pan * RADIANS;
  const height = Math.asin(y) + tilt * RADIANS;
  const level = Math.cos(height);
  const ahead: Point = [Math.sin(heading) * level, Math.sin(height), Math.cos(heading) * level];
  const half = ((angle === 'fisheye' ? STRAIGHTENED : angle) / 2) * RADIANS;
  return { eye, target: plus(eye, ahead), angle: (2 * Math.atan(Math.tan(half) / zoom)) / RADIANS };
}
