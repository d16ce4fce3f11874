/*
 * Plays the log-in to a web service against a demo server and compares three things: what the
 * callbacks receive, what the auth object holds afterwards, and which requests arrived. Prepared
 * answers and held requests produce the cases that depend on timing, such as a log-out still under
 * way while somebody else logs in. The test of the page's own token needs no server, as it looks
 * at what the constructor takes from the cookie.
 */
import { expect, onTestFinished, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';
import { isRefusal } from '../request/answers';

const { serviceAuthTypes, urls } = KZWEB2;

test('a log-in through the Tessaly Manager opens the web service until the log-out', async () => {
  const demo = await startDemo({ serviceLogin: 'qdm' });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  await answerOf((callback) => service.version(callback));
  const { auth } = service;
  const logIn = (password: string) =>
    answerOf((callback) => auth.authenticate(callback, 'operator', password));
  // The name serves as a probe, since asking for it fails without a log-in. Once a name came back
  // it is kept, so the probe would tell nothing after the log-out.
  const isOpen = async () => {
    const [status] = await answerOf<[KZWEB2.ResponseStatus]>((callback) => service.friendlyName(callback));
    return status.success;
  };

  // Compared twice, before the log-in and after the log-out.
  const kind = [
    new KZWEB2.ResponseStatus(true),
    serviceAuthTypes.qdm,
    { url: expect.stringContaining('https') },
  ];
  expect(await answerOf((callback) => auth.getType(callback))).toEqual(kind);
  // A refusal brings the status alone: no token and no date follow it.
  expect(await logIn('wrong')).toEqual([
    new KZWEB2.ResponseStatus(
      false,
      'Invalid user name or password',
      KZWEB2.serverLoginError.invalidCredentials,
    ),
  ]);
  expect([auth.isAuthenticated(), await isOpen()]).toEqual([false, false]);

  // The umlaut, the space and the ampersand would each arrive changed if the form were not encoded
  // properly.
  const loggedIn = await logIn('pä ss&1');
  expect(loggedIn).toEqual([new KZWEB2.ResponseStatus(true), auth.token, expect.any(Date)]);
  expect([auth.isAuthenticated(), await isOpen()]).toEqual([true, true]);
  // The password is wrong, yet the answer is the earlier one: a token with an end still to come is
  // held, so `authenticate` answers without a request.
  expect(await logIn('not even sent')).toEqual(loggedIn);

  expect(await answerOf((callback) => auth.logout(callback))).toEqual([new KZWEB2.ResponseStatus(true)]);
  expect(auth).toMatchObject({ token: '', expirationDate: null });
  // Where to log in again is still known, without another question.
  expect(await answerOf((callback) => auth.getType(callback))).toEqual(kind);
  // One question for the kind, the wrong password and the right one. The second `getType` and the
  // third log-in add nothing, and the log-out goes to a path of its own.
  const sent = await demo.requests(urls.auth);
  expect(sent.map(({ method }) => method)).toEqual(['GET', 'POST', 'POST']);
});

test.each([
  { service: 'none', create: () => null, token: 'C-1' },
  { service: 'the one of the page', create: () => new KZWEB2.Service(), token: 'C-1' },
  { service: 'one elsewhere', create: () => new KZWEB2.Service('http://gate.example.test'), token: '' },
])("the page's own token is used for this web service: $service", async ({ create, token }) => {
  // Has to be set before anything is constructed, since the constructor reads the cookie once. The
  // clean-up is registered right after it, so that a failing test leaves no token to the next
  // ones.
  await cookieStore.set('token', 'C-1');
  onTestFinished(() => cookieStore.delete('token'));
  const service = create();
  if (service) service.ignoreXss = true;
  const auth = new KZWEB2.ServiceAuth(service);
  // Without a service there is no second token to look at, so the expected one stands in.
  expect([auth.token, service?.auth.token ?? token]).toEqual([token, token]);
  // A cookie names no end, so the date is null and holding any token at all counts as being logged
  // in.
  expect([auth.isAuthenticated(), auth.expirationDate]).toEqual([token !== '', null]);
});

test('a token that has ended proves nothing, and the next log-in is sent', async () => {
  const demo = await startDemo();
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  // Used up in turn: the first log-in gets a token without an end, the second a success without a
  // token.
  await demo.answer(urls.auth, { body: { success: true, token: 'T-2' } }, { body: { success: true } });
  // One millisecond ago is enough, since the end must lie after the present moment.
  const auth = new KZWEB2.ServiceAuth(service, serviceAuthTypes.qdm, {}, 'T-1', new Date(Date.now() - 1));
  expect(auth.isAuthenticated()).toBe(false);
  const logIn = () => answerOf((callback) => auth.authenticate(callback, 'operator', 'pä ss&1'));
  expect(await logIn()).toEqual([new KZWEB2.ResponseStatus(true), 'T-2', null]);
  expect(auth.isAuthenticated()).toBe(true);
  // T-2 has no known end, so it doesn't spare the request. The reply lacks a token, which makes
  // reading it throw; that becomes the general error, and T-2 stays as it was.
  expect(await logIn()).toEqual([new KZWEB2.ResponseStatus(false, 'An error occurred.')]);
  expect(auth.token).toBe('T-2');
});

// The callback still gets the date of 2001, but the field becomes null, so that `isAuthenticated`
// goes by the token alone. Had the date been kept, the new log-in would count as ended at once.
test('a log-in that ends in the past, by a clock that differs, holds all the same', async () => {
  const demo = await startDemo();
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  await demo.answer(urls.auth, { body: { success: true, token: 'T-1', expiration: '2001-02-03T04:05:06Z' } });
  await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  expect(service.auth.isAuthenticated()).toBe(true);
});

test('a log-in that was given up brings no token any more, and is ended', async () => {
  const demo = await startDemo({ serviceLogin: 'qdm' });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  await answerOf((callback) => service.auth.getType(callback));
  // The kind has been asked for already, so the two requests awaited below are that GET and this
  // held POST. Waiting for them makes sure that `forget` comes while the log-in is under way.
  await demo.hold({ path: urls.auth, method: 'POST' });
  const answered = answerOf((callback) => service.auth.authenticate(callback, 'operator', 'pä ss&1'));
  await expect.poll(() => demo.requests(urls.auth)).toHaveLength(2);
  service.auth.forget();
  await demo.release({ path: urls.auth, method: 'POST' });
  expect(await answered).toEqual([new KZWEB2.ResponseStatus(false, 'An error occurred.')]);
  expect(service.auth.isAuthenticated()).toBe(false);
  // The token that nobody wants is logged out in the background, after the callback has been
  // answered, so the test has to poll for it.
  await expect.poll(() => demo.requests(urls.authLogout)).toHaveLength(1);
  await expect.poll(() => demo.openLogins()).toMatchObject({ service: 0 });
});

// A log-out under way is about to end the held token, so the next log-in must be sent. A refused
// one leaves the token valid, so `authenticate` answers with it and nightwatch is not sent.
test.each([
  { logout: 'that is under way', answer: undefined, sent: ['operator', 'nightwatch'] },
  { logout: 'that was refused', answer: { body: { success: false } }, sent: ['operator'] },
])('after a log-out $logout, these have been logged in: $sent', async ({ answer, sent }) => {
  const demo = await startDemo({ serviceLogin: 'qdm', anyOrigin: true });
  const { auth } = new KZWEB2.Service(demo.url);
  await answerOf((callback) => auth.authenticate(callback, 'operator', 'pä ss&1'));
  if (answer) await demo.answer(urls.authLogout, answer);
  else await demo.hold(urls.authLogout);
  const loggedOut = answerOf((callback) => auth.logout(callback));
  // A held log-out can't be awaited here, as it is released further down.
  if (answer) await loggedOut;

  const [status, token] = await answerOf((done) => auth.authenticate(done, 'nightwatch', 'low tide 4'));

  await demo.release(urls.authLogout);
  await loggedOut;
  expect(status.success).toBe(true);
  // The late reply to the log-out must not clear the token of the log-in that came after it.
  expect(auth.token).toBe(token);
  const logIns = (await demo.requests(urls.auth)).filter(({ method }) => method === 'POST');
  expect(logIns.map(({ form }) => Object.fromEntries(form).username)).toEqual(sent);
});

// In the first row the question for the kind of log-in still gets through, so the 401 is about the
// password. In the second that question is refused as well, and the 401 proves nothing about it.
test.each([
  { reply: 'status 401', which: { path: urls.auth, method: 'POST' }, isRefused: true },
  { reply: 'a proxy that refuses everything', which: '*', isRefused: false },
])('$reply refuses the password: $isRefused', async ({ which, isRefused }) => {
  const demo = await startDemo({ serviceLogin: 'qdm', anyOrigin: true });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = true;
  await demo.answer(which, { status: 401, body: '<html></html>' });
  const [status] = await answerOf((callback) => service.auth.authenticate(callback, 'operator', 'wrong'));
  expect(isRefusal(status)).toBe(isRefused);
});
