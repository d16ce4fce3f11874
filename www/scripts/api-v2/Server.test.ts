/*
 * Checks which permissions a recorder reports, with and without a log-in, and when its calls need
 * the resource key. The same rights are given once as a group and once as flags, and each form has
 * to yield the other.
 */
import { expect, test } from 'vitest';
import * as KZWEB2 from '.';

const { base, ptz } = KZWEB2.userPermissions.livePermissions;
const { liveOnly } = KZWEB2.accessLevelType;
const service = new KZWEB2.Service('https://video.example.test');
const list = new KZWEB2.UserGroupPermissions([base, ptz]);
const flags = new KZWEB2.UserPermissions(
  new KZWEB2.LiveUserPermissions(true, false, false, false, false, true),
  new KZWEB2.SearchUserPermissions(),
  new KZWEB2.ConfigUserPermissions(),
  liveOnly,
);

test.each([
  { form: 'a group', given: new KZWEB2.UserGroup('', liveOnly, list) },
  { form: 'flags', given: flags },
])('permissions given as $form are there in both forms, for whoever is using the recorder', ({ given }) => {
  const user = new KZWEB2.UserGroup('Users');
  // The session 0x1f differs from the id 1, so the recorder counts as logged in and the user's
  // group applies.
  const server = new KZWEB2.Server(service, '', '1', true, '0x1f', 0, false, null, undefined, user, given);
  expect(server.getCurrentGroup()).toBe(user);
  expect(server.getCurrentPermissions()).toMatchObject({ livePermissions: { base: false } });

  // A session equal to the id means that no log-in holds, so the passthrough rights take over.
  server.sessionId = server.id;
  expect(server.getCurrentGroup()).toEqual(new KZWEB2.UserGroup('', liveOnly, list));
  expect(server.getCurrentPermissions()).toEqual(flags);
  // The copy's session differs from its id, so it reads the user's rights; these must be the ones
  // in force at the time of copying.
  const session = server.withSession('search 7');
  expect(session.getCurrentGroup()).toBe(server.getCurrentGroup());
  expect(session.getCurrentPermissions()).toBe(server.getCurrentPermissions());
});

test('a recorder that reported no permissions grants none', () => {
  const server = new KZWEB2.Server(service);
  expect(server.getCurrentPermissions()).toBeNull();
  expect(server.getCurrentGroupPermissions().permissions).toEqual([]);
});

// A recorder that requires a log-in never needs the key. Otherwise either a demand by the service
// or a foreign origin is enough.
test.each([
  { loginRequired: true, csrf: true, ignoreXss: false, key: false },
  { loginRequired: false, csrf: true, ignoreXss: true, key: true },
  { loginRequired: false, csrf: undefined, ignoreXss: false, key: true },
  { loginRequired: false, csrf: undefined, ignoreXss: true, key: false },
])(
  'the resource key is needed: $key, when log-in is $loginRequired, demanded $csrf, same site $ignoreXss',
  (given) => {
    const site = Object.assign(new KZWEB2.Service('https://video.example.test'), given);
    expect(new KZWEB2.Server(site, '', '1', given.loginRequired).requiresResourceKey()).toBe(given.key);
  },
);
