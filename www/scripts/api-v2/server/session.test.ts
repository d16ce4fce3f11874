import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, ResponseStatus } = KZWEB2;
const generalFailure = new ResponseStatus(false, 'An error occurred.');

function serverOf(service: KZWEB2.Service, loginRequired: boolean, sessionId?: string): KZWEB2.Server {
  const details = new KZWEB2.ServerDetailInfo('10.0.0.9', 80, 'NVR-8', 'SN-1', '8.2.0', 12);
  const group = new KZWEB2.UserPermissions();
  return new KZWEB2.Server(service, 'Gate', '1', loginRequired, sessionId, 0, false, details, 'aa:bb', group);
}

test.each([
  { answer: 'a page', body: '<html></html>', loginRequired: false, status: new ResponseStatus(true) },
  { answer: 'an error', httpStatus: 500, loginRequired: true, status: generalFailure },
])('a log-out that gets $answer for a reply ends the session', async (given) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.logout, { status: given.httpStatus, body: given.body });
  const server = serverOf(service, given.loginRequired, '0x1f');
  server.username = 'operator';

  expect(await answerOf((callback) => server.logout(callback))).toEqual([given.status]);

  expect(await demo.requests(urls.logout)).toMatchObject([{ method: 'GET', query: [['s', '0x1f']] }]);
  expect(server).toMatchObject({ sessionId: '1', username: '', userPermissions: null, name: 'Gate' });
  expect(server.isLoggedIn()).toBe(false);
  // What a recorder tells only after a log-in is forgotten with it.
  const [version, days, macAddress] = given.loginRequired ? ['', 0, undefined] : ['8.2.0', 12, 'aa:bb'];
  expect(server.detailInfo).toEqual(
    new KZWEB2.ServerDetailInfo('10.0.0.9', 80, 'NVR-8', 'SN-1', version, days),
  );
  expect(server.macAddress).toBe(macAddress);
});

test.each([
  { httpStatus: 200, answer: new ResponseStatus(true) },
  { httpStatus: 204, answer: new ResponseStatus(false, '204 : No Content') },
  { httpStatus: 401, answer: new ResponseStatus(false, 'An error has occured.') },
])('a session ends with status $httpStatus, and the recorder stays as it is', async (given) => {
  const { demo, gate } = await startRecorders();
  await demo.answer(urls.logout, { status: given.httpStatus });
  expect(await answerOf((callback) => gate.endSession(callback))).toEqual([given.answer]);
  expect(gate.sessionId).toBe('0x1f');
});

test('the end of a search that has found nothing, and so has no session, gives up no question', async () => {
  const { demo, service, gate } = await startRecorders();
  await demo.hold(urls.getServerList);
  const listed = answerOf((callback) => service.getServers(callback));
  await expect.poll(() => demo.requests(urls.getServerList)).toHaveLength(1);
  const search = new KZWEB2.Search('', [new KZWEB2.Camera(gate, '1')]);
  expect(await answerOf((callback) => search.logout(callback))).toEqual([new ResponseStatus(true)]);
  await demo.release(urls.getServerList);
  const [{ success }] = await listed;
  expect(success).toBe(true);
  expect(await demo.requests(urls.logout)).toEqual([]);
});

test.each([
  { recorder: 'with a session', loginRequired: true, sessionId: '0x1f', sent: '0x1f' },
  { recorder: 'that needs no log-in', loginRequired: false, sessionId: undefined, sent: '1' },
])('a recorder $recorder is kept awake', async ({ loginRequired, sessionId, sent }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: { success: true } });
  const server = serverOf(service, loginRequired, sessionId);
  expect(await answerOf((callback) => server.notifyUse(callback))).toEqual([new ResponseStatus(true)]);
  expect(await demo.requests(urls.login)).toMatchObject([
    {
      method: 'GET',
      query: [
        ['s', sent],
        ['action', 'notify'],
      ],
    },
  ]);
});

test('a recorder that waits for a log-in has nothing to keep awake', async () => {
  const { demo, service } = await startRecorders();
  const server = serverOf(service, true);
  expect(await answerOf((callback) => server.notifyUse(callback))).toEqual([
    new ResponseStatus(false, 'Non-logged in servers do not need notification.'),
  ]);
  expect(await demo.requests()).toEqual([]);
});

test.each([
  { reply: { success: true, isValid: true }, answer: [new ResponseStatus(true), true] },
  { reply: { success: true, isValid: false }, answer: [new ResponseStatus(true), false] },
  { reply: { success: true }, answer: [new ResponseStatus(true), true] },
  { reply: { success: false, errorText: 'Ended' }, answer: [new ResponseStatus(false, 'Ended')] },
  { reply: {}, answer: [generalFailure] },
])('a session check that is answered by $reply', async ({ reply, answer }) => {
  const { demo, service } = await startRecorders();
  await demo.answer(urls.login, { body: reply });
  const server = serverOf(service, true, '0x1f');
  expect(await answerOf((callback) => server.checkSession(callback))).toEqual(answer);
});
