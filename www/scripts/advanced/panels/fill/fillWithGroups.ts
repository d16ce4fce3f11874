import { Camera } from '../../../api-v2/video/Camera';
import type { Group, GroupItemInfo } from '../../../api-v2/video/Group';
import type { PanelItem } from '../../core/records';
import { takeAround } from '../../items/fill';
import { findGroupCamera } from '../../items/findGroupCamera';
import { hasVideo } from '../../items/hasVideo';
import type { Filling, Held } from './Filling';

/** A camera that is to be shown as a member of a group. */
export type Member = { readonly camera: Camera; readonly group: Group };

const membersOf = (group: Group, items: readonly GroupItemInfo[] = group.items): Member[] =>
  items.flatMap((item) => {
    const camera = findGroupCamera(item);
    return camera ? { camera, group } : [];
  });

/**
 * Fills a layout with the cameras of all groups, one group after the other. Panels that hold a page of them get the next one.
 * @param before, held as for `fillWithCameras`
 */
export function fillWithGroups(before: Held, held: Held, groups: readonly Group[]): Filling {
  const cameras = groups
    .flatMap((group) => membersOf(group))
    .flatMap(({ camera }) => (hasVideo(camera) ? camera : []));
  const { length } = cameras;
  if (held.length < before.length || length === 0) return [];
  const isAt = (position: number, item: PanelItem | -1 | undefined) =>
    item instanceof Camera && cameras[position % length] === item.sourceCamera;
  const page = before.slice(0, length);
  // A camera can be in several groups, so the whole page tells where it begins.
  const start = cameras.findIndex((_, from) => page.every((item, index) => isAt(from + index, item)));
  const isFullPage = start >= 0 && page.length > 0 && held.length === before.length && length >= held.length;
  const shown = before.find((item) => cameras.some((_, position) => isAt(position, item)));
  const first = isFullPage
    ? start + page.length
    : Math.max(
        0,
        cameras.findIndex((_, position) => isAt(position, shown)),
      );
  return takeAround(cameras, first % length, held.length);
}

/** The cameras of a group from one item on, then those of the groups behind it, and at last what is before the item. */
export function listFrom(groups: readonly Group[], group: Group, item: GroupItemInfo): Member[] {
  const position = group.items.indexOf(item);
  if (!groups.includes(group) || position < 0) return [];
  const [, ...others] = takeAround(groups, groups.indexOf(group), groups.length);
  return [
    ...membersOf(group, group.items.slice(position)),
    ...others.flatMap((other) => membersOf(other)),
    ...membersOf(group, group.items.slice(0, position)),
  ];
}
