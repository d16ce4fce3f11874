import { askAs } from '@brinmoor/chain/wish';
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';
import { isRefusal } from '../request/answers';

const { urls, serverLoginError, userPermissions } = KZWEB2;
const { livePermissions, groupPermissions } = userPermissions;

const fullReply = {
  success: true,
  sessionId: '0x1f',
  name: 'North Gate',
  token: 'LT-1',
  address: '10.0.0.11',
  port: 22609,
  model: 'NVR-8',
  serial: 'SN-1001',
  version: '8.2.0',
  daysRecordedVideo: 12,
  licenseInfo: { macAddress: '00:11:22:33:44:55' },
  group: {
    name: 'Operators',
    role: 6,
    permissions: { user: 1057, admin: 0, group: 1 },
    priorities: [{ priority: 1, value: 3 }],
    guid: null,
    cameras: [771],
    audios: [],
    serials: [],
    softTriggers: [],
  },
};

/** A recorder that an earlier log-in is still open on. */
function loggedInServer(service: KZWEB2.Service): KZWEB2.Server {
  const details = new KZWEB2.ServerDetailInfo('10.0.0.9', 80);
  const server = new KZWEB2.Server(service, 'Gate', '1', true, '0x1e', 0, false, details, 'aa:bb');
  server.username = 'guard';
  return server;
}

const logIn = (server: KZWEB2.Server) =>
  answerOf((callback) => server.login(callback, 'operator', 'pä ss&1'));

test('a log-in takes over everything the recorder tells', async () => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: fullReply });
  const server = loggedInServer(service);

  const [status, loggedIn, token] = await logIn(server);

  expect(status).toEqual(new KZWEB2.ResponseStatus(true));
  expect(loggedIn).toBe(server);
  expect(token).toBe('LT-1');
  expect(server).toMatchObject({
    sessionId: '0x1f',
    username: 'operator',
    name: 'North Gate',
    macAddress: '00:11:22:33:44:55',
    userPermissions: { accessLevel: 6, livePermissions: { base: true, ptz: true, maps: false } },
  });
  expect(server.detailInfo).toEqual(
    new KZWEB2.ServerDetailInfo('10.0.0.11', 22609, 'NVR-8', 'SN-1001', '8.2.0', 12),
  );
  expect(server.getCurrentGroup()).toEqual(
    new KZWEB2.UserGroup(
      'Operators',
      6,
      new KZWEB2.UserGroupPermissions([
        livePermissions.base,
        livePermissions.ptz,
        livePermissions.cameras,
        groupPermissions.groupVideo,
      ]),
      [new KZWEB2.UserGroupPriority(1, 3)],
      null,
      new KZWEB2.CustomGroupPermissions([771]),
    ),
  );
});

test('a recorder without groups reports flags; they make up a nameless group', async () => {
  const { demo, service } = await startRecorders();
  const user_permissions = { accessLevel: 7, live: true, ptz: true };
  await demo.answer(urls.login, { body: { ...fullReply, group: null, user_permissions } });
  const server = loggedInServer(service);
  await logIn(server);
  expect(server.userPermissions).toMatchObject({ accessLevel: 7, livePermissions: { ptz: true } });
  expect(server.userGroup).toEqual(
    new KZWEB2.UserGroup(
      '',
      -1,
      new KZWEB2.UserGroupPermissions([livePermissions.base, livePermissions.ptz]),
    ),
  );
});

test.each([
  { reply: 'a bare text', body: '0x1f', sessionId: '0x1f' },
  {
    reply: 'digits that no number can hold',
    body: '12345678901234567890\n',
    sessionId: '12345678901234567890',
  },
  { reply: 'a JSON text', body: '"0x1f"', sessionId: '0x1f' },
  { reply: 'a record with nothing else', body: { sessionId: '0x1f' }, sessionId: '0x1f' },
])('a session that comes as $reply changes only session and user name', async ({ body, sessionId }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body });
  const server = loggedInServer(service);
  const [status, , token] = await logIn(server);
  expect(status).toMatchObject({ success: true });
  expect(token).toBeUndefined();
  expect(server).toMatchObject({ sessionId, username: 'operator', name: 'Gate', macAddress: 'aa:bb' });
  expect(server.detailInfo?.address).toBe('10.0.0.9');
});

