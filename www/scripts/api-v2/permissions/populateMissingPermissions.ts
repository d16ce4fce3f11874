import { accessLevelType } from '../head/permissionTables';
import type { Server } from '../Server';
import { LiveUserPermissions, SearchUserPermissions, UserPermissions } from './UserPermissions';

/**
 * Decides what a recorder allows where it does not say so itself: everything to a user who is logged in, and
 * nothing before. What the user really may not do is then refused by the recorder.
 */
export function populateMissingPermissions(server: Server): void {
  const { userPermissions: user } = server;
  // Without a level, all that counts is what it says of the administration, which is never filled in.
  const reported =
    user?.accessLevel === accessLevelType.unknown
      ? new UserPermissions(undefined, undefined, user.configPermissions)
      : user;
  // The setters make the group anew, which clients read as well. A reported group would lose by that.
  if (!hasBothAreas(reported)) server.setUserGroup(fillAreas(reported, server.isLoggedIn()));
  populateMissingPassthrough(server);
}

/** What was decided for those who aren't logged in. */
const decided = new WeakSet<UserPermissions>();

/** Whether a client has decided on them. Host pages see only what recorders say. */
export const isDecided = (permissions: UserPermissions | null): boolean =>
  permissions !== null && decided.has(permissions);

/** The same for whoever isn't logged in. */
export function populateMissingPassthrough(server: Server): void {
  const { passthroughPermissions: passthrough } = server;
  if (hasBothAreas(passthrough)) return;
  const permissions = fillAreas(passthrough, server.isPassthroughServer());
  decided.add(permissions);
  server.setPassthroughGroup(permissions);
}

const hasBothAreas = (permissions: UserPermissions | null) =>
  Boolean(permissions?.livePermissions && permissions.searchPermissions);

function fillAreas(reported: UserPermissions | null, isGranted: boolean): UserPermissions {
  const permissions = reported ?? new UserPermissions();
  const flags = Array<boolean>(12).fill(isGranted); // one for each field of either record
  permissions.livePermissions ??= new LiveUserPermissions(...flags);
  permissions.searchPermissions ??= new SearchUserPermissions(...flags);
  return permissions;
}
