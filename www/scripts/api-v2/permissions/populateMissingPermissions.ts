import { accessLevelType } from '../head/permissionTables';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Service } from '../Service';
import { LiveUserPermissions, SearchUserPermissions, UserPermissions } from './UserPermissions';

/**
 * Decides what a recorder allows where it does not say so itself: everything to a user who is logged in, and
 * nothing before. What the user really may not do is then refused by the recorder.
 */
export function populateMissingPermissions(server: Server): void {
  const { userPermissions: user, passthroughPermissions: passthrough } = server;
  const reported = user?.accessLevel === accessLevelType.unknown ? null : user;
  // The setters make the group anew, which clients read as well. A reported group would lose by that.
  if (!hasBothAreas(reported)) server.setUserGroup(fillAreas(reported, server.isLoggedIn()));
  if (!hasBothAreas(passthrough))
    server.setPassthroughGroup(fillAreas(passthrough, server.isPassthroughServer()));
}

/** Asks which recorders there are. Each answer takes away what was filled in after the one before. */
export const listServers = (service: Service, callback: Callback<[servers: Server[]]>): void =>
  service.getServers((status, servers) => {
    servers?.forEach(populateMissingPermissions);
    callback(status, servers);
  });

const hasBothAreas = (permissions: UserPermissions | null) =>
  Boolean(permissions?.livePermissions && permissions.searchPermissions);

function fillAreas(reported: UserPermissions | null, isGranted: boolean): UserPermissions {
  const permissions = reported ?? new UserPermissions();
  const flags = Array<boolean>(12).fill(isGranted); // one for each field of either record
  permissions.livePermissions ??= new LiveUserPermissions(...flags);
  permissions.searchPermissions ??= new SearchUserPermissions(...flags);
  return permissions;
}
