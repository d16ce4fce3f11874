/*
 * Sends requests through `ajax` to demo web services and checks by which road they travel, what
 * they carry and how they end. `startService` gives a test its own demo and service, `send` turns
 * the two callbacks into one outcome, and the demo tells afterwards what it was sent. The version
 * of the web service and `ignoreXss` decide between a real request and a script, so most tests
 * settle the version first. The tests share `config`, which is put back after each of them.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { type Demo, startDemo } from '../../../../test/browser/demo';
import { reportedError } from '../../../../test/browser/reportedError';
import * as KZWEB2 from '..';
import { fallAsleep, wakeUp } from './network';

const { ajax, config, urls } = KZWEB2;

/**
 * Holds one of the two keys, so a test can tell by the key alone how a request ended.
 */
type Outcome = { reply: unknown } | { failed: KZWEB2.FailedRequest };

/** What a request to the demo web service ends with. */
const send = (service: KZWEB2.Service, path: string, request: Partial<KZWEB2.Request>, forcePost = false) =>
  new Promise<Outcome>((resolve) =>
    ajax(
      {
        url: service.url() + path,
        // The given request is spread behind these, so a test can replace even the address, as the
        // one with a `data:` address does.
        success: (reply) => resolve({ reply }),
        error: (failed) => resolve({ failed }),
        ...request,
      },
      service,
      forcePost,
    ),
  );

/** A web service on another site, which the test's page is not served from. */
async function startService({ version = '24.09.1.0', knowsVersion = true, ignoreXss = false }) {
  // Demo and client get the same setting, so the demo lets any origin in where the client relies
  // on that.
  const demo = await startDemo({ version, anyOrigin: ignoreXss });
  const service = new KZWEB2.Service(demo.url);
  service.ignoreXss = ignoreXss;
  service.resourceKey = 'K-1';
  // With the version known, a test's first request needn't ask for it. The demo forgets this
  // question afterwards, so that tests find only their own requests.
  if (knowsVersion) await answerOf((callback) => service.version(callback));
  await demo.forgetRequests();
  return { demo, service };
}

// The border lies between 7.5 and 7.6. Below it, and without leave for cross-site requests, the
// DELETE turns into a script's GET: the method moves into `verb`, and the resource key and the
// callback's name join the query.
test.each([
  { version: '7.6.0.0', ignoreXss: false, method: 'DELETE', query: [], form: [['id', '5']] },
  { version: '7.5.0.0', ignoreXss: true, method: 'DELETE', query: [], form: [['id', '5']] },
  {
    version: '7.5.0.0',
    ignoreXss: false,
    method: 'GET',
    query: [
      ['id', '5'],
      ['verb', 'DELETE'],
      ['key', 'K-1'],
      ['callback', expect.any(String)],
    ],
    form: [],
  },
])('to version $version, cross-site requests allowed: $ignoreXss, a DELETE goes as $method', async (road) => {
  const { demo, service } = await startService(road);
  await demo.answer(urls.users, { body: { done: true } });
  const outcome = await send(service, urls.users, { method: 'DELETE', data: { id: 5 } });
  expect(outcome).toEqual({ reply: { done: true } });
  const { method, query, form } = road;
  expect(await demo.requests()).toMatchObject([{ method, query, form }]);
});

test('names in any language and lists arrive as they are, whatever the road', async () => {
  // `none` has no elements and so leaves no pair, while `absent` is sent with an empty value. The
  // lone half of a character in `half` would make `encodeURIComponent` throw, so it is replaced by
  // U+FFFD first.
  const data = { name: 'Größe &=+; 門', half: 'a\ud800', s: ['a', 'b'], none: [], absent: undefined };
  const sent = [
    ['name', 'Größe &=+; 門'],
    ['half', 'a\ufffd'],
    ['s[]', 'a'],
    ['s[]', 'b'],
    ['absent', ''],
  ];
  const { demo, service } = await startService({});
  await demo.answer(urls.users, { body: {} });
  await send(service, urls.users, { data });
  await send(service, urls.users, { method: 'POST', data });
  const [get, post] = await demo.requests(urls.users);
  expect(get?.query).toEqual(sent);
  expect(post?.form).toEqual(sent);
});

