import type { UserGroup } from './UserGroup';
import type { UserPermissions } from './UserPermissions';

export function groupFromLegacy(_permissions: UserPermissions): UserGroup {
  throw new Error('not built yet');
}

export function legacyFromGroup(_group: UserGroup): UserPermissions {
  throw new Error('not built yet');
}
