/*
 * Pins down how a set of permission flags changes and answers, and how the numbers a recorder
 * grants turn into such flags. Two tests use `Permissions` alone; the last goes through
 * `ServerPermissions.fromServer`. Order counts throughout, since `toEqual` compares arrays by
 * position.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { flagsOf, Permission } from './Permission';
import { Permissions } from './Permissions';
import { ServerPermissions } from './ServerPermissions';

const { live, search, config, group } = Permission;

test('a set grows without doubles, in the order in which flags come', () => {
  const set = new Permissions([search.base]);
  // The other set holds `live.views` twice, as its constructor keeps doubles; `addPermission`
  // drops the second while merging.
  set.mergePermissions(new Permissions([live.views, search.base, live.views]));
  set.addPermission(live.views);
  set.removePermission(live.ptz);
  // Pushes onto a copy, so the set must stay unchanged.
  set.getPermissions().push(live.ptz);
  expect(set.getPermissions()).toEqual([search.base, live.views]);

  expect(set.hasAnyPermissions([live.ptz, live.views])).toBe(true);
  expect(set.hasAllPermissions([live.ptz, live.views])).toBe(false);
  // With no flags asked for, `some` gives false and `every` gives true.
  expect([set.hasAnyPermissions([]), set.hasAllPermissions([])]).toEqual([false, true]);
});

test('a set is full with every flag, and with none missing', () => {
  const set = new Permissions(flagsOf());
  expect(set.hasFullPermissions()).toBe(true);
  // Fullness goes by count: 31 of 32 flags remain.
  set.removePermission(config.caseAdmin);
  expect(set.hasFullPermissions()).toBe(false);
});

test('what a recorder grants is read by its meaning, and what nobody knows is left out', () => {
  const { livePermissions, configPermissions, groupPermissions } = KZWEB2.userPermissions;
  // 99 has no entry in the map and is filtered out; the other three keep this order.
  const granted = [groupPermissions.groupSerial, 99, configPermissions.viewAdmin, livePermissions.ptz];
  const service = new KZWEB2.Service('http://gate.example');
  service.slug = 'k3';
  const server = new KZWEB2.Server(service, 'Gate', '1', false);
  server.setPassthroughGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(granted)));

  const permissions = ServerPermissions.fromServer(server);
  expect(permissions.serverKey).toBe('k3/1/');
  expect(permissions.getPermissions()).toEqual([group.serial, config.viewAdmin, live.ptz]);
});