// The header takes both the kind "qdm" and a token that isn't empty; each of the other rows lacks
// one of them.
test.each([
  { type: 'qdm', token: 'T-1', sent: 'Bearer T-1' },
  { type: 'qdm', token: '', sent: undefined },
  { type: 'none', token: 'T-1', sent: undefined },
  { type: '', token: 'T-1', sent: undefined },
])('with the log-in kind "$type" and the token "$token", the bearer header is $sent', async (login) => {
  const { demo, service } = await startService({});
  Object.assign(service.auth, { type: login.type, token: login.token });
  await send(service, urls.health, {});
  const [request] = await demo.requests(urls.health);
  expect(request?.headers.authorization).toBe(login.sent);
});

test('a refusal for want of a log-in is told, unless there is another log-in by then', async () => {
  const { demo, service } = await startService({});
  const onUnauthorized = vi.fn();
  Object.assign(service.auth, { type: 'qdm', token: 'T-1', onUnauthorized });
  await demo.answer(urls.health, { status: 401 });
  await send(service, urls.health, {});
  expect(onUnauthorized).toHaveBeenCalledTimes(1);

  // Not awaited yet: the token changes while the request is under way. Its refusal concerns T-1
  // and must not end the log-in with T-2, so the handler stays at one call.
  const answered = send(service, urls.health, {});
  service.auth.token = 'T-2';
  expect(await answered).toMatchObject({ failed: { status: 401 } });
  expect(onUnauthorized).toHaveBeenCalledTimes(1);
});

test('the first request has the version asked before it, and neither carries the token', async () => {
  const { demo, service } = await startService({ knowsVersion: false, ignoreXss: true });
  Object.assign(service.auth, { type: 'qdm', token: 'T-1' });
  await send(service, urls.health, {});
  const requests = await demo.requests();
  // Sorted, so this compares which addresses were asked, not in which order.
  expect(requests.map(({ path }) => path).sort()).toEqual([urls.health, urls.version]);
  expect(requests.filter(({ headers }) => headers.authorization)).toEqual([]);
});

test('an administration token that came in a header goes back in a header only', async () => {
  const { demo, service } = await startService({});
  Object.assign(service.config, { authToken: 'A-1', secureAuthTokenMethod: true });
  await answerOf((callback) => service.getHealth(callback));
  // The parameter `auth` is still sent, but empty; the token stands in the header alone.
  expect(await demo.requests(urls.health)).toMatchObject([
    { query: [['auth', '']], headers: { 'x-service-authorization': 'Bearer A-1' } },
  ]);
});

/** What a web service was sent for a log-in. */
async function logIn(demo: Demo, service: KZWEB2.Service) {
  await demo.answer(urls.login, { body: { success: true } });
  const outcome = await send(service, urls.login, { method: 'POST', data: { u: 'guard', p: 'secret' } });
  const requests = await demo.requests(urls.login);
  // A log-in that is held back has to fail instead of hanging, and one that was sent has to
  // succeed.
  expect('reply' in outcome).toBe(requests.length > 0);
  return requests.map(({ method }) => method);
}

/**
 * Copied before any test changes a timeout. The values are later written back into the same
 * object, since that is the one the client reads.
 */
const usualConfig = { ...config };
afterEach(() => Object.assign(config, usualConfig));

/**
 * Each of these leaves the version unknown. The last is a reply like any other, but a page of HTML
 * stands where the version should be.
 */
const failures: Answer[] = [
  { status: 500 },
  { status: 404 },
  { status: 404, isFromProxy: true },
  { fault: 'drop' },
  { fault: 'cut' },
  { fault: 'silence' },
  { body: '<p>Log in</p>' },
];

