import { groupItemTypes } from '../../api-v2/head/itemTypes';
import type { Camera } from '../../api-v2/video/Camera';
import type { GroupItemInfo } from '../../api-v2/video/Group';
import { may } from '../state/rights';
import { findCamera, findSystem } from './find';

/** The camera that an item of a group stands for, if the user can see it there. */
export function findGroupCamera({ type, serverId, id }: GroupItemInfo): Camera | undefined {
  const system = type === groupItemTypes.camera ? findSystem(serverId) : undefined;
  if (!system || !may('listGroups', system.server)) return undefined;
  const camera = findCamera(serverId, id);
  return camera && may('watch', camera) ? camera : undefined;
}
