/*
 * Checks what is decided for a recorder that leaves out permissions: its users get everything once
 * logged in, and others get everything only where no login is required. Servers made by hand cover
 * the rules for missing and reported areas; a demo recorder then shows that the decision outlasts
 * a renewed list.
 */
import { expect, test } from 'vitest';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';
import { listServers } from './listServers';
import { populateMissingPermissions } from './populateMissingPermissions';

const service = new KZWEB2.Service('http://recorder.test/');

/** The values that the flags of both areas have. */
const flagsOf = ({ userPermissions: user, passthroughPermissions: others }: KZWEB2.Server) =>
  [user, others].map((permissions) => {
    const areas = [permissions?.livePermissions, permissions?.searchPermissions];
    // The set keeps each value once, so `[true]` means that no flag is false, and a mixture would
    // show both values.
    return [...new Set(areas.flatMap((area) => Object.values(area ?? {})))];
  });

test.each([
  { title: 'logged in', loginRequired: true, session: '0x1f', user: true, passthrough: false },
  { title: 'not logged in', loginRequired: true, session: '1', user: false, passthrough: false },
  { title: 'open to all', loginRequired: false, session: '1', user: false, passthrough: true },
])(
  'a recorder that is $title and reports no permissions grants its users $user and others $passthrough',
  ({ loginRequired, session, user, passthrough }) => {
    const server = new KZWEB2.Server(service, 'Gate', '1', loginRequired, session);
    // Without an access level this live area must not count. Its `base` is the opposite of the
    // expected value, so keeping it would show in the result.
    server.userPermissions = new KZWEB2.UserPermissions(new KZWEB2.LiveUserPermissions(!user));
    populateMissingPermissions(server);
    expect(flagsOf(server)).toEqual([[user], [passthrough]]);
    expect(server.userPermissions?.configPermissions).toBeUndefined();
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
  populateMissingPermissions(server);
  // The access level marks the report as real, so the very same live object has to remain. The
  // missing search area is granted even at `liveOnly`, as the recorder itself refuses what is not
  // allowed.
  expect(server.userPermissions.livePermissions).toBe(live);
  expect(server.userPermissions.searchPermissions?.exportVideo).toBe(true);
});

test('what a recorder tells of its administration stays, also where it names no level of the user', () => {
  const server = new KZWEB2.Server(service, 'Gate', '1', true, '0x1f');
  // No `accessLevel` is told, so the live area is decided anew, while the administration is
  // carried over into the new permissions and the group made from them.
  const told = { user_permissions: { live: true }, admin_access_permissions: { users: true } };
  server.setUserGroup(KZWEB2.util.processServerPermissions(told));
  populateMissingPermissions(server);
  expect(server.userPermissions?.configPermissions).toMatchObject({ userAdmin: true, viewAdmin: false });
  const { userAdmin } = KZWEB2.userPermissions.configPermissions;
  expect(server.getCurrentGroupPermissions().hasPermission(userAdmin)).toBe(true);
});

test('a recorder that is open to all and reports no permissions grants them also after its list has come anew', async () => {
  const { url } = await startDemo({ recorders: ['campus'] });
  const asked = new KZWEB2.Service(url);
  const ofTopics: typeof listServers = (from, hear) => from.getServers(hear); // they ask for the list by themselves
  // The requests run one after another on the same service. The last one skips `listServers` and
  // with it the filling in, yet the grants must still be there.
  for (const ask of [listServers, listServers, ofTopics]) {
    const [campus] = await new Promise<KZWEB2.Server[]>((resolve) =>
      ask(asked, (_status, servers = []) => resolve(servers)),
    );
    expect(campus?.getCurrentPermissions()).toMatchObject({
      livePermissions: { cameras: true },
      searchPermissions: { cameras: true },
    });
  }
});
