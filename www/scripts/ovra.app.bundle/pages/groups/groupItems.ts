import { uniq } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { type ListSortType, sortItems } from '../../libs/SortUtils';
import { AudioDevice } from '../../types/AudioDevice';
import { type Camera, recorderCameraOf } from '../../types/Camera';
import type { Group } from '../../types/Group';
import type { GroupItem } from '../../types/GroupItem';
import { GroupItemTypes } from '../../types/GroupTypes';
import { genServerItemKey, getTriggerKey } from '../../types/StoreUtils';

/** What the recorders have listed. */
type KnownItems = {
  cameras: readonly Camera[];
  audioDevices: readonly KZWEB2.AudioDevice[];
  triggers: readonly KZWEB2.Trigger[];
};

/** What each group holds, by the group's path. Items that no recorder lists are left out. */
export function getGroupsItems(
  groups: readonly Group[],
  { cameras, audioDevices, triggers }: KnownItems,
  sort?: ListSortType,
): ReadonlyMap<string, readonly GroupItem[]> {
  const known: Partial<Record<number, ReadonlyMap<string, GroupItem>>> = {
    [GroupItemTypes.camera]: byCameraKey(cameras),
    [GroupItemTypes.audio]: byKey(audioDevices.map((device) => new AudioDevice(device))),
    [GroupItemTypes.softTrigger]: new Map(triggers.map((trigger) => [getTriggerKey(trigger), trigger])),
  };
  return new Map(
    groups.map(({ path, items }) => {
      const found = uniq(items.flatMap(({ key, type }) => known[type]?.get(key) ?? []));
      return [path, sortItems(found, ['name', 'id'], sort)];
    }),
  );
}

/** A group may name a camera or one of its further streams, and also a main stream for which another one stands. */
const byCameraKey = (cameras: readonly Camera[]): ReadonlyMap<string, Camera> =>
  new Map([
    ...cameras.flatMap((camera) => {
      const source = recorderCameraOf(camera);
      return source ? [[genServerItemKey(source.server, source.parentId), camera] as const] : [];
    }),
    ...byKey(cameras.flatMap((camera) => [camera, ...camera.children])),
  ]);

const byKey = <Item extends { key: string }>(items: readonly Item[]): ReadonlyMap<string, Item> =>
  new Map(items.map((item) => [item.key, item]));
