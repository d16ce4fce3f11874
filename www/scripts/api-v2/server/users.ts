import type { User } from '../admin';
import type { UserGroup } from '../permissions/UserGroup';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
export function getUserGroups(_server: Server, _callback: Callback<[UserGroup[], Server]>): void {
  throw new Error('not built yet');
}
export function getUsers(_server: Server, _callback: Callback<[User[], Server]>): void {
  throw new Error('not built yet');
}
export function addUser(
  _server: Server,
  _callback: Callback<[User, UserGroup, string]>,
  _group: UserGroup,
  _user: User,
  _password: string,
): void {
  throw new Error('not built yet');
}
