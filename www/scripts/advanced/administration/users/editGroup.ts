import { accessLevelType, groupPriorityTypes, userPermissions } from '../../../api-v2/head/permissionTables';
import {
  CustomGroupPermissions,
  UserGroup,
  UserGroupPermissions,
  UserGroupPriority,
} from '../../../api-v2/permissions/UserGroup';

const { groupVideo, groupSoftTrigger } = userPermissions.groupPermissions;
const configuration: readonly number[] = Object.values(userPermissions.configPermissions);

/** Of one kind of items, the ids of those that a group may use. `all` also means those that come later. */
export type Allowed = 'all' | readonly string[];

/** The kinds of which the page has boxes. A group's sound and serial devices are nobody's business here. */
export type Kind = 'cameras' | 'softTriggers';
const permissionFor = { cameras: groupVideo, softTriggers: groupSoftTrigger } as const;

/** The boxes of one kind that the user has changed. */
type ItemEdits = {
  /** All or none, where the box of the whole kind was pressed before these. */
  readonly start?: Allowed;
  readonly ticks: ReadonlyMap<string, boolean>;
};

/**
 * What the user has changed of a group, and nothing besides: somebody else may change the rest of it at the same time.
 * Whatever isn't here goes back to the recorder as it came.
 */
export type GroupEdits = {
  readonly name?: string;
  readonly ptzPriority?: number;
  /** The privileges that were given or taken away. */
  readonly privileges?: ReadonlyMap<number, boolean>;
} & { readonly [Of in Kind]?: ItemEdits };

/** What the page has boxes for. A group may hold more, such as a disabled camera. */
export type Offered = { readonly privileges: readonly number[] } & {
  readonly [Of in Kind]: readonly string[];
};

/** Only a group of the site's own can be changed, and only where nobody else looks after it. */
export const isEditable = ({ accessLevel, isManaged }: UserGroup): boolean =>
  accessLevel === accessLevelType.none && !isManaged;

/** A group without one is shown with the lowest, and doesn't get it by that. */
export const ptzPriorityOf = (group?: UserGroup): number =>
  group?.getPriority(groupPriorityTypes.ptz)?.value ?? 1;

export const isConfiguring = (group: UserGroup): boolean =>
  group.permissions?.hasAnyPermissions(configuration) === true;

export function allowedIn(group: UserGroup, kind: Kind): Allowed {
  const ids = group.customGroupPermissions?.[kind] ?? [];
  if (ids.length > 0) return ids.map(String);
  return group.permissions?.hasPermission(permissionFor[kind]) ? 'all' : [];
}

export const isAllowed = (allowed: Allowed, id: string): boolean => allowed === 'all' || allowed.includes(id);

/** A group that doesn't exist yet may do what its maker can see and do, with all cameras and soft triggers. */
const createGroup = ({ privileges }: Offered): UserGroup =>
  new UserGroup(
    '',
    accessLevelType.none,
    new UserGroupPermissions([...privileges, groupVideo, groupSoftTrigger]),
    [new UserGroupPriority(groupPriorityTypes.ptz, 1)],
    '',
    new CustomGroupPermissions(),
  );

/**
 * The group that a recorder is to hold.
 * @param loaded as the recorder has it, which stays as it is; nothing stands for a new group
 */
export function editGroup(loaded: UserGroup | undefined, edits: GroupEdits, offered: Offered): UserGroup {
  if (loaded && !isEditable(loaded)) return loaded;
  const before = loaded ?? createGroup(offered);
  const cameras = editItems(before, 'cameras', edits, offered);
  const softTriggers = editItems(before, 'softTriggers', edits, offered);
  const { audios, serials } = before.customGroupPermissions ?? new CustomGroupPermissions();

  const changes = new Map([...(edits.privileges ?? []), ...cameras.permission, ...softTriggers.permission]);
  const held = before.permissions?.permissions ?? [];
  const given = [...changes].flatMap(([value, isGiven]) => (isGiven && !held.includes(value) ? [value] : []));
  const edited = new UserGroup(
    edits.name ?? before.name,
    before.accessLevel,
    new UserGroupPermissions([...held.filter((value) => changes.get(value) !== false), ...given]),
    before.priorities.map(({ priority, value }) => new UserGroupPriority(priority, value)),
    before.guid,
    new CustomGroupPermissions(cameras.ids, audios, serials, softTriggers.ids),
  );
  const { ptzPriority = ptzPriorityOf(before) } = edits;
  if (ptzPriority !== ptzPriorityOf(before)) edited.setPriority(groupPriorityTypes.ptz, ptzPriority);
  return edited;
}

/**
 * Whoever may configure a system sees all of it, and goes on doing so when they may not any more. What was chosen for a group
 * stays in the edits meanwhile, so a privilege that was given by mistake opens nothing once it is taken back.
 */