// A known version decides the road of the password: POST for 24.09, a script's GET for 7.5.
// Without a version it isn't sent at all, whatever the reason.
test.each<{ version: string; answer?: Answer; seen: string[] }>([
  { version: '24.09.1.0', seen: ['POST'] },
  { version: '7.5.0.0', seen: ['GET'] },
  ...failures.map((answer) => ({ version: '24.09.1.0', answer, seen: [] })),
])('a password waits for the version: $version answered by $answer sends $seen', async (given) => {
  const { demo, service } = await startService({ version: given.version, knowsVersion: false });
  // Silence ends only when the time runs out, so that is cut to 50 milliseconds.
  if (given.answer?.fault === 'silence') config.requestTimeout = 50;
  if (given.answer) await demo.answer(urls.version, given.answer);
  expect(await logIn(demo, service)).toEqual(given.seen);
});

test.each<{ change: string; version: string; answer?: Answer; seen: string[] }>([
  { change: 'has been updated', version: '24.09.1.0', seen: ['POST'] },
  { change: 'no longer tells it', version: '7.5.0.0', answer: { fault: 'drop' }, seen: [] },
])('an old version lets no password into an address once the web service $change', async (given) => {
  // The client has learnt 7.5 here, and only then does the web service change. If the remembered
  // version were enough, both rows would send a GET; instead it is asked again before a password
  // leaves.
  const { demo, service } = await startService({ version: '7.5.0.0' });
  await demo.setVersion(given.version);
  if (given.answer) await demo.answer(urls.version, given.answer);
  expect(await logIn(demo, service)).toEqual(given.seen);
});

test('nothing that was asked of one web service is sent once another one has taken its place', async () => {
  const { demo, service } = await startService({ knowsVersion: false });
  const old = await startDemo({ version: '7.5.0.0' });
  await demo.hold(urls.version);
  const outcomes = [
    send(service, urls.login, { method: 'POST', data: { u: 'guard', p: 'secret' } }),
    send(service, urls.health, { isQuestion: true }),
  ];
  // Both requests wait for the same question about the version. The host may change only once that
  // has arrived, or the question itself would go to the new web service.
  await expect.poll(() => demo.requests(urls.version)).toHaveLength(1);
  service.changeHost(old.url);
  await demo.release(urls.version);
  expect(await Promise.all(outcomes)).toMatchObject([{ failed: { status: 0 } }, { failed: { status: 0 } }]);
  expect((await demo.requests()).map(({ path }) => path)).toEqual([urls.version]);
  // The other web service is of version 7.5, so a password carried over to it would have gone into
  // an address.
  expect(await old.requests()).toEqual([]);
});

test('a page with a `Request` of its own is no reason for a script', async () => {
  // An arrow function can't be constructed, so whoever judges the browser by this global would
  // take it for one without `fetch` and fall back on a script.
  vi.stubGlobal('Request', () => {});
  onTestFinished(() => void vi.unstubAllGlobals());
  const { demo, service } = await startService({});
  expect(await logIn(demo, service)).toEqual(['POST']);
});

test('a form goes through a hidden frame with the chosen file, which the page gets back', async () => {
  const { demo, service } = await startService({ version: '7.5.0.0' });
  // The field stands before another element, so that comparing the markup also shows whether it
  // came back to its old place.
  document.body.innerHTML = '<p><input type="file" name="chosen"><i></i></p>';
  onTestFinished(() => document.body.replaceChildren());
  const before = document.body.innerHTML;
  const field = document.querySelector('input');
  // A file field accepts only a `FileList`, and a `DataTransfer` is the way for a script to get
  // one.
  const files = new DataTransfer();
  files.items.add(new File(['[servers]'], 'list.ini'));
  if (field) field.files = files.files;

  KZWEB2.util.internal.XSSPost(service.url() + urls.serviceConfigServersWfx, {
    auth: 'A-1',
    ini: field ?? '',
  });

  // Equal markup also means that the hidden frame and its form are gone again.
  await expect.poll(() => document.body.innerHTML).toBe(before);
  // The markup doesn't show chosen files, so these are checked by themselves.
  expect(field?.files).toHaveLength(1);
  const [request] = await demo.requests();
  expect(request).toMatchObject({
    method: 'POST',
    form: [
      ['auth', 'A-1'],
      ['ini', '[servers]'],
    ],
  });
});

