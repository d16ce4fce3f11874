import {
  accessLevelType,
  groupPriorityTypes,
  permissionsBitmask,
} from '../../www/scripts/api-v2/head/permissionTables';
import type { UserGroup } from './records';

const { livePermissions, searchPermissions, configPermissions, groupPermissions } = permissionsBitmask;

/** Permissions of one area by their names, or every one of them. */
type Granted<Area> = readonly (keyof Area)[] | 'all';

/** The masks of what is granted. */
export function permissions({
  live = [],
  search = [],
  config = [],
  items = [],
}: {
  live?: Granted<typeof livePermissions>;
  search?: Granted<typeof searchPermissions>;
  config?: Granted<typeof configPermissions>;
  /** The kinds of items of which the group has every single one. */
  items?: Granted<typeof groupPermissions>;
}): UserGroup['permissions'] {
  return {
    user: mask(livePermissions, live) | mask(searchPermissions, search),
    admin: mask(configPermissions, config),
    group: mask(groupPermissions, items),
  };
}

function mask<Area extends Readonly<Record<string, number>>>(bits: Area, granted: Granted<Area>): number {
  const names = granted === 'all' ? Object.keys(bits) : granted;
  return names.reduce((sum, name) => sum | (bits[name] ?? 0), 0);
}

const group = (name: string, role: number, granted: Parameters<typeof permissions>[0]): UserGroup => ({
  name,
  role,
  permissions: permissions(granted),
  priorities: [],
  guid: null,
  cameras: [],
  audios: [],
  serials: [],
  softTriggers: [],
});

/** May do everything. */
export const administrators = (): UserGroup =>
  group('Administrators', accessLevelType.fullAdmin, {
    live: 'all',
    search: 'all',
    config: 'all',
    items: 'all',
  });

/** May watch everything and set up cameras, but not look after users. */
export const powerUsers = (): UserGroup =>
  group('Power Users', accessLevelType.powerUser, {
    live: 'all',
    search: 'all',
    config: ['viewAdmin', 'caseAdmin', 'userViewAdmin'],
    items: 'all',
  });

/** May watch everything, live and recorded, and change nothing. */
export const operators = (): UserGroup => ({
  ...group('Operators', accessLevelType.liveAndSearch, { live: 'all', search: 'all', items: 'all' }),
  priorities: [{ priority: groupPriorityTypes.client, value: 2 }],
});

/** May do whatever operators may, but not talk. */
export const listeners = (): UserGroup => {
  const group = operators();
  const { user, ...others } = group.permissions;
  return {
    ...group,
    name: 'Listeners',
    guid: 'l-1',
    permissions: { ...others, user: user & ~livePermissions.twoWayAudio },
  };
};

/** A group of the site's own, which sees only these cameras, and only live. */
export const watchers = (name: string, guid: string, cameras: number[]): UserGroup => ({
  ...group(name, accessLevelType.none, { live: ['base', 'cameras', 'ptz'] }),
  guid,
  cameras,
});

/** May do nothing: for recorders that want a log-in. */
export const strangers = (): UserGroup => ({
  ...group('Passthrough', accessLevelType.none, {}),
  priorities: [{ priority: groupPriorityTypes.ptz, value: 2 }],
});
