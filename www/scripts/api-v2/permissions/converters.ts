import {
  permissionsBitmask,
  userPermissions,
  userPermissionsConfig,
  userPermissionsLive,
  userPermissionsSearch,
} from '../head/permissionTables';
import { type PermissionMasks, UserGroupPermissions } from './UserGroup';
import {
  ConfigUserPermissions,
  LiveUserPermissions,
  SearchUserPermissions,
  UserPermissions,
} from './UserPermissions';

type Numbers = Readonly<Record<string, number>>;

const inMask = (mask: keyof PermissionMasks, values: Numbers, bits: Numbers) =>
  Object.entries(values).map(([key, value]) => ({ mask, value, bit: bits[key] ?? 0 }));

/** Every permission with its named value, and with its bit in one of the masks. */
const allPermissions = [
  ...inMask('user', userPermissions.livePermissions, permissionsBitmask.livePermissions),
  ...inMask('user', userPermissions.searchPermissions, permissionsBitmask.searchPermissions),
  ...inMask('admin', userPermissions.configPermissions, permissionsBitmask.configPermissions),
  ...inMask('group', userPermissions.groupPermissions, permissionsBitmask.groupPermissions),
];

/** Reads the masks of a group; a missing one grants nothing. */
export function processUserGroupPermissions(masks?: Partial<PermissionMasks> | null): UserGroupPermissions {
  const granted = allPermissions.filter(({ mask, bit }) => ((masks?.[mask] ?? 0) & bit) === bit);
  return new UserGroupPermissions(granted.map(({ value }) => value));
}

export function generatePermissionsBitmask(group: UserGroupPermissions): PermissionMasks {
  const masks = { user: 0, admin: 0, group: 0 };
  for (const { mask, value, bit } of allPermissions) {
    if (group.hasPermission(value)) masks[mask] |= bit;
  }
  return masks;
}

/** What the masks of a group hold beside the permissions that have a name here. */
export function findFurtherPermissions(masks?: Partial<PermissionMasks> | null): PermissionMasks {
  const { user = 0, admin = 0, group = 0 } = masks ?? {};
  const named = generatePermissionsBitmask(processUserGroupPermissions(masks));
  return { user: user - named.user, admin: admin - named.admin, group: group - named.group };
}

/** Lists what the flags allow. */
export function generateGroupPermissions(permissions: UserPermissions): UserGroupPermissions {
  const allowed = (flags: object | undefined, values: Numbers) =>
    Object.entries(flags ?? {})
      .map(([name, isAllowed]) => (isAllowed ? values[name] : undefined))
      .filter((value) => value !== undefined);
  return new UserGroupPermissions([
    ...allowed(permissions.livePermissions, userPermissionsLive),
    ...allowed(permissions.searchPermissions, userPermissionsSearch),
    ...allowed(permissions.configPermissions, userPermissionsConfig),
  ]);
}

/** Sets the flags of what a group may do. Each one counts by itself here, whatever `base` says. */
export function generateUserPermissions(group: UserGroupPermissions, accessLevel?: number): UserPermissions {
  const flags = (values: Numbers) =>
    Object.fromEntries(Object.entries(values).map(([name, value]) => [name, group.hasPermission(value)]));
  return new UserPermissions(
    Object.assign(new LiveUserPermissions(), flags(userPermissionsLive)),
    Object.assign(new SearchUserPermissions(), flags(userPermissionsSearch)),
    Object.assign(new ConfigUserPermissions(), flags(userPermissionsConfig)),
    accessLevel,
  );
}
