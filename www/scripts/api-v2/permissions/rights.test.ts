/*
 * Pins down what `rightsOf` grants in each state of log-in, and what it keeps of the permissions a
 * recorder has told. The first tests put permissions on a `Server` built by hand and read the
 * rights back, while the last takes its recorder from a demo web service. Areas without a level
 * are the recurring case: they count only where the recorder is open to all.
 */
import { expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';
import { rightsOf } from './rights';

const service = new KZWEB2.Service('http://recorder.test/');

test.each([
  { title: 'logged in', loginRequired: true, session: '0x1f', allows: true },
  { title: 'locked', loginRequired: true, session: '1', allows: false },
  { title: 'open to all', loginRequired: false, session: '1', allows: true },
])(
  'that a recorder allows everything is $allows where it is $title and tells nothing',
  ({ loginRequired, session, allows }) => {
    const server = new KZWEB2.Server(service, 'Gate', '1', loginRequired, session);
    // The one flag told is the opposite of what is expected. A locked recorder tells live as true,
    // yet all 24 flags must come out false, since without a level both areas are filled in anew.
    server.userPermissions = new KZWEB2.UserPermissions(new KZWEB2.LiveUserPermissions(!allows));
    const { permissions, group } = rightsOf(server);
    const areas = [permissions.livePermissions, permissions.searchPermissions];
    expect(new Set(areas.flatMap((area) => Object.values(area ?? {})))).toEqual(new Set([allows]));
    expect(permissions.configPermissions).toBeUndefined();
    expect(group.hasPermission(KZWEB2.userPermissions.livePermissions.ptz)).toBe(allows);
  },
);

test('permissions that a recorder reports stay, and only a missing area is filled in', () => {
  const server = new KZWEB2.Server(service, 'Gate', '1', true, '0x1f');
  const live = new KZWEB2.LiveUserPermissions(true);
  server.userPermissions = new KZWEB2.UserPermissions(
    live,
    undefined,
    undefined,
    KZWEB2.accessLevelType.liveOnly,
  );
  const { permissions } = rightsOf(server);
  // The level is known here, so the live area stays the very same object, and only the search area
  // is made up.
  expect(permissions.livePermissions).toBe(live);
  expect(permissions.searchPermissions?.exportVideo).toBe(true);
});

test('a search on a recorder that is open to all allows no more than the recorder, which names no level', () => {
  const server = new KZWEB2.Server(service, 'Gate', '1', false);
  const areas = [new KZWEB2.LiveUserPermissions(true), new KZWEB2.SearchUserPermissions(true)] as const;
  server.setPassthroughGroup(new KZWEB2.UserPermissions(...areas));
  const [own, searched] = [server, server.withSession('S9')].map((each) => rightsOf(each).permissions);
  // Were the session S9 taken for a log-in, the missing level would discard both areas, and
  // `exportVideo` would be filled in as true.
  expect(searched).toEqual(own);
  expect(searched?.searchPermissions?.exportVideo).toBe(false);
});

test('what a recorder tells of its administration stays, also where it names no level of the user', () => {
  const server = new KZWEB2.Server(service, 'Gate', '1', true, '0x1f');
  // No level is named, so `live` is dropped, but the administration is carried over into the
  // permissions and the group made from them.
  const told = { user_permissions: { live: true }, admin_access_permissions: { users: true } };
  server.setUserGroup(KZWEB2.util.processServerPermissions(told));
  const { permissions, group } = rightsOf(server);
  expect(permissions.configPermissions).toMatchObject({ userAdmin: true, viewAdmin: false });
  const { userAdmin } = KZWEB2.userPermissions.configPermissions;
  expect(group.hasPermission(userAdmin)).toBe(true);
});

test('a recorder that is open to all and reports no permissions grants them also after its list has come anew', async () => {
  const { url } = await startDemo({ recorders: ['campus'] });
  const asked = new KZWEB2.Service(url);
  // The second round asks the same service again, which already has the recorders of the first.
  for (const _time of ['first', 'second']) {
    const [campus] = await new Promise<KZWEB2.Server[]>((resolve) =>
      asked.getServers((_status, servers = []) => resolve(servers)),
    );
    expect(campus && rightsOf(campus).permissions).toMatchObject({
      livePermissions: { cameras: true },
      searchPermissions: { cameras: true },
    });
  }
});