test('a forced post is reported as done once it is sent, since its reply can not be read', async () => {
  const { demo, service } = await startService({ version: '7.5.0.0' });
  const replies: unknown[] = [];
  const success = (reply: unknown) => replies.push(reply);
  ajax(
    { url: service.url() + urls.ptz, method: 'POST', data: { s: ['a'] }, repeatKeys: true, success },
    service,
    true,
  );
  // This reply is made up by the client. It says that the form was sent, not that the web service
  // accepted it, which is why the demo is asked separately below.
  await expect.poll(() => replies).toEqual([{ success: true, xssPost: true }]);
  await expect.poll(() => demo.requests()).toMatchObject([{ method: 'POST', form: [['s', 'a']] }]);
});

test('a reply that has come in time is heard, though the page was busy until later', async () => {
  const { service } = await startService({});
  const timeout = 1000;
  const outcome = send(service, '', { url: 'data:application/json,{"answer":1}', timeout });
  const end = performance.now() + timeout;
  // Blocks the page until the time is up. The reply and the timer are then both due, and the timer
  // must not win.
  while (performance.now() < end);
  expect(await outcome).toEqual({ reply: { answer: 1 } });
});

test('a long reply has more time than a request, for as long as some more of it comes', async () => {
  const { demo, service } = await startService({});
  config.requestTimeout = 500;
  await demo.answer(urls.getCameraList, { body: { names: 'a'.repeat(40_000) } });
  await demo.setRoad({ speed: 20 });
  // Compares only the kind of outcome, not the 40,000 letters.
  expect(Object.keys(await send(service, urls.getCameraList, { rank: 'load' }))).toEqual(['reply']);

  // Gives one piece, then neither more nor an end. A reply that has begun is thus still lost once
  // nothing further comes for 500 milliseconds.
  const half = new ReadableStream({ start: (body) => body.enqueue(new TextEncoder().encode('{"names":')) });
  vi.stubGlobal('fetch', async () => new Response(half));
  onTestFinished(() => void vi.unstubAllGlobals());
  expect(await send(service, urls.getCameraList, {})).toMatchObject({ failed: { statusText: 'timeout' } });
});

test('a script that comes after its time counts as lost, and only once', async () => {
  const { demo, service } = await startService({ version: '7.5.0.0' });
  config.jsonpRequestTimeout = 50;
  const calls: unknown[] = [];
  const request = {
    url: service.url() + urls.health,
    success: () => calls.push('success'),
    error: ({ status, statusText }: KZWEB2.FailedRequest) => calls.push({ status, statusText }),
  };
  await demo.hold(urls.health);
  ajax(request, service);
  await expect.poll(() => calls).toEqual([{ status: 0, statusText: 'timeout' }]);
  // The script is let through only after the timeout was reported. It must then call neither
  // handler, so `calls` keeps its single entry.
  await demo.release(urls.health);
  // Looks for the beginning of the address, since the script's own has a query behind it.
  await expect.poll(() => document.querySelector(`script[src^="${request.url}"]`)).toBeNull();
  expect(calls).toHaveLength(1);
});

