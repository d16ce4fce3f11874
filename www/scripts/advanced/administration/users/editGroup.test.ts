/*
 * Checks how clicks on boxes become the group that is sent: its privileges, its lists, and whether
 * the permission for all of a kind goes with them. Clicks are functions from edits to edits.
 * `editsOf` runs them in order and, for a loaded group, drops after each one what the group holds
 * already; `editGroup` then applies what is left. The tables cover a group that has to come back
 * as it was, one that changes, one that somebody else changes meanwhile, and one that is new.
 */
import { expect, test } from 'vitest';
import { accessLevelType, groupPriorityTypes, userPermissions } from '../../../api-v2/head/permissionTables';
import {
  CustomGroupPermissions,
  UserGroup,
  UserGroupPermissions,
  UserGroupPriority,
} from '../../../api-v2/permissions/UserGroup';
import {
  canStopConfiguring,
  changeAll,
  changeItem,
  changePrivileges,
  dropHeld,
  editGroup,
  type GroupEdits,
  isChanged,
} from './editGroup';

const { livePermissions, configPermissions, groupPermissions } = userPermissions;
/**
 * `cameras` is the number of a privilege here, not a list of cameras. Callbacks below that take a
 * field of the same name hide it.
 */
const { base, ptz, cameras, videoPush, twoWayAudio } = livePermissions;
/**
 * `groupVideo` beside an empty camera list means every camera; the same empty list without it
 * means none.
 */
const { groupVideo, groupAudio, groupSoftTrigger } = groupPermissions;
/**
 * `userAdmin` isn't among the offered privileges, so a group that holds it has a right to
 * configure that no row can take away.
 */
const { userAdmin, viewAdmin, caseAdmin } = configPermissions;

const rowsOf = (...ids: string[]) => ids.map((id) => ({ id, isNew: false }));

/** The administrator can't talk themselves, and camera 9 of the group is disabled, so neither has a box. */
const offered = {
  privileges: [base, ptz, cameras, viewAdmin, caseAdmin],
  cameras: rowsOf('1', '2', '3'),
  softTriggers: rowsOf('5', '6'),
};

/**
 * Whatever is left out takes the default in `groupOf`. An empty list isn't left out: `cameras: []`
 * stays empty and doesn't become [1, 9].
 */
type Held = { permissions?: number[]; cameras?: number[]; softTriggers?: number[]; ptzPriority?: number };

/**
 * The defaults hold things that no click here can reach: camera 9, `videoPush`, `twoWayAudio`,
 * `groupAudio`, audio 4, serial 8 and the client priority 7. An edit that loses one of them fails
 * the comparisons below.
 */
const groupOf = (held: Held = {}, accessLevel: number = accessLevelType.none, isManaged = false) =>
  new UserGroup(
    'Guards',
    accessLevel,
    new UserGroupPermissions(held.permissions ?? [base, cameras, videoPush, twoWayAudio, groupAudio]),
    [
      new UserGroupPriority(groupPriorityTypes.client, 7),
      ...(held.ptzPriority ? [new UserGroupPriority(groupPriorityTypes.ptz, held.ptzPriority)] : []),
    ],
    'g-1',
    new CustomGroupPermissions(held.cameras ?? [1, 9], [4], [8], held.softTriggers ?? []),
    isManaged,
  );

/**
 * Takes the edits so far and returns new ones, so clicks can be chained and the same edits used
 * twice.
 */
type Click = (edits: GroupEdits) => GroupEdits;

/** What is left of clicks on boxes, one after the other. */
const editsOf = (loaded: UserGroup | undefined, clicks: readonly Click[]) =>
  clicks.reduce<GroupEdits>(
    (edits, change) => (loaded ? dropHeld(loaded, change(edits), offered) : change(edits)),
    {},
  );
/**
 * Uses the same group for collecting the edits and for applying them, as if nobody else had
 * changed it in between. The test of two users calls `editGroup` itself, because it needs two
 * different groups.
 */
