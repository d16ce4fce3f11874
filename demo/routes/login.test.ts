/*
 * Drives the log-in routes over HTTP, each test against a demo service of its own with the
 * recorders and version it needs. The cases follow a session from the proof that opens it, through
 * the answers that each version gives, to its end by log-out, restart or idle time. Counters and
 * switches on the service object show or change what HTTP answers alone do not tell.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startService } from '../testing/startService';

const refused = { success: false, errorText: 'Login failed.' };
const expired = { status: 403, body: { success: false, errorText: 'Session expired' } };

// Each row offers one kind of proof. The web service vouches only where a user is stored with the
// recorder: recorder 3 has one from the start, recorder 1 has none.
test.each<{ who: string; data: Record<string, string | number>; reply: object }>([
  {
    who: 'the operator',
    data: { s: 1, u: 'operator', p: 'pä ss&1' },
    reply: { sessionId: '0x1f', name: 'North Gate' },
  },
  { who: 'a wrong password', data: { s: 1, u: 'operator', p: 'pass1' }, reply: refused },
  { who: 'no password', data: { s: 1, u: 'operator' }, reply: refused },
  { who: 'an unknown user', data: { s: 1, u: 'nobody', p: '' }, reply: refused },
  { who: 'an unknown token', data: { s: 1, u: 'operator', token: 'LT-1' }, reply: refused },
  { who: 'the web service itself', data: { s: 3, auto_login: 'true' }, reply: { name: 'Old Mill' } },
  { who: 'the web service without credentials', data: { s: 1, auto_login: 'true' }, reply: refused },
])('$who at the door gets $reply', async ({ data, reply }) => {
  const { post } = await startService({ recorders: ['northGate', 'oldMill'] });
  expect((await post('login', data)).body).toMatchObject(reply);
});

// A token is also a proof that can be renewed: logging in with one brings another, even without
// save.
test('a log-in that is saved brings a token that opens the next one, for its own user and until it is revoked', async () => {
  const { service, post } = await startService({ recorders: ['northGate'] });
  const logIn = async (data: Record<string, string>) => {
    const { status, body } = await post('login', { s: 1, u: 'guard', ...data });
    return { status, body: body as { success: boolean; token: string } };
  };
  expect((await logIn({ p: 'door' })).body.token).toBeUndefined();
  const first = await logIn({ p: 'door', save: '1' });
  const second = await logIn({ token: first.body.token });
  expect(second.body.token).not.toBe(first.body.token);
  expect((await logIn({ token: second.body.token })).body.success).toBe(true);
  // The token is good, but it belongs to guard, so the name admin makes it worthless. The status
  // stays 200 because a token was sent.
  expect(await logIn({ u: 'admin', token: second.body.token })).toEqual({ status: 200, body: refused });
  // Four log-ins have succeeded so far: two by password and two by token. The refused one for
  // admin opened nothing.
  expect(service.openSessions(1)).toBe(4);

  service.revokeLoginTokens(1);
  expect(await logIn({ token: second.body.token })).toEqual({ status: 200, body: refused });
  // A wrong password is refused with 403, unlike the wrong token above.
  expect((await logIn({ p: 'wrong' })).status).toBe(403);
  // Revoking tokens ends no session that was opened with them.
  expect(service.openSessions(1)).toBe(4);
});

// Version 9.7 hands out a token and stores nothing with the recorder, so auto_login stays refused.
// Version 3.8 has no tokens and stores the user instead, after which anybody gets in; 0x11f is
// then the second session, after 0x1f.
test.each([
  { version: '9.7.0.0', opensToAll: false },
  { version: '3.8.0.0', opensToAll: true },
])('a log-in that is saved opens the recorder to everybody in version $version: $opensToAll', async (row) => {
  const { get, post } = await startService({ recorders: ['northGate'], version: row.version });
  await post('login', { s: 1, u: 'guard', p: 'door', save: '1' });
  expect((await get('getServerList')).body).toMatchObject({ list: [{ canAutoLogin: row.opensToAll }] });
  const { body } = await post('login', { s: 1, auto_login: 'true' });
  expect(body).toMatchObject(row.opensToAll ? { sessionId: '0x11f' } : refused);
});

// The bodies are compared in full, so a name or token in an answer of 3.8 would fail the test.
// Version 3.0 answers in plain text, even when it refuses.
test.each([
  { version: '3.0.0.0', p: 'door', body: '0x1f' },
  { version: '3.0.0.0', p: 'wrong', body: 'ERROR: LOGIN' },
  { version: '3.8.0.0', p: 'door', body: { sessionId: '0x1f' } },
  { version: '3.8.0.0', p: 'wrong', body: refused },
])('version $version answers the password "$p" with $body', async ({ version, p, body }) => {
  const { post } = await startService({ recorders: ['northGate'], version });
  expect((await post('login', { s: 1, u: 'guard', p })).body).toEqual(body);
});

test('a recorder is open to those who are logged in, and to everyone if it needs no log-in', async () => {
  const { get, logIn } = await startService({ recorders: ['northGate', 'warehouse'] });
  const s = await logIn(1, 'operator', 'pä ss&1');
  const Cameras = [{ id: '771' }, { p: 1, i: 2, d: 4 }];
  // The parameter s takes a session or, for a recorder without log-in such as 12, the id of the
  // recorder itself. The id 1 is not enough for a recorder that wants a log-in.
  expect((await get('getCameraList', { s })).body).toMatchObject({ Cameras });
  expect((await get('getCameraList', { s: 12 })).body).toMatchObject({ Cameras });
  expect(await get('getCameraList', { s: 1 })).toMatchObject(expired);
  expect(await get('getCameraList', { s: '0xffff' })).toMatchObject(expired);
  // One ended session is enough to refuse the whole request, though recorder 12 alone would be
  // answered.
  expect(await get('getViewList', { s: ['12', '0xffff'] })).toMatchObject(expired);
});

type Demo = Awaited<ReturnType<typeof startService>>;

// The idle case moves the clock one millisecond past five minutes (300,000 ms).
test.each<{ by: string; end: (demo: Demo, s: string) => unknown }>([
  { by: 'a log-out', end: ({ get }, s) => get('logout', { s }) },
  { by: 'the test', end: ({ service }, s) => service.endSession(s) },
  { by: 'a restart', end: ({ service }) => service.endSessions() },
  { by: 'five idle minutes', end: () => vi.setSystemTime(Date.now() + 300_001) },
])('a session that was ended by $by stays ended, and the next one is new', async ({ end }) => {
  // Only the date is faked. Timers stay real, as the requests to the service may need them to
  // finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  const demo = await startService({ recorders: ['northGate'] });
  const s = await demo.logIn(1, 'guard', 'door');
  await end(demo, s);
  // An ended session makes notify fail, while verify answers normally and reports it as not valid.
  expect(await demo.get('login', { s, action: 'notify' })).toMatchObject(expired);
  expect(await demo.get('login', { s, action: 'verify' })).toMatchObject({ body: { isValid: false } });
  expect(await demo.logIn(1, 'guard', 'door')).not.toBe(s);
  vi.useRealTimers();
});

test('sessions can be made to end sooner, and their checks to be refused', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Restores the clock even if an expectation fails, so that later tests do not inherit a faked
  // date.
  onTestFinished(() => void vi.useRealTimers());
  const { service, get, logIn } = await startService({ recorders: ['northGate'], sessionIdleTime: 1000 });
  service.refuseSessionChecks(true);
  const s = await logIn(1, 'guard', 'door');
  expect((await get('login', { s, action: 'verify' })).body).toMatchObject({ success: false });
  // Only verify heeds the switch; notify still looks the session up and finds it.
  expect((await get('login', { s, action: 'notify' })).body).toEqual({ success: true });
  vi.setSystemTime(Date.now() + 1001);
  expect(await get('login', { s, action: 'notify' })).toMatchObject(expired);
  expect((await get('eventMonitoring', { s })).body).toEqual({ success: true }); // not a word of its end
});
