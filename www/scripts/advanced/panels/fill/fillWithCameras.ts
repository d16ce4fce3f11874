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
  const firstPanel = before.findIndex((item) => item !== -1);
  const first = sourceOf(before[firstPanel]);
  const position = first ? cameras.indexOf(first) : -1;
  const isForeign = position < 0 && firstPanel >= 0 && held[firstPanel] === before[firstPanel];
  if (isForeign) {
    // Something that isn't in the list, such as a map: the cameras go around it.
    const others = cameras.slice(0, held.length - 1);
    return changesOf(held, [...others.slice(0, firstPanel), undefined, ...others.slice(firstPanel)]);
  }
  const isPagingOn = before.length <= held.length && !held.includes(-1);
  const next = Math.max(0, position) + (isPagingOn ? held.length : 0);
  const start = next < cameras.length ? next : next - cameras.length;
  return changesOf(held, takeAround(cameras, start < cameras.length ? start : 0, count));
}

/** Leaves out the panels that show their camera already, or a digital-PTZ view of it. */
const changesOf = (held: Held, cameras: readonly (Camera | undefined)[]): Filling =>
  cameras.map((camera, panel) => (camera === sourceOf(held[panel]) ? undefined : camera));
