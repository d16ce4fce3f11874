/*
 * Checks how permissions move between their forms: the bit masks of a group, the list of named
 * values, and the flags for live video, recordings and administration. Masks go to a list and
 * back, the older reply goes to flags and from there to a list. The cases dwell on what is easily
 * lost on the way, such as a named value of 0, an area that was not reported, or a role that is
 * not known.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '..';
import { readPermissions } from './readPermissions';

const { livePermissions, searchPermissions, configPermissions, groupPermissions } = KZWEB2.userPermissions;
const { internal } = KZWEB2.util;

// Live and search permissions share the `user` mask, so the last case adds two bits in it. The
// expected list follows the order of the tables: live, search, configuration, group.
test.each([
  { sent: 'nothing', masks: { user: 0, admin: 0, group: 0 }, permissions: [] },
  {
    sent: 'a permission whose named value is 0',
    masks: { user: 1, admin: 0, group: 0 },
    permissions: [livePermissions.base],
  },
  {
    sent: 'one permission of each area',
    masks: { user: 2 ** 5 + 2 ** 23, admin: 8, group: 4 },
    permissions: [
      livePermissions.ptz,
      searchPermissions.cameras,
      configPermissions.userViewAdmin,
      groupPermissions.groupSerial,
    ],
  },
])('masks that grant $sent are read and written alike', ({ masks, permissions }) => {
  const read = internal.processUserGroupPermissions(masks);
  expect(read.permissions).toEqual(permissions);
  expect(internal.generatePermissionsBitmask(read)).toEqual(masks);
});

test('a mask of ones only grants its whole area, a missing mask nothing', () => {
  // In the 32-bit arithmetic of `&` this number has all its bits set, so it matches whatever bit
  // is tested.
  const { permissions } = internal.processUserGroupPermissions({ user: 0xffffffff });
  expect(permissions).toEqual([...Object.values(livePermissions), ...Object.values(searchPermissions)]);
  expect(internal.processUserGroupPermissions(undefined).permissions).toEqual([]);
});

test('values that no table knows, or that come twice, do not disturb a mask', () => {
  // The mask is built by asking the list about each known permission and joining bits with `|=`.
  // So 99 is never looked up, and the repeated value gives 2, not 4.
  const group = new KZWEB2.UserGroupPermissions([livePermissions.groups, 99, livePermissions.groups]);
  expect(internal.generatePermissionsBitmask(group)).toEqual({ user: 2, admin: 0, group: 0 });
});

test('who may not use an area may do nothing in it, unless the area itself was not spoken of', () => {
  // Eleven flags and the leading `base` fill the twelve fields. Only a `base` of false stops the
  // rest; undefined is skipped and leaves the default.
  const all = Array<boolean>(11).fill(true);
  expect(new KZWEB2.LiveUserPermissions(false, ...all)).toEqual(new KZWEB2.LiveUserPermissions());
  expect(new KZWEB2.SearchUserPermissions(undefined, true)).toMatchObject({ base: false, groups: true });
});

test('the older form is read into flags, and the flags into a list', () => {
  const flags = KZWEB2.util.processServerPermissions({
    user_permissions: { accessLevel: 7, live: true, video_push: true, search: false, export_video: true },
    admin_access_permissions: { users: false, views: true },
  });
  // `search: false` overrules the reported `export_video`, while `ptz`, which was not reported in
  // a reported area, becomes false.
  expect(flags).toMatchObject({
    accessLevel: KZWEB2.accessLevelType.liveAndSearch,
    livePermissions: { base: true, ptz: false, videoPush: true },
    searchPermissions: { base: false, exportVideo: false },
    configPermissions: { userAdmin: false, viewAdmin: true },
  });
  expect(internal.generateGroupPermissions(flags).permissions).toEqual([
    livePermissions.base,
    livePermissions.videoPush,
    configPermissions.viewAdmin,
  ]);
});

test('what an older reply does not report stays absent', () => {
  const flags = KZWEB2.util.processServerPermissions({ admin_access_permissions: { users: true } });
  // An absent area differs from one whose flags are all false: only the absent one can be filled
  // in later.
  expect(flags).toEqual(
    new KZWEB2.UserPermissions(undefined, undefined, new KZWEB2.ConfigUserPermissions(true)),
  );
  expect(internal.generateGroupPermissions(new KZWEB2.UserPermissions()).permissions).toEqual([]);
});

test('each permission of a list sets its own flag', () => {
  const group = new KZWEB2.UserGroupPermissions([livePermissions.ptz, groupPermissions.groupVideo]);
  const flags = internal.generateUserPermissions(group);
  // The flags are assigned after construction, so `ptz` holds although `base` is false. The group
  // permission has no flag and is gone from the list made afterwards.
  expect(flags).toMatchObject({ accessLevel: -1, livePermissions: { base: false, ptz: true } });
  expect(internal.generateGroupPermissions(flags).permissions).toEqual([livePermissions.ptz]);
});

test('a group is asked for one, any or all of several permissions', () => {
  const group = new KZWEB2.UserGroupPermissions([livePermissions.base, livePermissions.ptz]);
  const { base, ptz, maps } = livePermissions;
  expect([group.hasPermission(base), group.hasPermission(maps)]).toEqual([true, false]);
  expect([group.hasAnyPermissions([maps, base]), group.hasAnyPermissions([])]).toEqual([true, false]);
  // For an empty list, "any" is false and "all" is true.
  expect([group.hasAllPermissions([ptz, maps]), group.hasAllPermissions([])]).toEqual([false, true]);
});

test('a group has one priority of each kind', () => {
  const group = new KZWEB2.UserGroup();
  const { ptz, client } = KZWEB2.groupPriorityTypes;
  group.setPriority(ptz, 2);
  // The second call changes the existing entry instead of adding another.
  group.setPriority(ptz, 5);
  expect(group.priorities).toEqual([new KZWEB2.UserGroupPriority(ptz, 5)]);
  expect(group.getPriority(client)).toBeUndefined();
});

test('a group with an odd role has the rights that it names, and never counts as one that names none', () => {
  const group = readPermissions({ group: { role: 'chief', permissions: { user: 1 } } });
  // The level must not be `unknown`: `populateMissingPermissions` takes that for a group without a
  // report and would replace its areas.
  expect(group).toMatchObject({
    accessLevel: KZWEB2.accessLevelType.none,
    permissions: { permissions: [livePermissions.base] },
  });
});
