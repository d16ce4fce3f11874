import type { Trigger } from '../../api-v2/events/Trigger';
import type { ItemId } from '../../api-v2/ItemId';
import type { Camera } from '../../api-v2/video/Camera';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { SystemRecord } from '../core/records';
import { getSystem, serverInfoForSessionId } from '../state/queries';
import { state } from '../state/state';

/**
 * The system that an item of a map, a group or a view names. Maps and groups name its session, views name its id, and where
 * nobody had to log in the two are equal.
 */
export const findSystem = (name: ItemId): SystemRecord | undefined =>
  serverInfoForSessionId(
    state.serversInfo.map(({ instance }) => instance),
    name,
  ) ?? getSystem(name);

const isNamed =
  (name: ItemId) =>
  ({ id }: { id: ItemId }): boolean =>
    `${id}` === `${name}`;

/** @param system as `findSystem` takes it */
export const findCamera = (system: ItemId, id: ItemId): Camera | undefined =>
  findSystem(system)?.cameras.find(isNamed(id));

/** @param system as `findSystem` takes it */
export const findTrigger = (system: ItemId, id: ItemId): Trigger | undefined =>
  findSystem(system)?.triggers.find(isNamed(id));

export const findMap = (id: ItemId): RecorderMap | undefined => state.maps.find(isNamed(id));
