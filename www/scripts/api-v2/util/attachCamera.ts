import type { Camera } from '../video';
import { feedImage } from './feedImage';

/** Shows a camera in an image element, as `feedImage` says. */
export function attachCamera(
  element: HTMLElement,
  camera: Camera,
  height: number,
  width: number,
  quality: number,
): void {
  feedImage(element, camera.id, [width, height, quality], (...frame) => camera.getFrame(...frame));
}