const wrongPassword = {
  errorText: 'Incorrect Username/Password.',
  errorCode: serverLoginError.invalidCredentials,
};
const presumed = { ...wrongPassword, isPresumed: true };
const generalError = { errorText: 'An error occurred.', errorCode: 0 };

test.each([
  { reply: 'status 403', answer: { status: 403 }, reported: wrongPassword },
  { reply: 'an empty body', answer: { body: '' }, reported: presumed },
  {
    reply: 'the log-in page',
    answer: { body: '<html><body class="a"></body></html>' },
    reported: presumed,
  },
  { reply: 'the old failure text', answer: { body: KZWEB2.errors.login }, reported: wrongPassword },
  { reply: 'cut-off JSON', answer: { body: '{"sessionId":"0x1' }, reported: presumed },
  {
    reply: 'the failure text of JSON replies',
    answer: { body: { success: false, errorText: KZWEB2.errors.jsonLoginFailed } },
    reported: wrongPassword,
  },
  {
    reply: 'a refusal for another reason',
    answer: { body: { success: false, errorText: 'Too many users', sessionId: '0x1f' } },
    reported: { errorText: 'Too many users', errorCode: 0 },
  },
  {
    reply: 'a success without a session',
    answer: { body: { success: true, name: 'X' } },
    reported: generalError,
  },
  { reply: 'null', answer: { body: null }, reported: generalError },
  {
    reply: 'status 500',
    answer: { status: 500 },
    reported: { errorText: 'Internal Server Error.', errorCode: 0 },
  },
  { reply: 'status 404', answer: { status: 404, body: '0x1f' }, reported: generalError },
  { reply: 'no reply', answer: { fault: 'drop' as const }, reported: generalError },
])('$reply is no log-in and leaves the recorder as it was', async ({ answer, reported }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, answer);
  const server = loggedInServer(service);
  const before = { ...server };
  const [status, loggedIn] = await logIn(server);
  expect(status).toEqual({ success: false, ...reported });
  expect(loggedIn).toBe(server);
  expect({ ...server }).toEqual(before);
});

test('each kind of log-in sends its own fields, with the id of the recorder and never its session', async () => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: fullReply });
  const server = loggedInServer(service);
  server.canAutoLogin = true;

  await answerOf((callback) => server.login(callback, 'operator', 'pä ss&1', true));
  await answerOf((callback) => server.loginToken(callback, 'operator', 'LT-0'));
  expect(server.username).toBe('operator');
  await answerOf((callback) => server.loginStoredCredentials(callback));
  expect(server.username).toBe('');

  const sent = await demo.requests(urls.login);
  expect(sent.map(({ form }) => Object.fromEntries(form))).toEqual([
    { u: 'operator', p: 'pä ss&1', l: '1', s: '1', output: 'json', responseVersion: '2', save: '1' },
    { u: 'operator', token: 'LT-0', s: '1' },
    { s: '1', auto_login: 'true', output: 'json' },
  ]);
});

test('no kind of log-in is sent when nobody wants it any more by its turn', async () => {
  const { demo, service } = await startRecorders();
  const server = loggedInServer(service);
  server.canAutoLogin = true;
  const logIns: ((callback: KZWEB2.LoginCallback) => void)[] = [
    (callback) => server.login(callback, 'operator', 'pass'),
    (callback) => server.loginToken(callback, 'operator', 'LT-0'),
    (callback) => server.loginStoredCredentials(callback),
  ];
  for (const logIn of logIns)
    await answerOf((callback) => askAs({ isWanted: () => false }, () => logIn(callback)));
  expect(await demo.requests(urls.login)).toEqual([]);
});

test('credentials that the web service does not hold are not asked for', async () => {
  const { demo, service } = await startRecorders();
  const server = loggedInServer(service);
  const answer = await answerOf((callback) => server.loginStoredCredentials(callback));
  expect(answer).toEqual([new KZWEB2.ResponseStatus(false, 'No stored credentials available.'), server]);
  expect(await demo.requests()).toEqual([]);
});

const no = { success: false, errorText: 'Invalid user name or password.' };

