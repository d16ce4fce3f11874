import { Camera } from '../../../api-v2/video/Camera';
import type { PanelItem } from '../../core/records';
import { takeAround } from '../../items/fill';
import type { Filling, Held } from './Filling';

const sourceOf = (item: PanelItem | -1 | undefined): Camera | undefined =>
  item instanceof Camera ? item.sourceCamera : undefined;

/**
 * Fills a layout with cameras. Where it has others panels than before, or an empty one, the first camera stays the first;
 * where it was full already, it pages on.
 * @param before what the panels held before the layout was chosen
 * @param held what they hold now, one for each panel of the layout
 */
export function fillWithCameras(before: Held, held: Held, cameras: readonly Camera[]): Filling {
  const count = Math.min(held.length, cameras.length);
  const positionOf = (item: PanelItem | -1 | undefined) => {
    const camera = sourceOf(item);
    return camera ? cameras.indexOf(camera) : -1;
  };
  const firstPanel = before.findIndex((item) => item !== -1);
  const isPagingOn = before.length <= held.length && !held.includes(-1);
  // Cameras without video aren't in the list, and must not hold the user up: the next one tells which page it is.
  const isPageOfCameras = isPagingOn && before[firstPanel] instanceof Camera;
  const known = isPageOfCameras ? before.findIndex((item) => positionOf(item) >= 0) : firstPanel;
  const position = positionOf(before[known]);
  const isForeign = position < 0 && firstPanel >= 0 && held[firstPanel] === before[firstPanel];
  if (isForeign && !isPageOfCameras) {
    // Something that isn't in the list, such as a map: the cameras go around it.
    const others = cameras.slice(0, held.length - 1);
    return changesOf(held, [...others.slice(0, firstPanel), undefined, ...others.slice(firstPanel)]);
  }
  const next = position < 0 ? 0 : position + (isPagingOn ? held.length - known : 0);
  const start = next < cameras.length ? next : next - cameras.length;
  return changesOf(held, takeAround(cameras, start < cameras.length ? start : 0, count));
}

/** Leaves out the panels that show their camera already, or a digital-PTZ view of it. */
const changesOf = (held: Held, cameras: readonly (Camera | undefined)[]): Filling =>
  cameras.map((camera, panel) => (camera === sourceOf(held[panel]) ? undefined : camera));