const click = (loaded: UserGroup | undefined, ...clicks: Click[]) =>
  editGroup(loaded, editsOf(loaded, clicks), offered);
/**
 * Rows carry ids as strings while a group holds numbers: a tick on '2' ends up as 2 in the list.
 */
const camera = (id: string, isTicked: boolean) => (edits: GroupEdits) =>
  changeItem(edits, 'cameras', id, isTicked);
const privilege = (value: number, isGiven: boolean) => (edits: GroupEdits) =>
  changePrivileges(edits, [value], isGiven);
/**
 * Both directions discard the single ticks made before: true starts again from all, false from an
 * empty list.
 */
const all = (isTicked: boolean) => (edits: GroupEdits) => changeAll(edits, ['cameras'], isTicked);
/**
 * Changes both at once, since a single right to configure that is left would keep the group
 * configuring.
 */
const configuring = (isGiven: boolean) => (edits: GroupEdits) =>
  changePrivileges(edits, [viewAdmin, caseAdmin], isGiven);

// Each case has to end without a trace. Where a click is taken back, `dropHeld` removes it: giving
// `ptz` leaves ptz → true, taking it away makes that false, which the group holds already, so the
// entry goes. Cases without clicks guard unusual groups, such as a list beside the permission for
// all, against being tidied up on the way.
test.each([
  { why: 'nothing was touched', loaded: groupOf(), clicks: [] },
  {
    why: 'a list stands beside the permission for all',
    loaded: groupOf({ permissions: [base, groupVideo] }),
    clicks: [],
  },
  { why: 'no camera is allowed', loaded: groupOf({ cameras: [] }), clicks: [] },
  {
    why: 'whoever configures may see only one camera',
    loaded: groupOf({ permissions: [viewAdmin], cameras: [1] }),
    clicks: [],
  },
  { why: 'a box is back where it was', loaded: groupOf(), clicks: [camera('2', true), camera('2', false)] },
  {
    why: 'a list names every camera, and one was taken away for a moment',
    loaded: groupOf({ cameras: [1, 2, 3] }),
    clicks: [camera('3', false), camera('3', true)],
  },
  { why: 'a privilege is back', loaded: groupOf(), clicks: [privilege(ptz, true), privilege(ptz, false)] },
  {
    why: 'it was to configure by mistake, and never saw all cameras',
    loaded: groupOf(),
    clicks: [privilege(viewAdmin, true), privilege(viewAdmin, false)],
  },
  {
    why: 'it was not to configure any more by mistake',
    loaded: groupOf({ permissions: [viewAdmin], cameras: [1] }),
    clicks: [privilege(viewAdmin, false), privilege(viewAdmin, true)],
  },
  {
    why: 'another party looks after the group',
    loaded: groupOf({}, accessLevelType.none, true),
    clicks: [camera('2', true), privilege(ptz, true)],
  },
  {
    why: 'every recorder has the group',
    loaded: groupOf({}, accessLevelType.liveAndSearch),
    clicks: [all(false), privilege(ptz, false)],
  },
])('a group goes back as it came when $why', ({ loaded, clicks }) => {
  // Copied before the clicks, so the comparison also fails if the loaded group itself was changed.
  const before = structuredClone({ ...loaded });
  const sent = click(loaded, ...clicks);
  expect({ ...sent }).toEqual(before);
  // `isChanged` sorts its values and ignores the name, so it alone would miss a changed order or
  // name; the comparison above doesn't.
  expect(isChanged(loaded, sent)).toBe(false);
});

