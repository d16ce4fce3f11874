import type { User } from '../admin/User';
import { groupPriorityTypes } from '../head/permissionTables';
import { urls } from '../head/urls';
import { generatePermissionsBitmask } from '../permissions/converters';
import { CustomGroupPermissions, type UserGroup, UserGroupPermissions } from '../permissions/UserGroup';
import { type Callback, call, confirmed, readConfirmation } from '../request/call';
import { callOwner } from '../request/callOwner';
import type { Parameters } from '../request/Request';
import type { Server } from '../Server';

/** The name under which the recorder has each account. The record itself may already hold a new one. */
const knownNames = new WeakMap<User, string>();

export const rememberName = (user: User, name: string) => knownNames.set(user, name);

export function addUser(
  server: Server,
  callback: Callback<[user: User, group: UserGroup, password: string]>,
  group: UserGroup,
  user: User,
  password: string,
): void {
  const { username: name } = user; // by the time of the answer it may hold another one
  const data = {
    s: server.sessionId,
    name,
    password,
    ...groupFields(group, user),
    ...priorityFields(group),
  };
  const read = confirmed((): [User, UserGroup, string] => {
    rememberName(user, name);
    return [user, group, password];
  });
  call(server.service, { path: urls.users, method: 'POST', data }, callback, read);
}

/** Changes an account, and its group along with it. */
export function updateUser(user: User, callback: Callback, group?: UserGroup, password?: string): void {
  const { server, username: name, accountType } = user;
  const knownAs = knownNames.get(user);
  const data = {
    s: server?.sessionId,
    name,
    ...(group ? groupFields(group, user) : { accountType }),
    ...(knownAs && knownAs !== name && { originalName: knownAs }),
    ...(password && { password }),
    ...(group && priorityFields(group)),
  };
  const request = { path: urls.users, method: 'PUT', data } as const;
  const read = confirmed((): [] => {
    rememberName(user, name);
    return [];
  });
  callOwner(server?.service, request, callback, read);
}

export function deleteUser(user: User, callback: Callback): void {
  const { server, username } = user;
  const data = { s: server?.sessionId, user: knownNames.get(user) || username };
  callOwner(server?.service, { path: urls.users, method: 'DELETE', data }, callback, readConfirmation);
}

/** A group as the form fields that carry it along with its user. */
function groupFields(group: UserGroup, { accountType }: User): Parameters {
  const masks = generatePermissionsBitmask(group.permissions ?? new UserGroupPermissions());
  const further = group.furtherPermissions;
  const items = group.customGroupPermissions ?? new CustomGroupPermissions();
  return {
    role: group.accessLevel,
    accountType,
    guid: group.guid,
    grpName: group.name,
    grpGroupPermission: masks.group + further.group,
    grpUserPermission: masks.user + further.user,
    grpAdminPermission: masks.admin + further.admin,
    grpCameras: items.cameras.join(','),
    grpAudios: items.audios.join(','),
    grpSerials: items.serials.join(','),
    grpSoftTriggers: items.softTriggers.join(','),
  };
}

function priorityFields(group: UserGroup): Parameters {
  const { ptz, twoWayAudio, client } = groupPriorityTypes;
  const fields = { grpPtzPriority: ptz, grpAudioPriority: twoWayAudio, grpRemotePriority: client };
  return Object.fromEntries(
    Object.entries(fields).flatMap(([name, kind]) => {
      const priority = group.getPriority(kind);
      return priority ? [[name, priority.value]] : [];
    }),
  );
}
