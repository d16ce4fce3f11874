import { accessLevelType } from '../head/permissionTables';
import type { Server } from '../Server';
import { generateGroupPermissions } from './converters';
import type { UserGroupPermissions } from './UserGroup';
import { LiveUserPermissions, SearchUserPermissions, UserPermissions } from './UserPermissions';

/** Whether a recorder lets this user in by their log-in, lets everybody in, or nobody until they log in. */
export type Access = 'loggedIn' | 'open' | 'locked';

export function getAccess(server: Server): Access {
  if (server.isLoggedIn()) return 'loggedIn';
  return server.isPassthroughServer() ? 'open' : 'locked';
}

/** What a user may do, in both forms. */
export type Rights = { permissions: UserPermissions; group: UserGroupPermissions };

/**
 * What a recorder allows now. Where it doesn't say so itself, that is all of live and search, or nothing while it is locked: what the
 * user really may not do, it then refuses. Only the clients decide so. Host pages read from the recorder what that has told.
 */
export function rightsOf(server: Server): Rights {
  const told = server.getCurrentPermissions();
  // Without a level, all that counts of a log-in is what it says of the administration, which is never filled in. The session of a
  // search is no log-in where the recorder is open to all.
  const isOfLogin = told !== server.passthroughPermissions;
  const areas = isOfLogin && told?.accessLevel === accessLevelType.unknown ? undefined : told;
  if (told && areas?.livePermissions && areas.searchPermissions)
    return { permissions: told, group: server.getCurrentGroupPermissions() };

  const flags = Array<boolean>(12).fill(getAccess(server) !== 'locked'); // one for each field of either record
  const permissions = new UserPermissions(
    areas?.livePermissions ?? new LiveUserPermissions(...flags),
    areas?.searchPermissions ?? new SearchUserPermissions(...flags),
    told?.configPermissions,
    told?.accessLevel,
  );
  return { permissions, group: generateGroupPermissions(permissions) };
}
