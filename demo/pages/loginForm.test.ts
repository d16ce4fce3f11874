/*
 * Drives the log-in form, the host page and the cookie check over real HTTP. `startBrowser` starts
 * a service that wants a log-in and keeps the cookie in a closure, so the requests of one test
 * build on each other: a log-in changes what later calls to `ask` get, and so does the log-out.
 * Each test starts a service of its own, so no cookie passes from one to the next.
 */
import { expect, test } from 'vitest';
import { urls } from '../../www/scripts/api-v2/head/urls';
import { startService } from '../testing/startService';

/**
 * A letter beyond ASCII, a space and an ampersand in the password: the log-in succeeds only if
 * they survive the encoding of the form.
 */
const OPERATOR = { username: 'operator', password: 'pä ss&1' };

/** A web service that wants a log-in, as a browser asks it that keeps the cookie. */
async function startBrowser() {
  const { service } = await startService({ serviceLogin: 'qdm', directory: 'video/' });
  let cookie = '';
  const ask = async (path: string, headers: Record<string, string> = {}, form?: Record<string, string>) => {
    // Redirects aren't followed, as the tests check the 303 and its `Location` themselves.
    const response = await fetch(service.url + path, {
      redirect: 'manual',
      headers: { ...headers, cookie },
      ...(form && { method: 'POST', body: new URLSearchParams(form) }),
    });
    // Only the pair before the first semicolon goes back to the service. An answer that sets no
    // cookie leaves the former one in place.
    cookie = response.headers.get('Set-Cookie')?.replace(/;.*/, '') ?? cookie;
    return {
      status: response.status,
      location: response.headers.get('Location'),
      text: await response.text(),
    };
  };
  const logIn = (path: string, headers = {}) => ask(urls.login, headers, { ...OPERATOR, path });
  return { service, ask, logIn };
}

test('the host page leads to the log-in form, which leads back, until the log-out', async () => {
  const { ask, logIn } = await startBrowser();
  // The path is encoded as a whole, so its `%22` travels as `%2522`. Reading the form's data
  // undoes that once, and the hidden field has `%22` again.
  const away = await ask('advanced.web?a=1&b=%22');
  expect(away).toMatchObject({ status: 303, location: 'login.web?path=advanced.web%3Fa%3D1%26b%3D%2522' });
  const form = await ask(away.location ?? '');
  expect(form.text).toContain('name="path" value="advanced.web?a=1&amp;b=%22"');
  const refused = await ask(urls.login, {}, { ...OPERATOR, password: 'x', path: 'advanced.web?a=1' });
  expect(refused.text).toContain('Login failed.');
  expect(refused.text).toContain('value="advanced.web?a=1"');
  expect((await ask(urls.getServerList)).status).toBe(401);

  // A header can't hold the "é", so it comes back as `%C3%A9`.
  expect(await logIn('advanced.web?a=1#é')).toMatchObject({
    status: 303,
    location: 'advanced.web?a=1#%C3%A9',
  });
  // Only the missing redirect counts here: without a build the host page answers 404, even to
  // those who are logged in.
  expect((await ask('advanced.web')).status).not.toBe(303);
  expect((await ask(urls.getServerList)).status).toBe(200);

  await ask(urls.authLogout);
  expect((await ask(urls.getServerList)).status).toBe(401);
  expect((await ask('advanced.web')).status).toBe(303);
});

// Only `advanced.web` with nothing, a "?" or a "#" behind it keeps what follows.
// `advanced.web.example.test` begins with the right name, but goes on with a dot.
test.each([
  'https://elsewhere.example.test/',
  '//elsewhere.example.test/',
  '/\\elsewhere.example.test',
  'advanced.web.example.test',
  'advanced.web/../../elsewhere',
  'javascript:alert(1)',
  '\r\nSet-Cookie: a=b',
  '',
])('a form that wants to lead to "%s" leads to the host page', async (path) => {
  const { logIn } = await startBrowser();
  expect((await logIn(path)).location).toBe('advanced.web');
});

const FOREIGN = 'http://elsewhere.example.test';

type Asked = { isOwn: boolean; by: (origin: string) => Record<string, string> };

// The origin with a "0" behind it is another port that begins with our own address. It counts as
// foreign because `isForeign` compares with a slash at the end of both.
test.each<Asked>([
  { isOwn: true, by: () => ({ 'Sec-Fetch-Site': 'same-origin' }) },
  { isOwn: true, by: (Origin) => ({ Origin }) },
  { isOwn: true, by: (origin) => ({ Referer: `${origin}/video/advanced.web` }) },
  { isOwn: false, by: () => ({ 'Sec-Fetch-Site': 'same-site' }) },
  { isOwn: false, by: () => ({ 'Sec-Fetch-Site': 'cross-site' }) },
  { isOwn: false, by: () => ({ Origin: FOREIGN }) },
  { isOwn: false, by: (origin) => ({ Origin: `${origin}0` }) },
  { isOwn: false, by: (origin) => ({ Referer: `${FOREIGN}/${origin}/` }) },
])('the cookie counts only for our own pages: $isOwn with $by', async ({ isOwn, by }) => {
  const { service, ask, logIn } = await startBrowser();
  await logIn('');
  // The log-in before this sends none of these headers, so the cookie is valid in every case and
  // the header alone decides.
  const headers = by(new URL(service.url).origin);
  expect((await ask(urls.getServerList, headers)).status).toBe(isOwn ? 200 : 401);
  // A foreign log-in gets the form again with status 200, even though username and password are
  // right.
  expect((await logIn('', headers)).status).toBe(isOwn ? 303 : 200);
});

test('a link from elsewhere opens the host page, and a script from elsewhere may not read it', async () => {
  const { ask, logIn } = await startBrowser();
  await logIn('');
  // The host page looks only at `Origin`, which this request lacks, so the other two headers don't
  // keep it shut.
  const link = { 'Sec-Fetch-Site': 'cross-site', Referer: `${FOREIGN}/` };
  expect((await ask('advanced.web', link)).status).not.toBe(303);
  expect((await ask('advanced.web', { Origin: FOREIGN })).status).toBe(303);
});
