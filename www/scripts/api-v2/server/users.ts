import { User } from '../admin/User';
import { groupPriorityTypes } from '../head/permissionTables';
import { urls } from '../head/urls';
import { generatePermissionsBitmask } from '../permissions/converters';
import { type GroupRecord, readUserGroup } from '../permissions/readPermissions';
import { CustomGroupPermissions, type UserGroup, UserGroupPermissions } from '../permissions/UserGroup';
import { type Callback, call, listOf } from '../request/call';
import type { Parameters } from '../request/Request';
import type { Server } from '../Server';

export function getUserGroups(
  server: Server,
  callback: Callback<[groups: UserGroup[], server: Server]>,
): void {
  const request = { path: urls.userGroups, data: { s: server.sessionId } };
  call(server.service, request, callback, ({ groups }: { groups?: GroupRecord[] }) => [
    listOf(groups).map(readUserGroup),
    server,
  ]);
}

type UsersReply = {
  users?: {
    name?: string;
    groupName?: string;
    accountType?: number;
    isOrphaned?: boolean;
    managed?: boolean;
  }[];
};

export function getUsers(server: Server, callback: Callback<[users: User[], server: Server]>): void {
  const request = { path: urls.users, data: { s: server.sessionId } };
  call(server.service, request, callback, ({ users }: UsersReply) => [
    listOf(users).map(
      ({ name, groupName, accountType, isOrphaned, managed }) =>
        new User(server, name, groupName, accountType, isOrphaned, managed),
    ),
    server,
  ]);
}

export function addUser(
  server: Server,
  callback: Callback<[user: User, group: UserGroup, password: string]>,
  group: UserGroup,
  user: User,
  password: string,
): void {
  const { username: name, accountType } = user;
  const data = { s: server.sessionId, name, password, accountType, ...groupFields(group) };
  call(server.service, { path: urls.users, method: 'POST', data }, callback, () => [user, group, password]);
}

/** A group as the form fields that carry it along with its user. */
function groupFields(group: UserGroup): Parameters {
  const masks = generatePermissionsBitmask(group.permissions ?? new UserGroupPermissions());
  const items = group.customGroupPermissions ?? new CustomGroupPermissions();
  const { ptz, twoWayAudio, client } = groupPriorityTypes;
  return {
    role: group.accessLevel,
    guid: group.guid,
    grpName: group.name,
    grpGroupPermission: masks.group,
    grpUserPermission: masks.user,
    grpAdminPermission: masks.admin,
    grpCameras: items.cameras.join(','),
    grpAudios: items.audios.join(','),
    grpSerials: items.serials.join(','),
    grpSoftTriggers: items.softTriggers.join(','),
    ...priorityField('grpPtzPriority', group, ptz),
    ...priorityField('grpAudioPriority', group, twoWayAudio),
    ...priorityField('grpRemotePriority', group, client),
  };
}

function priorityField(name: string, group: UserGroup, kind: number): Parameters {
  const priority = group.getPriority(kind);
  return priority ? { [name]: priority.value } : {};
}