test.each([{ version: '24.09.1.0' }, { version: '7.5.0.0' }])(
  'a mistake in a handler is no failed request: it reaches the page (version $version)',
  async ({ version }) => {
    const { service } = await startService({ version });
    const mistake = new Error('a mistake of the caller');
    const calls: string[] = [];
    // Listens before the request is sent, so that the error can't come unheard.
    const reported = reportedError();
    const success = () => {
      calls.push('success');
      throw mistake;
    };
    ajax({ url: service.url() + urls.version, success, error: () => calls.push('error') }, service);
    expect(await reported).toBe(mistake);
    // `success` has been called by the time it throws. Calling `error` as well would break the
    // rule that exactly one of the two is called.
    expect(calls).toEqual(['success']);
  },
);

test('what hangs when the device leaves its network fails, and is never sent to whoever has the address in the next one', async () => {
  const { demo, service } = await startService({});
  await demo.hold(urls.getCameraList);
  const outcome = send(service, urls.getCameraList, { rank: 'load' });
  // The request has to have arrived before the network goes, or it would fail unsent and not as
  // one that hangs.
  await expect.poll(() => demo.requests()).toHaveLength(1);

  // The state of the network is shared by the tests, so it is restored even if this one fails
  // halfway.
  onTestFinished(wakeUp);
  fallAsleep(0);
  expect(await outcome).toMatchObject({ failed: { status: 0 } });
  expect(await send(service, urls.getCameraList, { rank: 'load' })).toMatchObject({ failed: { status: 0 } });
  // The browser's `online` event alone doesn't end the sleep. The next request gets through
  // because it has no rank and so doesn't wait for a turn.
  dispatchEvent(new Event('online'));
  expect(await send(service, urls.resourceKey, { dataType: 'text' })).toHaveProperty('reply'); // as a log-out does
  // The camera list appears once: the second request for it failed without being sent.
  expect((await demo.requests()).map(({ path }) => path)).toEqual([urls.getCameraList, urls.resourceKey]);

  wakeUp();
  await demo.release(urls.getCameraList);
  await demo.answer(urls.getCameraList, { body: { cameras: [] } });
  expect(await send(service, urls.getCameraList, { rank: 'load' })).toHaveProperty('reply');
});

test('a password that waits for its turn goes where its web service is by then, or nowhere', async () => {
  const { demo, service } = await startService({});
  await demo.answer(urls.login, { body: { success: true } });
  const logIn = () => send(service, urls.login, { method: 'POST', data: { p: 'secret' }, rank: 'logIn' });
  // Without an address the log-in fails with status 0, and the known address isn't used in its
  // place.
  service.findUrl = async () => undefined;
  expect(await logIn()).toMatchObject({ failed: { status: 0 } });
  expect(await demo.requests()).toEqual([]);

  const moved = await startService({});
  await moved.demo.answer(urls.login, { body: { success: true } });
  service.findUrl = async () => moved.demo.url;
  expect(await logIn()).toHaveProperty('reply');
  // Still empty after the second log-in, so the password went only to the address found at its
  // turn.
  expect(await demo.requests()).toEqual([]);
});

test('a refusal without words counts where the web service was found, also if it has just moved there', async () => {
  const { service } = await startService({ ignoreXss: true });
  const moved = await startDemo({ anyOrigin: true });
  await moved.answer(urls.login, { status: 403 });
  service.findUrl = async () => {
    // The service moves in the middle of the attempt. Unlike `changeHost` above, after which
    // waiting requests fail with status 0, this move belongs to the request, so its refusal has to
    // arrive as 403.
    service.setUrl(moved.url);
    return service.url();
  };
  const data = { p: 'secret' };
  // Asks the service wherever it is by then. The refusal counts only once this is answered, and
  // the demo at the new address does so.
  const checkService = (callback: (status: KZWEB2.ResponseStatus) => void) => service.getServers(callback);
  const outcome = await send(service, urls.login, { method: 'POST', data, rank: 'logIn', checkService });
  expect(outcome).toMatchObject({ failed: { status: 403 } });
});
