/*
 * Connects demo systems through connectSystem, bringUp and checkSession, and judges the outcome by
 * the progress of a system, the open dialogs and the log-in requests that the demo has counted.
 * Other windows are played by publishing the choices that they would have stored. The state, the
 * bus and the listeners set up at the top are shared by all tests here, so a test that counts
 * requests after an earlier log-in has the demo forget them first.
 */
import { hurry } from '@brinmoor/chain';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { urls } from '../../api-v2/head/urls';
import { addSystem } from '../address/testing/addSystem';
import { publish } from '../core/bus';
import { maximumEnabledServers } from '../core/limits';
import type { SystemRecord } from '../core/records';
import { getLoadedSystems } from '../state/queries';
import { state } from '../state/state';
import { bringUp, connectSystem, logInGuests, progressOf, reconnectSystems } from './connectSystem';
import { checkSession } from './keepAlive';
import { LoginCredentialsDialog } from './LoginCredentialsDialog';
import { findProof, logIn } from './logIn';
import { logOut } from './logOut';
import { StateManager } from './StateManager';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();
reconnectSystems();

/** As another window tells of it. */
function storeLogin({ server: { id } }: SystemRecord, login?: { username: string; token: string }): void {
  const { localStorageInfo } = state;
  // Without a login the tokens stay and only the list of enabled systems is emptied, as when
  // another window has disconnected the system. With one, it becomes the sole entry of both lists.
  const token = login ? [{ serverId: id, ...login }] : localStorageInfo.token;
  publish('retrieveLocalStorage', { ...localStorageInfo, token, enabled: login ? [id] : [] });
}

const dialogs = () => document.querySelectorAll('dialog[open]').length;

test('a password that is typed in one window ends the question in another, and a refused token is sent once', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['northGate'] });
  new LoginCredentialsDialog({ node: document.body.appendChild(document.createElement('div')) });
  const takeToken = (token: string) => storeLogin(first, { username: 'operator', token });

  await logIn(first, { by: 'password', username: 'operator', password: 'pä ss&1' });
  // Kept because logging out and the made-up token below take its place, while the end of the test
  // needs one that the demo accepts.
  const given = state.localStorageInfo.token[0]?.token ?? '';
  logOut(first);
  // The log-in by password must not count: the single request expected below is the one with the
  // refused token.
  await demo.forgetRequests();
  takeToken('revoked');
  connectSystem(first);
  await expect.poll(dialogs).toBe(1);
  // The same token comes once more, and then a start is tried. Neither may send it again or close
  // the question, so there is still one dialog and one request.
  takeToken('revoked');
  bringUp(first, 'start');
  expect(dialogs()).toBe(1);
  expect(await demo.requests(urls.login)).toHaveLength(1);

  takeToken(given);
  // Checked without polling: the question has to go as soon as a different token is heard of, not
  // only when the log-in has succeeded.
  expect(dialogs()).toBe(0);
  await expect.poll(() => first.loaded).toBe(true);
});

test('a window keeps the user who has logged in there, also where another window has somebody else or has disconnected', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['northGate'] });
  // Lists the user names in the order of the log-ins. A request without the field u adds nothing.
  const usersSince = async () =>
    (await demo.requests(urls.login)).flatMap(({ form }) => new Map(form).get('u') ?? []);
  await logIn(first, { by: 'password', username: 'operator', password: 'pä ss&1' });
  await demo.forgetRequests();
  // From here on the stored entry names the guard, while this window is still logged in as the
  // operator.
  storeLogin(first, { username: 'guard', token: 'of another user' });
  await demo.endSession(first.server.sessionId);
  await checkSession(first);
  await expect.poll(() => first.loaded).toBe(true);
  // The new log-in as operator must not overwrite what the other window has stored.
  expect(state.localStorageInfo.token).toMatchObject([{ username: 'guard' }]);
  // Now the system is no longer among the enabled ones either, and the window still has to return
  // after its session ends.
  storeLogin(first);
  await demo.endSession(first.server.sessionId);
  await checkSession(first);
  await expect.poll(() => first.loaded).toBe(true);
  // One log-in for each of the two ended sessions, neither of them as guard.
  expect(await usersSince()).toEqual(['operator', 'operator']);
});

test('a web service that keeps the passwords itself is given one once, and not again with each new session', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['northGate'], version: '3.8.0.0' });
  await logIn(first, { by: 'password', username: 'operator', password: 'pä ss&1' });
  await demo.endSession(first.server.sessionId);
  await checkSession(first);
  await expect.poll(() => first.loaded).toBe(true);
  // Only log-ins that carry a password, in the field p, are compared.
  const logins = (await demo.requests(urls.login))
    .map(({ form }) => new Map(form))
    .filter((form) => form.has('p'));
  // Two are expected: the one by the user asks for the password to be saved, and the one after the
  // ended session has no such field, for which a Map gives undefined.
  expect(logins.map((form) => form.get('save'))).toEqual(['1', undefined]);
});

