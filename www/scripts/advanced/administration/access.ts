import type { Server } from '../../api-v2';
import { accessLevelType, userPermissions } from '../../api-v2/head/permissionTables';

/** What a user may administer of a system. */
export type Access = {
  /** Whether the tree names the system at all. */
  isListed: boolean;
  /** Its own settings, its devices and its cameras. */
  canConfigure: boolean;
  canManageUsers: boolean;
};

export function accessTo(server: Server): Access {
  const permissions = server.getCurrentPermissions();
  const { fullAdmin, powerUser } = accessLevelType;
  const level = permissions?.accessLevel;
  return {
    isListed: !!permissions?.configPermissions?.userAdmin || !!permissions?.configPermissions?.viewAdmin,
    canConfigure: level === fullAdmin || level === powerUser,
    canManageUsers: server
      .getCurrentGroupPermissions()
      .hasPermission(userPermissions.configPermissions.userAdmin),
  };
}
