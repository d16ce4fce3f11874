import { accessLevelType, permissionsBitmask } from '../www/scripts/api-v2/head/permissionTables';
import type { UserGroup } from './site/records';
import type { SingleRight } from './steering';

const { livePermissions, searchPermissions, configPermissions, groupPermissions } = permissionsBitmask;

const isSet = (mask: number, bit: number) => (mask & bit) === bit;

/** `base` opens the whole area: without it, none of the other rights counts. */
export const mayLive = ({ permissions }: UserGroup, right: keyof typeof livePermissions) =>
  isSet(permissions.user, livePermissions.base | livePermissions[right]);

/** Each of these opens a list. What it holds can be watched, so that a recorder tells of its cameras. */
export const mayWatch = (group: UserGroup) =>
  (['cameras', 'views', 'groups', 'maps'] as const).some((right) => mayLive(group, right));

export const maySearch = ({ permissions }: UserGroup, right: keyof typeof searchPermissions) =>
  isSet(permissions.user, searchPermissions.base | searchPermissions[right]);

export const mayConfigure = ({ permissions }: UserGroup, right: keyof typeof configPermissions) =>
  isSet(permissions.admin, configPermissions[right]);

const singleRights: Readonly<Record<SingleRight, number>> = {
  eventMonitor: livePermissions.eventMonitor,
  listCameras: livePermissions.cameras,
  ptz: livePermissions.ptz,
  saveImage: livePermissions.saveImage | searchPermissions.saveImage,
  search: searchPermissions.base,
  talk: livePermissions.twoWayAudio,
  videoPush: livePermissions.videoPush,
  watch: livePermissions.base,
};

/** Whoever belongs to the group has lost them at once. */
export function takeRights({ permissions }: UserGroup, rights: readonly SingleRight[]): void {
  for (const right of rights) permissions.user &= ~singleRights[right];
}

/** No single right covers the settings of cameras: it comes with the role. */
export const mayChangeCameras = ({ role }: UserGroup) =>
  role === accessLevelType.fullAdmin || role === accessLevelType.powerUser;

/** What concerns the recorder as a whole is for those who may do everything there. */
export const mayChangeSystem = ({ role }: UserGroup) => role === accessLevelType.fullAdmin;

/** Whether a group has an item: those that it names, or else every one of its kind. */
export const hasCamera = (group: UserGroup, id: number) => has(group, 'groupVideo', group.cameras, id);
export const hasAudio = (group: UserGroup, id: number) => has(group, 'groupAudio', group.audios, id);
export const hasSerial = (group: UserGroup, id: number) => has(group, 'groupSerial', group.serials, id);
export const hasTrigger = (group: UserGroup, id: number) =>
  has(group, 'groupSoftTrigger', group.softTriggers, id);

function has(
  { permissions }: UserGroup,
  all: keyof typeof groupPermissions,
  ids: readonly number[],
  id: number,
): boolean {
  return ids.length > 0 ? ids.includes(id) : isSet(permissions.group, groupPermissions[all]);
}