test.each([
  { reply: 'a "no" in words of its own', answer: { body: no }, isRefused: true },
  { reply: 'status 403', answer: { status: 403 }, isRefused: true },
  { reply: 'a "no" with status 400', answer: { status: 400, body: no }, isRefused: true },
  { reply: 'a web service without its own log-in', answer: { status: 401, body: no }, isRefused: false },
  { reply: 'a server error', answer: { status: 500, body: no }, isRefused: false },
  { reply: 'a page', answer: { body: '<html><body></body></html>' }, isRefused: false },
  { reply: 'the page of a proxy', answer: { status: 404, body: '<html></html>' }, isRefused: false },
  { reply: 'a proxy that refuses everything', path: '*', answer: { status: 403 }, isRefused: false },
  { reply: 'no reply', answer: { fault: 'drop' as const }, isRefused: false },
])('$reply refuses every kind of log-in, and a session: $isRefused', async ({ path, answer, isRefused }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(path ?? urls.login, answer);
  const server = loggedInServer(service);
  server.canAutoLogin = true;
  const statuses = [
    await logIn(server),
    await answerOf((callback) => server.loginToken(callback, 'operator', 'LT-0')),
    await answerOf((callback) => server.loginStoredCredentials(callback)),
    await answerOf((callback) => server.checkSession(callback)),
  ].map(([status]) => isRefusal(status));
  expect(statuses).toEqual(Array(4).fill(isRefused));
});

test('a refusal from an address that the web service has left meanwhile says nothing', async () => {
  const proxy = await startDemo();
  const { demo, service } = await startRecorders();
  await proxy.answer('*', { status: 403 });
  await proxy.hold(urls.login);
  const server = new KZWEB2.Server(service, 'North Gate', '1');
  service.setUrl(proxy.url);
  const answers = Promise.all([logIn(server), answerOf((callback) => server.checkSession(callback))]);
  await expect.poll(() => proxy.requests(urls.login)).toHaveLength(2);
  service.setUrl(demo.url);
  await proxy.release(urls.login);
  expect((await answers).map(([status]) => isRefusal(status))).toEqual([false, false]);
});

test('a token is refused in the words of the recorder, if it has any', async () => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: { success: false, errorText: 'Token expired' } }, { status: 403 });
  const server = loggedInServer(service);
  for (const errorText of ['Token expired', KZWEB2.errors.jsonLoginFailed]) {
    const [status] = await answerOf((callback) => server.loginToken(callback, 'operator', 'LT-0'));
    expect(status).toEqual(new KZWEB2.ResponseStatus(false, errorText));
  }
  expect(server.sessionId).toBe('0x1e');
});

test('a log-in that is answered between a log-out and its answer has failed, also where another one held', async () => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: fullReply });
  await demo.hold(urls.logout);
  const server = loggedInServer(service);
  const answered = logIn(server);
  server.logout();
  expect(await answered).toMatchObject([{ success: false }, server]);
  await expect
    .poll(() => demo.requests(urls.logout))
    .toMatchObject([{ query: [['s', '0x1e']] }, { query: [['s', '0x1f']] }]);
  await demo.release(urls.logout);
  await expect.poll(() => server.isLoggedIn()).toBe(false);
});

test.each([
  {
    meanwhile: 'a log-out',
    act: (server: KZWEB2.Server) => server.forgetLogin(),
    answer: { success: false },
    after: { sessionId: '1', username: '', userPermissions: null },
  },
  {
    meanwhile: 'another log-in',
    act: (server: KZWEB2.Server) => answerOf((callback) => server.login(callback, 'guard', 'door')),
    answer: { success: true },
    after: { sessionId: '0x2f', username: 'guard' },
  },
])('a log-in that is answered only after $meanwhile opens nothing', async ({ act, answer, after }) => {
  const slow = await startDemo({ recorders: ['northGate'] });
  const { demo, service } = await startRecorders();
  await slow.hold(urls.login);
  await demo.answer(urls.login, { body: { ...fullReply, sessionId: '0x2f' } });
  const server = new KZWEB2.Server(service, 'North Gate', '1');
  service.setUrl(slow.url);
  const answered = logIn(server);
  await expect.poll(() => slow.requests(urls.login)).toHaveLength(1);
  service.setUrl(demo.url);
  await act(server);

  await slow.release(urls.login);
  expect(await answered).toMatchObject([answer, server]);
  expect(server).toMatchObject(after);
  await expect.poll(() => demo.requests(urls.logout)).toMatchObject([{ query: [['s', '0x1f']] }]);
});
