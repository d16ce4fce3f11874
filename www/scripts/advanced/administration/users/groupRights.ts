import { accessLevelType, userPermissions } from '../../../api-v2/head/permissionTables';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import { type Area, areas, valuesOf } from './privileges';

const { groupVideo, groupSoftTrigger } = userPermissions.groupPermissions;
export const configuration: readonly number[] = Object.values(userPermissions.configPermissions);

/** Of one kind of items, the ids of those that a group may use. `all` also means those that come later. */
export type Allowed = 'all' | readonly string[];

/** The kinds of which the page has boxes. A group's sound and serial devices are nobody's business here. */
export type Kind = 'cameras' | 'softTriggers';
export const kinds: readonly Kind[] = ['cameras', 'softTriggers'];
export const permissionFor = { cameras: groupVideo, softTriggers: groupSoftTrigger } as const;

/** The others are the groups that every recorder has. */
export const isCustom = ({ accessLevel }: UserGroup): boolean => accessLevel === accessLevelType.none;

/** Only a group of the site's own can be changed, and only where nobody else looks after it. */
export const isEditable = (group: UserGroup): boolean => isCustom(group) && !group.isManaged;

/** The groups that every recorder has, as far as their level keeps them to some areas. */
const areasOfLevel: Readonly<Record<number, readonly Area['key'][]>> = {
  [accessLevelType.liveOnly]: ['live'],
  [accessLevelType.searchOnly]: ['search'],
  [accessLevelType.liveAndSearch]: ['live', 'search'],
};

/** What a group may do. Where a recorder doesn't say so of a group that every recorder has, the group's level does. */
export function privilegesOf(group: UserGroup): readonly number[] {
  const told = group.permissions?.permissions ?? [];
  const all = areas.flatMap(valuesOf);
  if (isCustom(group) || told.some((value) => all.includes(value))) return told;
  const keys = areasOfLevel[group.accessLevel];
  return keys ? areas.filter(({ key }) => keys.includes(key)).flatMap(valuesOf) : all;
}

export const isConfiguring = (group: UserGroup): boolean =>
  privilegesOf(group).some((value) => configuration.includes(value));

/** What a group may use. Whoever may configure a system sees all of it. */
export const allowedIn = (group: UserGroup, kind: Kind): Allowed =>
  isConfiguring(group) ? 'all' : chosenIn(group, kind);

/**
 * What was chosen for a group, also while it may configure. The groups that every recorder has may use everything, even where the
 * recorder doesn't say so.
 */
export function chosenIn(group: UserGroup, kind: Kind): Allowed {
  if (!isCustom(group)) return 'all';
  const ids = idsIn(group, kind);
  if (ids.length > 0) return ids;
  return group.permissions?.hasPermission(permissionFor[kind]) ? 'all' : [];
}

export const idsIn = ({ customGroupPermissions }: UserGroup, kind: Kind): readonly string[] =>
  customGroupPermissions?.[kind].map(String) ?? [];

export const isAllowed = (allowed: Allowed, id: string): boolean => allowed === 'all' || allowed.includes(id);
