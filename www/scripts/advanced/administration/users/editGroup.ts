import { accessLevelType, groupPriorityTypes } from '../../../api-v2/head/permissionTables';
import {
  CustomGroupPermissions,
  UserGroup,
  UserGroupPermissions,
  UserGroupPriority,
} from '../../../api-v2/permissions/UserGroup';
import {
  type Allowed,
  chosenIn,
  configuration,
  idsIn,
  isAllowed,
  isConfiguring,
  isEditable,
  type Kind,
  permissionFor,
  privilegesOf,
} from './groupRights';

/** The boxes of one kind that the user has changed. */
type ItemEdits = {
  /** All or none, also of what has no row, where the box of the whole kind was pressed before these. */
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

/** `isNew`: it has come since the user began to change the group, and they may not have seen it. */
export type Row = { readonly id: string; readonly isNew: boolean };

/** What has a box. A group may hold more, such as a disabled camera. */
export type Offered = { readonly privileges: readonly number[] } & { readonly [Of in Kind]: readonly Row[] };

/** A group without one is shown with the lowest, and doesn't get it by that. */
export const ptzPriorityOf = (group?: UserGroup): number =>
  group?.getPriority(groupPriorityTypes.ptz)?.value ?? 1;

/** Whether a group configures, and its cameras can be chosen once that is unticked: each of those privileges has a row. */
export const canStopConfiguring = (group: UserGroup, { privileges }: Offered): boolean =>
  isConfiguring(group) &&
  configuration.every((value) => privileges.includes(value) || !privilegesOf(group).includes(value));

/** A group that doesn't exist yet is an empty one, with all that is ticked from the start: see `wholeEdits`. */
const createGroup = (): UserGroup =>
  new UserGroup(
    '',
    accessLevelType.none,
    new UserGroupPermissions(),
    [new UserGroupPriority(groupPriorityTypes.ptz, 1)],
    '',
    new CustomGroupPermissions(),
  );

/**
 * The group that a recorder is to hold.
 * @param loaded as the recorder has it, which stays as it is; nothing stands for a new group
 */
export function editGroup(loaded: UserGroup | undefined, edits: GroupEdits, offered: Offered): UserGroup {
  if (!loaded) return editGroup(createGroup(), wholeEdits(edits, offered), offered);
  if (!isEditable(loaded)) return loaded;
  const cameras = editItems(loaded, 'cameras', edits, offered);
  const softTriggers = editItems(loaded, 'softTriggers', edits, offered);
  const { audios, serials } = loaded.customGroupPermissions ?? new CustomGroupPermissions();

  const changes = new Map([...(edits.privileges ?? []), ...cameras.permission, ...softTriggers.permission]);
  const held = loaded.permissions?.permissions ?? [];
  const given = [...changes].flatMap(([value, isGiven]) => (isGiven && !held.includes(value) ? [value] : []));
  const edited = new UserGroup(
    edits.name ?? loaded.name,
    loaded.accessLevel,
    new UserGroupPermissions([...held.filter((value) => changes.get(value) !== false), ...given]),
    loaded.priorities.map(({ priority, value }) => new UserGroupPriority(priority, value)),
    loaded.guid,
    new CustomGroupPermissions(cameras.ids, audios, serials, softTriggers.ids),
    loaded.isManaged,
    loaded.furtherPermissions,
  );
  const { ptzPriority = ptzPriorityOf(loaded) } = edits;
  if (ptzPriority !== ptzPriorityOf(loaded)) edited.setPriority(groupPriorityTypes.ptz, ptzPriority);
  return edited;
}

/** What the user has seen of one kind. Where nothing is listed, the box of the whole kind is ticked. */
function seenOf(rows: readonly Row[]): Allowed {
  const seen = rows.flatMap(({ id, isNew }) => (isNew ? [] : [id]));
  return seen.length > 0 ? seen : 'all';
}

/**
 * What a group has of one kind before any box is pressed, once it doesn't configure. All came with the right to configure, and goes
 * with it. What the group has seen by then stays.
 */
function startOf(before: UserGroup, kind: Kind, offered: Offered): Allowed {
  const chosen = chosenIn(before, kind);
  return chosen === 'all' && isConfiguring(before) ? seenOf(offered[kind]) : chosen;
}

/**
 * What a group may use from now on, or nothing where that stays as it came. Whoever may configure a system sees all of it. What
 * was chosen for a group stays meanwhile, so a privilege that was given by mistake opens nothing once it is taken back.
 */
function wantedIn(before: UserGroup, kind: Kind, edits: GroupEdits, offered: Offered): Allowed | undefined {
  const has = (value: number) => edits.privileges?.get(value) ?? privilegesOf(before).includes(value);
  if (configuration.some(has)) return isConfiguring(before) ? undefined : 'all';
  if (!edits[kind] && chosenIn(before, kind) !== 'all') return undefined;
  const { start = startOf(before, kind, offered), ticks = new Map<string, boolean>() } = edits[kind] ?? {};
  if (start === 'all' && ![...ticks.values()].includes(false)) return 'all';
  // Of all but one, only those can be named that have a row or are named already. The others have to be ticked when they come.
  const listed = start === 'all' ? [...idsIn(before, kind), ...offered[kind].map(({ id }) => id)] : start;
  return [...new Set([...listed, ...ticks.keys()])].filter((id) => ticks.get(id) ?? isAllowed(start, id));
}

type Items = { ids: readonly number[]; permission: readonly [value: number, isGiven: boolean][] };

function editItems(before: UserGroup, kind: Kind, edits: GroupEdits, offered: Offered): Items {
  const wanted = wantedIn(before, kind, edits, offered);
  const permission = permissionFor[kind];
  if (!wanted) return { ids: before.customGroupPermissions?.[kind] ?? [], permission: [] };
  if (wanted === 'all') return { ids: [], permission: [[permission, true]] };
  // With the permission, an empty list would mean all of them.
  return { ids: wanted.map(Number), permission: [[permission, false]] };
}

/**
 * All that is ticked of a new group, also for when the recorder has it, perhaps without some of that. It begins with what its
 * maker can see and do, but for the rights to configure: nobody becomes an administrator because a tick was overlooked. Each
 * camera and soft trigger is ticked by itself, since nobody has pressed the box of all of them.
 */
export function wholeEdits(edits: GroupEdits, { privileges, ...items }: Offered): GroupEdits {
  const atFirst = privileges.map((value) => [value, !configuration.includes(value)] as const);
  return {
    ptzPriority: 1,
    ...edits,
    privileges: new Map([...atFirst, ...(edits.privileges ?? [])]),
    cameras: wholeItems(items.cameras, edits.cameras),
    softTriggers: wholeItems(items.softTriggers, edits.softTriggers),
  };
}

function wholeItems(rows: readonly Row[], edits?: ItemEdits): ItemEdits {
  if (edits?.start) return edits;
  const seen = seenOf(rows);
  const ticks = edits?.ticks ?? [];
  if (seen === 'all') return { start: 'all', ticks: new Map(ticks) };
  return { start: [], ticks: new Map([...seen.map((id) => [id, true] as const), ...ticks]) };
}

/** The kinds of which a row that has yet to come would change what the group gets. */
export function awaitedKinds(
  loaded: UserGroup | undefined,
  edits: GroupEdits,
  offered: Offered,
  late: readonly Kind[],
): Kind[] {
  const edited = editGroup(loaded, edits, offered);
  return late.filter((kind) => {
    const more = { ...offered, [kind]: [...offered[kind], { id: '-1', isNew: false }] };
    return isChanged(edited, editGroup(loaded, edits, more));
  });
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
export function dropHeld(held: UserGroup, edits: GroupEdits, offered: Offered): GroupEdits {
  const { name, ptzPriority, privileges = [] } = edits;
  const has = (value: number) => privilegesOf(held).includes(value);
  const itemsOf = (kind: Kind): ItemEdits | undefined => {
    const { start, ticks = [] } = edits[kind] ?? {};
    const had = startOf(held, kind, offered);
    const isHeld = !start || (start === 'all' ? had === 'all' : had.length === 0);
    const left = new Map([...ticks].filter(([id, isTicked]) => isTicked !== isAllowed(start ?? had, id)));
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
