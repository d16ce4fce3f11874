import { User } from '../admin/User';
import { urls } from '../head/urls';
import { groupRecord, readUserGroup } from '../permissions/readPermissions';
import type { UserGroup } from '../permissions/UserGroup';
import { ask, type Callback } from '../request/call';
import { flagOf, needed, numberOf, readList, recordOf, textOf } from '../request/reading';
import type { Server } from '../Server';

export function getUserGroups(
  server: Server,
  callback: Callback<[groups: UserGroup[], server: Server]>,
): void {
  const request = { path: urls.userGroups, data: { s: server.sessionId } };
  ask(server.service, request, callback, (reply) => [
    readList(reply, 'groups', groupRecord).map(readUserGroup),
    server,
  ]);
}

export const userRecord = recordOf({
  name: needed(textOf),
  groupName: textOf,
  accountType: numberOf,
  isOrphaned: flagOf,
  managed: flagOf,
});

export function getUsers(server: Server, callback: Callback<[users: User[], server: Server]>): void {
  const request = { path: urls.users, data: { s: server.sessionId } };
  ask(server.service, request, callback, (reply) => [
    readList(reply, 'users', userRecord).map(
      ({ name, groupName, accountType, isOrphaned, managed }) =>
        new User(server, name, groupName, accountType, isOrphaned, managed),
    ),
    server,
  ]);
}