// Expected results start from the loaded list. For all but camera 2, the ids are 1 and 9 from the
// group and 1, 2, 3 from the rows; without repeats and without 2 that leaves [1, 9, 3]. For a
// group that stops configuring, all shrinks to the rows seen, [1, 2, 3], unless the box of all is
// pressed afterwards: `dropHeld` compares that with the shrunken start, so it counts as a wish and
// `groupVideo` stays.
test.each<{
  what: string;
  clicks: Click[];
  held?: Held;
  cameras: number[];
  permissions: number[];
}>([
  {
    what: 'a camera is added to those of the list, and the disabled one stays',
    clicks: [camera('2', true)],
    cameras: [1, 9, 2],
    permissions: [base, cameras, videoPush, twoWayAudio, groupAudio],
  },
  {
    what: 'the last camera that has a box is ticked, which never means those without one',
    held: { permissions: [base], cameras: [1, 2] },
    clicks: [camera('3', true)],
    cameras: [1, 2, 3],
    permissions: [base],
  },
  {
    what: 'the box of all video inputs is ticked after each single one was',
    held: { permissions: [base], cameras: [1, 2, 3] },
    clicks: [all(false), all(true)],
    cameras: [],
    permissions: [base, groupVideo],
  },
  {
    what: 'all are ticked but one, and the disabled one stays',
    held: { permissions: [base] },
    clicks: [all(true), camera('2', false)],
    cameras: [1, 9, 3],
    permissions: [base],
  },
  {
    what: 'the box of all video inputs is cleared, which also closes the disabled one',
    held: { permissions: [base] },
    clicks: [all(false)],
    cameras: [],
    permissions: [base],
  },
  {
    what: 'the last camera that can be seen is taken away, which never means all',
    held: { permissions: [base, groupVideo], cameras: [1] },
    clicks: [camera('1', false)],
    cameras: [],
    permissions: [base],
  },
  {
    what: 'one of all cameras is taken away',
    held: { permissions: [base, groupVideo], cameras: [] },
    clicks: [camera('2', false)],
    cameras: [1, 3],
    permissions: [base],
  },
  {
    what: 'the box of all video inputs is ticked',
    held: { permissions: [base] },
    clicks: [all(true)],
    cameras: [],
    permissions: [base, groupVideo],
  },
  {
    what: 'a privilege is given, and what has no box stays',
    clicks: [privilege(ptz, true)],
    cameras: [1, 9],
    permissions: [base, cameras, videoPush, twoWayAudio, groupAudio, ptz],
  },
  {
    what: 'the group may configure from now on, and so sees everything',
    held: { permissions: [base] },
    clicks: [privilege(viewAdmin, true)],
    cameras: [],
    permissions: [base, viewAdmin, groupVideo, groupSoftTrigger],
  },
  {
    what: 'what was chosen before a configuration privilege is there again when that goes',
    held: { permissions: [base], cameras: [1, 3] },
    clicks: [camera('3', false), privilege(viewAdmin, true), privilege(viewAdmin, false)],
    cameras: [1],
    permissions: [base],
  },
  {
    what: 'one of two configuration privileges goes',
    held: { permissions: [viewAdmin, caseAdmin], cameras: [1] },
    clicks: [privilege(viewAdmin, false)],
    cameras: [1],
    permissions: [caseAdmin],
  },
  {
    what: 'the last configuration privilege goes, and opens nothing by that',
    held: { permissions: [viewAdmin], cameras: [1] },
    clicks: [privilege(viewAdmin, false)],
    cameras: [1],
    permissions: [],
  },
  {
    what: 'the last configuration privilege goes, and with it what nobody has seen yet',
    held: { permissions: [viewAdmin, groupVideo], cameras: [] },
    clicks: [privilege(viewAdmin, false)],
    cameras: [1, 2, 3],
    permissions: [],
  },
  {
    what: 'the last configuration privilege goes, and all that comes later is wanted still',
    held: { permissions: [viewAdmin, groupVideo], cameras: [] },
    clicks: [privilege(viewAdmin, false), all(false), all(true)],
    cameras: [],
    permissions: [groupVideo],
  },
  {
    what: 'the last configuration privilege goes, and a camera after it',
    held: { permissions: [viewAdmin, groupVideo], cameras: [] },
    clicks: [privilege(viewAdmin, false), camera('1', false)],
    cameras: [2, 3],
    permissions: [],
  },
])('$what', ({ clicks, held, cameras, permissions }) => {
  const loaded = groupOf(held);
  const sent = click(loaded, ...clicks);
  // The order of cameras counts here: kept ones come first, added ones after them. Audio 4 and
  // serial 8 have to pass through each edit.
  expect(sent.customGroupPermissions).toEqual(new CustomGroupPermissions(cameras, [4], [8], []));
  // The order of permissions doesn't matter, so both sides are sorted the same way.
  expect([...(sent.permissions?.permissions ?? [])].sort()).toEqual([...permissions].sort());
  expect(isChanged(loaded, sent)).toBe(true);
});

