import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { ResponseStatus } = KZWEB2;
const done = new ResponseStatus(true);

test('an administrator adds a user, who logs in, comes back with the token, and leaves', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  const [, [server] = []] = await answerOf<[KZWEB2.ResponseStatus, KZWEB2.Server[]?]>((callback) =>
    service.getServers(callback),
  );
  if (!server) throw new Error('The web service has no recorder.');
  const logIn = (name: string, password: string) =>
    answerOf<[KZWEB2.ResponseStatus, KZWEB2.Server, string?]>((callback) =>
      server.login(callback, name, password, true),
    );

  expect((await logIn('admin', 'gate'))[0]).toEqual(done);
  const group = new KZWEB2.UserGroup(
    'Night shift',
    KZWEB2.accessLevelType.none,
    new KZWEB2.UserGroupPermissions([KZWEB2.userPermissions.livePermissions.base]),
  );
  const user = new KZWEB2.User(server, 'kim', group.name);
  const [added] = await answerOf((callback) => server.addUser(callback, group, user, 'ü+ &=1'));
  expect(added).toEqual(done);

  const [welcome, , token = ''] = await logIn('kim', 'ü+ &=1');
  expect(welcome).toEqual(done);
  expect(server.userGroup).toMatchObject({ name: 'Night shift', permissions: group.permissions });

  const session = server.sessionId;
  await answerOf((callback) => server.logout(callback));
  const ended = new KZWEB2.Server(service, '', server.id, true, session);
  expect(await answerOf((callback) => ended.checkSession(callback))).toEqual([done, false]);

  expect((await answerOf((callback) => server.loginToken(callback, 'kim', token)))[0]).toEqual(done);
  expect(await answerOf((callback) => server.checkSession(callback))).toEqual([done, true]);
});