function wantedIn(
  before: UserGroup,
  kind: Kind,
  edits: GroupEdits,
  rows: readonly string[],
): Allowed | undefined {
  const had = (value: number) => before.permissions?.hasPermission(value) === true;
  const has = (value: number) => edits.privileges?.get(value) ?? had(value);
  if (configuration.some((value) => has(value) && !had(value))) return 'all';
  if (configuration.some(has)) return undefined;
  const { start = shownIn(before, kind), ticks = new Map<string, boolean>() } = edits[kind] ?? {};
  if (start === 'all' && [...ticks.values()].every((isTicked) => isTicked)) return 'all';
  const others = (start === 'all' ? rows : start).filter((id) => !ticks.has(id));
  return [...others, ...[...ticks].flatMap(([id, isTicked]) => (isTicked ? [id] : []))];
}

/** What is ticked without the user. */
const shownIn = (group: UserGroup, kind: Kind): Allowed =>
  isConfiguring(group) ? 'all' : allowedIn(group, kind);

type Items = { ids: readonly number[]; permission: readonly [value: number, isGiven: boolean][] };

function editItems(before: UserGroup, kind: Kind, edits: GroupEdits, offered: Offered): Items {
  const ids = before.customGroupPermissions?.[kind] ?? [];
  const rows = offered[kind];
  const wanted = wantedIn(before, kind, edits, rows);
  const had = allowedIn(before, kind);
  if (wanted === undefined) return { ids, permission: [] };
  if (wanted !== 'all' && rows.every((id) => isAllowed(wanted, id) === isAllowed(had, id))) {
    return { ids, permission: [] }; // each box is back where it was
  }
  const permission = permissionFor[kind];
  if (rows.every((id) => isAllowed(wanted, id))) return { ids: [], permission: [[permission, true]] };
  const kept = ids.filter((id) => !rows.includes(`${id}`) || isAllowed(wanted, `${id}`));
  const added = rows.filter((id) => isAllowed(wanted, id) && !ids.includes(Number(id))).map(Number);
  // With the permission, an empty list would mean all of them.
  return { ids: [...kept, ...added], permission: [[permission, false]] };
}

/** Whether a recorder would hold another group than before, apart from its name. */
export function isChanged(loaded: UserGroup, edited: UserGroup): boolean {
  return factsOf(loaded) !== factsOf(edited);
}

function factsOf({ permissions, priorities, customGroupPermissions: items }: UserGroup): string {
  const sorted = (values: readonly number[] = []) => [...new Set(values)].sort((one, other) => one - other);
  return JSON.stringify([
    sorted(permissions?.permissions),
    priorities.map(({ priority, value }) => [priority, value]).sort(([one = 0], [other = 0]) => one - other),
    [items?.cameras, items?.audios, items?.serials, items?.softTriggers].map(sorted),
  ]);
}

/** Gives privileges, or takes them away. */
export function changePrivileges(edits: GroupEdits, values: readonly number[], isGiven: boolean): GroupEdits {
  const changes = values.map((value) => [value, isGiven] as const);
  return { ...edits, privileges: new Map([...(edits.privileges ?? []), ...changes]) };
}

/** Ticks the box of one camera or soft trigger, or takes its tick away. */
export function changeItem(edits: GroupEdits, kind: Kind, id: string, isTicked: boolean): GroupEdits {
  const { start, ticks = [] } = edits[kind] ?? {};
  return { ...edits, [kind]: { start, ticks: new Map([...ticks, [id, isTicked]]) } };
}

/** The box of a whole kind also stands for what comes later. */
export function changeAll(edits: GroupEdits, kinds: readonly Kind[], isTicked: boolean): GroupEdits {
  const start: Allowed = isTicked ? 'all' : [];
  return { ...edits, ...Object.fromEntries(kinds.map((kind) => [kind, { start, ticks: new Map() }])) };
}

/**
 * The edits without those that the recorder holds already. What the user has taken back is no wish, and must not undo what
 * somebody else does later.
 */
export function dropHeld(held: UserGroup, edits: GroupEdits): GroupEdits {
  const { name, ptzPriority, privileges = [] } = edits;
  const has = (value: number) => held.permissions?.hasPermission(value) === true;
  const itemsOf = (kind: Kind): ItemEdits | undefined => {
    const { start, ticks = [] } = edits[kind] ?? {};
    const shown = shownIn(held, kind);
    const isHeld = !start || (start === 'all' ? shown === 'all' : shown.length === 0);
    const left = new Map([...ticks].filter(([id, isTicked]) => isTicked !== isAllowed(start ?? shown, id)));
    if (!isHeld) return { start, ticks: left };
    return left.size > 0 ? { ticks: left } : undefined;
  };
  return {
    name: name === held.name ? undefined : name,
    ptzPriority: ptzPriority === ptzPriorityOf(held) ? undefined : ptzPriority,
    privileges: new Map([...privileges].filter(([value, isGiven]) => isGiven !== has(value))),
    cameras: itemsOf('cameras'),
    softTriggers: itemsOf('softTriggers'),
  };
}