/**
 * All cameras, also those that come later, since the list is empty and the permission is there.
 */
const everything = { permissions: [base, groupVideo], cameras: [] };

// `loaded` is what the user had before them, `held` what the recorder has by the time of sending.
// Only differences travel: camera 2 taken from all cameras leaves the single tick 2 → false, and
// applied to [1, 2] that gives [1]. After the box of all was cleared the start is an empty list,
// which replaces whatever the recorder has, so [1, 3, 9] becomes [2].
test.each<{ what: string; loaded?: Held; clicks: Click[]; held: Held; cameras: number[]; ptz?: boolean }>([
  {
    what: 'a camera is given, and the one that somebody else took away stays away',
    clicks: [camera('2', true)],
    held: { cameras: [9, 3] },
    cameras: [9, 3, 2],
  },
  {
    what: 'one of all cameras is taken away, and somebody else has left a few',
    loaded: everything,
    clicks: [camera('2', false)],
    held: { cameras: [1, 2] },
    cameras: [1],
  },
  {
    what: 'no camera is left but one, whatever somebody else has added',
    clicks: [all(false), camera('2', true)],
    held: { cameras: [1, 3, 9] },
    cameras: [2],
  },
  {
    what: 'a box is back where it was, and somebody else has ticked it since',
    clicks: [camera('2', true), camera('2', false), privilege(ptz, true), privilege(ptz, false)],
    held: { cameras: [2], permissions: [base, ptz] },
    cameras: [2],
    ptz: true,
  },
  {
    what: 'a privilege is given, and somebody else has changed the cameras',
    clicks: [privilege(ptz, true)],
    held: { cameras: [3] },
    cameras: [3],
    ptz: true,
  },
  {
    what: 'a camera is taken away from those who could configure until now, and somebody else was faster',
    loaded: { permissions: [viewAdmin, groupVideo], cameras: [] },
    clicks: [privilege(viewAdmin, false), camera('1', false)],
    held: { cameras: [1, 2] },
    cameras: [2],
  },
])('of two who change a group at once, each is done right: $what', ({ loaded, clicks, held, ...wanted }) => {
  // The edits are measured against the older group but applied to the newer one.
  const sent = editGroup(groupOf(held), editsOf(groupOf(loaded), clicks), offered);
  expect(sent.customGroupPermissions?.cameras).toEqual(wanted.cameras);
  // A case that says nothing of `ptz` expects the group not to have it.
  expect(sent.permissions?.hasPermission(ptz)).toBe(wanted.ptz === true);
});

test('a priority that was shown for want of one is not stored, and another one touches no other kind', () => {
  const priorities = (ptzPriority: number, loaded = groupOf()) =>
    editGroup(loaded, { ptzPriority }, offered).priorities.map(({ priority, value }) => [priority, value]);
  // With none stored, `ptzPriorityOf` answers 1, so choosing 1 is no change and adds no entry,
  // while 4 does.
  expect(priorities(1)).toEqual([[groupPriorityTypes.client, 7]]);
  expect(priorities(4)).toEqual([
    [groupPriorityTypes.client, 7],
    [groupPriorityTypes.ptz, 4],
  ]);
  const loaded = groupOf({ ptzPriority: 3 });
  expect(priorities(4, loaded)).toContainEqual([groupPriorityTypes.ptz, 4]);
  // `editGroup` copies the priorities before it sets one, so the loaded group keeps its 3.
  expect(loaded.getPriority(groupPriorityTypes.ptz)?.value).toBe(3);
});