test('who got into an open system as a guest goes on as themselves once the vault has opened', async () => {
  const { first } = await startDemoSystems({ recorders: ['depot'] });
  await logIn(first, { by: 'password', username: 'admin', password: 'harbour' });
  const given = state.localStorageInfo.token[0]?.token ?? '';
  logOut(first);
  // With no token left, bringUp can only enter as a guest, which shows in the empty user name.
  state.localStorageInfo.token.length = 0;
  bringUp(first, 'screen');
  await expect.poll(() => first.loaded).toBe(true);
  expect(first.server.username).toBe('');
  // The same order as when the vault opens: the choices are restored first, and only then are
  // guests logged in, since the token has to be in the state by that time.
  storeLogin(first, { username: 'admin', token: given });
  logInGuests();
  await expect.poll(() => first.server.username).toBe('admin');
});

// Each row has a stored token. What differs is whether the system is still enabled and whether it
// requires a log-in; the proof expected in by is the one for an address, while a press of the user
// gets the token in every row.
test.each([
  { what: 'what was disconnected wants its password again', isEnabled: false, by: undefined },
  { what: 'what is kept connected uses its log-in', isEnabled: true, by: 'token' },
  { what: 'what is open to all needs none', isEnabled: false, isOpen: true, by: 'nothing' },
])('an address brings nobody in with the log-in of somebody else: $what', ({ isEnabled, isOpen, by }) => {
  const system = addSystem('1', { progress: 'idle' });
  system.server.loginRequired = !isOpen;
  storeLogin(system, { username: 'operator', token: 'stored' });
  // Takes the system out of the enabled ones but leaves its token, so that a missing proof can't
  // be put down to a missing entry.
  if (!isEnabled) storeLogin(system);
  expect(findProof(system, 'screen')?.by).toBe(by);
  expect(findProof(system, 'user')?.by).toBe('token');
});

test('a kept log-in that was refused is sent again when the user connects the system, and not by itself', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['oldMill'] });
  await demo.answer(urls.login, { body: { success: false, errorText: 'The account is locked.' } });
  const countLogins = async () => (await demo.requests(urls.login)).length;
  connectSystem(first);
  await expect.poll(() => progressOf(first)).toBe('asking');
  // A start while the question is open changes nothing: the count stays at 1, and only the next
  // connectSystem raises it to 2.
  bringUp(first, 'start');
  expect(progressOf(first)).toBe('asking');
  expect(await countLogins()).toBe(1);
  connectSystem(first);
  await expect.poll(() => progressOf(first)).toBe('asking');
  expect(await countLogins()).toBe(2);

  await page.getByRole('button', { name: 'Cancel' }).click();
  // From here the demo answers log-ins as usual, so the same kept log-in succeeds without a
  // password being typed.
  await demo.release(urls.login);
  connectSystem(first);
  await expect.poll(() => first.loaded).toBe(true);
});

test('a system that was off, and has refused its log-in for that, is connected once it is back', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['oldMill'] });
  const all = { path: '*', recorder: first.server.id };
  await demo.answer(all, { body: { success: false, errorText: 'The recorder is off.' } });
  connectSystem(first);
  await expect.poll(() => progressOf(first)).toBe('asking');
  // Waits for a request beyond the refused log-in while the recorder is still off, so that the
  // recovery below starts from a system known to be failing.
  await expect.poll(() => demo.requests(urls.getCameraList)).toHaveLength(1);
  await demo.release(all);
  await expect
    .poll(() => {
      // Repeated at every poll, since a new wait may have begun after the previous call.
      hurry();
      return first.loaded;
    })
    .toBe(true);
});

test('nobody is asked for a password of a system that the web service has no more', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['oldMill'] });
  // The page still lists the system, so it learns of the removal only by connecting. The progress
  // then has to be failed and not asking, which would stand for a question.
  await demo.removeRecorder(Number(first.server.id));
  connectSystem(first);
  await expect.poll(() => progressOf(first)).toBe('failed');
});

test('a system that restarts keeps its place among those that are logged in by themselves', async () => {
  // One more than the limit: with 15 allowed, 16 systems are started, and the last brings up the
  // message that is closed below.
  const { demo } = await startDemoSystems({ recorders: Array(maximumEnabledServers + 1).fill('oldMill') });
  for (const { instance } of state.serversInfo) connectSystem(instance);
  await expect.element(page.getByText('Maximum servers enabled is 15, please disable')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect.poll(getLoadedSystems).toHaveLength(maximumEnabledServers);
  const connected = getLoadedSystems();
  const [restarted] = connected;
  if (!restarted) throw new Error('No system is connected.');

  const { id, sessionId } = restarted.server;
  await demo.refuseLogins(id, 500);
  await demo.endSession(sessionId);
  await checkSession(restarted);
  // Leaves only the attempts made from here on to be counted, so more than two of them means that
  // the log-in is being repeated.
  await demo.forgetRequests();
  const countLogins = async () => {
    hurry();
    return (await demo.requests(urls.login)).length;
  };
  await expect.poll(countLogins).toBeGreaterThan(2);
  // The other 14 stay in their order, and the system that was turned away at the limit doesn't
  // move up into the gap.
  expect(getLoadedSystems()).toEqual(connected.slice(1));

  await demo.refuseLogins(id);
  hurry();
  // Compares the order as well: the restarted system has to be first again, not appended at the
  // end.
  await expect.poll(getLoadedSystems).toEqual(connected);
});