// Nothing is dropped between clicks on a new group, so the tick 2 → false outlasts a moment of
// configuring and gives [1, 3]. An empty `start` still counts as a start: after the box of all is
// cleared, rows aren't ticked by default again.
test.each<{ what: string; clicks: Click[]; cameras: number[]; permissions: number[] }>([
  {
    what: 'may do what its maker may, with the cameras that were ticked from the start, but not configure',
    clicks: [],
    cameras: [1, 2, 3],
    permissions: [],
  },
  {
    what: 'configures once its maker says so, and so sees everything',
    clicks: [configuring(true)],
    cameras: [],
    permissions: [viewAdmin, caseAdmin, groupVideo, groupSoftTrigger],
  },
  {
    what: 'lacks a camera that was taken away before it was to configure for a moment',
    clicks: [camera('2', false), configuring(true), configuring(false)],
    cameras: [1, 3],
    permissions: [],
  },
  {
    what: 'has every camera that was ticked by itself',
    clicks: [all(false), camera('1', true), camera('2', true), camera('3', true)],
    cameras: [1, 2, 3],
    permissions: [],
  },
  {
    what: 'has all cameras, also later ones, once the box of all of them was pressed',
    clicks: [all(false), all(true)],
    cameras: [],
    permissions: [groupVideo],
  },
])('a new group $what', ({ clicks, cameras: ids, permissions }) => {
  const created = click(undefined, ...clicks);
  expect(created).toMatchObject({ accessLevel: accessLevelType.none, guid: '' });
  expect(created.customGroupPermissions?.cameras).toEqual(ids);
  // What is offered and isn't a right to configure is given from the start. The expected ids are
  // renamed above so that `cameras` still means the privilege here.
  const held = new Set([base, ptz, cameras, ...permissions]);
  expect(new Set(created.permissions?.permissions)).toEqual(held);
});

// The three cases: it doesn't configure at all, each of its rights to configure has a row, and one
// of them, `userAdmin`, has none.
test.each([
  { held: [base], canStop: false },
  { held: [base, viewAdmin, caseAdmin], canStop: true },
  { held: [base, viewAdmin, userAdmin], canStop: false },
])('nobody is told to untick what has no row: $held', ({ held, canStop }) => {
  expect(canStopConfiguring(groupOf({ permissions: held }), offered)).toBe(canStop);
});

test.each([
  {
    whose: 'had all until it stopped configuring',
    held: { permissions: [viewAdmin, groupVideo], cameras: [] },
  },
  { whose: 'is new', held: undefined },
])('a group that $whose gets a camera that has just come only when it is ticked', ({ held }) => {
  // No held rights has to stay undefined to mean a new group; `groupOf` would fill in its defaults
  // instead.
  const loaded = held && groupOf(held);
  // Camera 4 came after the user began, so it doesn't count as seen: the start is [1, 2], and only
  // a tick adds 4.
  const later = { ...offered, cameras: [...rowsOf('1', '2'), { id: '4', isNew: true }] };
  const begun = configuring(false)({});
  const sent = (edits: GroupEdits) => editGroup(loaded, edits, later).customGroupPermissions?.cameras;
  expect(sent(begun)).toEqual([1, 2]);
  const ticked = camera('4', true)(begun);
  // Edits are dropped only for a loaded group, just as in `editsOf`.
  expect(sent(loaded ? dropHeld(loaded, ticked, later) : ticked)).toEqual([1, 2, 4]);
});

// The tick 2 → false must count even without a row for it. If it were skipped, nothing would stand
// against all, and the group would keep `groupVideo` and with it camera 2.
test('a camera that was taken away stays so when its row is gone by the time that the group is sent', () => {
  const loaded = groupOf(everything);
  const edits = editsOf(loaded, [camera('2', false)]);
  const sent = editGroup(loaded, edits, { ...offered, cameras: rowsOf('1', '3') });
  expect(sent.customGroupPermissions?.cameras).toEqual([1, 3]);
  expect(sent.permissions?.hasPermission(groupVideo)).toBe(false);
});
