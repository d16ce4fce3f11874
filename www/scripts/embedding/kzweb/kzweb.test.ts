/*
 * Runs the library in a real page against a demo web service, and checks what calls return or hand
 * over as well as the requests that the demo has received. The same calls are tried on two sides:
 * on the service's own site they can wait and return their result, while across sites the answer
 * comes through a callback, which `answerOf` turns into a promise. `startPage` has to come before
 * calls that ask the service, since it sets the address and the key. The tests share the global
 * `kzweb` and change its members, so these are put back before each test.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import type { DemoOptions } from '../../../../demo/steering';
import { type Demo, startDemo } from '../../../../test/browser/demo';
import { errors } from '../../api-v2/head/errors';
import { ptzDirections } from '../../api-v2/head/mediaTypes';
import { urls } from '../../api-v2/head/urls';
import './index';
import type { Camera } from './Camera';
import type { Server } from './Server';
import type { Trigger } from './triggers';
import type { View } from './views';

/** Two recorders with the same devices; the first wants a log-in. */
const [NORTH_GATE, WAREHOUSE] = ['1', '12'];
const FRONT_DOOR = 771;
/** Turns; it belongs to the third recorder. */
const YARD = 2049;

/**
 * A shallow copy, taken once the import above has set the global and before a test changes it.
 * State inside the modules, such as the map of sessions in Server.ts, isn't put back.
 */
const untouched = { ...kzweb };
// Writes into the same object instead of replacing it. A member that a test has replaced, such as
// `ndCall`, is the library's own again in the next test.
beforeEach(() => void Object.assign(kzweb, untouched));

/** On a page of the web service itself, or on another site. */
type Side = 'own' | 'other';

/**
 * The options are spread last, so a test can also name other recorders than these three.
 */
async function startPage(side: Side, options: DemoOptions = {}): Promise<Demo> {
  const demo = await startDemo({ recorders: ['northGate', 'warehouse', 'depot'], ...options });
  // Calls tell the sides apart by `targetHost`: at -1 they ask directly, otherwise they go through
  // `askOtherSite`.
  if (side === 'own') kzweb.subdir = demo.url;
  else kzweb.setXSS(demo.url);
  // `keyFor` adds this key to requests for recorders that are asked without a log-in.
  const reply = await fetch(`${demo.url}${urls.resourceKey}?output=json`);
  kzweb.key = (await reply.json()).key;
  return demo;
}

/** What a call hands to its callback. */
const answerOf = <Results extends unknown[]>(ask: (callback: (...results: Results) => void) => unknown) =>
  new Promise<Results>((resolve) => ask((...results) => resolve(results)));

// A hyphen tells a session only where a character precedes it: the GUID matches `.-`, but "-1"
// doesn't. "1a" has neither that nor "0x", and the number 31 is accepted before the pattern is
// tried. A Server counts as its `sID`.
test.each([
  { server: '0x1f', isOpen: false },
  { server: '7d9f1c52-0b1e-4c7a-9e55-2f60a1b3c4d5', isOpen: false },
  { server: '31', isOpen: true },
  { server: '1a', isOpen: true },
  { server: '-1', isOpen: true },
  { server: 31, isOpen: true },
  { server: Object.assign(new kzweb.Server(), { sID: '0x1f' }), isOpen: false },
])('$server is reached without a log-in: $isOpen', ({ server, isOpen }) => {
  expect(kzweb.isPassThroughServer(server)).toBe(isOpen);
  // An array is an object without `sID`, so it is judged itself, and is neither a number nor a
  // text.
  expect(() => kzweb.isPassThroughServer([])).toThrow('Server is not a valid server instance');
});

// Two digits are taken from each part of the time, so "07.250Z" gives 7 seconds. With "+02:00" the
// split at colons gives "09", "04", "07+02" and "00", of which the fourth is ignored: the hour
// stays 9. The last three texts have too few parts.
test.each([
  { text: '2022-03-05T09:04:07Z', date: '2022-03-05T09:04:07.000Z' },
  { text: '2022-03-05T09:04:07.250Z', date: '2022-03-05T09:04:07.000Z' },
  { text: '2022-02-15T09:04:07+02:00', date: '2022-02-15T09:04:07.000Z' },
  { text: '2022-03-05T09:04', date: undefined },
  { text: '2022-03T09:04:07Z', date: undefined },
  { text: 'yesterday', date: undefined },
])('$text is read as $date', ({ text, date }) => {
  const read = kzweb.IETF2Date(text);
  expect(read === -1 ? undefined : read.toISOString()).toBe(date);
  // The way back gives no milliseconds, so they are cut from the expected text.
  if (date) expect(kzweb.Date2IETF(new Date(date))).toBe(date.replace('.000', ''));
});

// On the own site a camera is filled from the whole entry and keeps its id even when disabled.
// Across sites `processCameras` sets -1 for an entry with state 2.
test.each<{ side: Side; hiddenId: number }>([
  { side: 'own', hiddenId: 4353 },
  { side: 'other', hiddenId: -1 },
])('a page on the $side site lists recorders, cameras, triggers and views', async ({ side, hiddenId }) => {
  await startPage(side);
  const [servers] = await answerOf<[Server[]]>((callback) => kzweb.getServers(callback));
  expect(servers.map(({ name, sID, login }) => [name, sID, login])).toEqual([
    ['North Gate', NORTH_GATE, true],
    ['Warehouse', WAREHOUSE, false],
    ['Harbour Depot', '2', false],
  ]);
  // The record itself is passed on below, not its id; `idOf` takes the "2" from it. The empty text
  // only satisfies the types.
  const depot = servers[2] ?? '';

  const [cameras, information] = await answerOf<[Camera[], object]>((callback) =>
    kzweb.getList(depot, callback),
  );
  // `osd` is true only because the reply has a number as its time zone; without one, the zone
  // would be 0 and `osd` false.
  expect(information).toEqual({ timezone: expect.any(Number), osd: true });
  const find = (name: string) => cameras.find((camera) => camera.name === name);
  expect(find('Front Door')).toMatchObject({ id: 257, ptz: false, disabled: false, video: true });
  expect(find('Side Gate')).toMatchObject({ id: hiddenId, disabled: true, video: false });

  const [triggers] = await answerOf<[Trigger[]]>((callback) => kzweb.getTriggers(depot, callback));
  expect(triggers[0]).toMatchObject({ server: '2', name: expect.any(String), state: 0 });

  const [views] = await answerOf<[View[]]>((callback) => kzweb.getViews(depot, callback));
  const yard = views.find(({ name }) => name === 'Gates and Yard');
  // The layout is expected to equal the number of cameras in the view. If the view is missing, the
  // match fails on `yard` itself.
  expect(yard).toMatchObject({ folder: ['', expect.any(String)], layout: yard?.cameras.length });
  expect(yard?.cameras).toContainEqual(expect.objectContaining({ camera: '1025' }));
});

test('cameras and triggers belong to the recorder that their own request has named', async () => {
  const demo = await startPage('other');
  // Both requests have to be out before either is answered. Otherwise the first list could be
  // finished before the second call, and a mix-up of owners would go unnoticed.
  await demo.hold(urls.getCameraList);
  const lists: Camera[][] = [];
  for (const server of [WAREHOUSE, '2']) kzweb.getList(server, (list: Camera[]) => lists.push(list));
  await expect.poll(() => demo.requests(urls.getCameraList)).toHaveLength(2);
  await demo.release(urls.getCameraList);
  await expect.poll(() => lists).toHaveLength(2);

  const owners = lists.flat().map(({ name, server }) => [name, server]);
  expect(owners).toContainEqual(['Back door', WAREHOUSE]);
  expect(owners).toContainEqual(['Loading Dock', '2']);
});

test('whether a search has stopped is told by the reply to that question alone', async () => {
  const demo = await startPage('other');
  const { speed } = urls;
  await demo.hold(speed);
  // The bodies differ, so the result shows which reply was used: 0 is for the first question, 100
  // for the second.
  for (const body of ['kzweb.funcCB(0)', 'kzweb.funcCB(100)']) await demo.answerOne(speed, { body });
  const heard: [search: string, hasStopped: boolean][] = [];
  for (const [index, search] of ['left', 'shown'].entries()) {
    kzweb.checkSearch(search, (hasStopped) => heard.push([search, hasStopped]));
    // Waiting for each request keeps the questions in the order of the prepared answers.
    await expect.poll(() => demo.requests(speed)).toHaveLength(index + 1);
  }
  for (const _search of ['left', 'shown']) await demo.releaseOne(speed);
  // The first question was overtaken by the second, so its callback isn't called at all, and its 0
  // mustn't reach the second callback.
  await expect.poll(() => heard).toEqual([['shown', false]]);
});

// `readRecord` gives nothing for all three: the first and the last fail to parse, and the middle
// one is a record whose `success` is false.
test.each([
  { refusal: 'an error text', answer: { body: errors.config } },
  { refusal: 'a failure', answer: { body: { success: false, errorText: 'Session expired' } } },
  { refusal: 'half a reply', answer: { body: '{"Cameras": [{' } },
])('$refusal is no list', async ({ answer }) => {
  const demo = await startPage('own');
  await demo.answer(urls.getCameraList, answer);
  expect(await answerOf((callback) => kzweb.getList('2', callback))).toEqual([-1]);
  // Without a callback to take the -1, the same refusal is thrown.
  expect(() => kzweb.getList('2')).toThrow('Bad config request.');
  await demo.answer(urls.search, { body: errors.search });
  expect(() => kzweb.startSearch(new kzweb.Camera(), 0, 1)).toThrow('There was a problem with the URL.');

  // The prepared answer still stands, so the same refusal now comes by way of the other site.
  kzweb.setXSS(demo.url);
  expect(await answerOf((callback) => kzweb.getList('2', callback))).toEqual([-1]);
});

test('without a callback or the key, nothing is asked across sites', async () => {
  const demo = await startPage('other');
  // Drops the request for the key that `startPage` has made, so that the list at the end holds
  // only what the calls below send.
  await demo.forgetRequests();
  expect(() => kzweb.getServers()).toThrow('Need to define a callback if this is cross-domain.');
  kzweb.key = '-1';
  await answerOf((callback) => kzweb.getServers(callback));
  expect(() => kzweb.getList('2', () => {})).toThrow('CSRF enforced, passthrough will not work.');
  expect((await demo.requests()).map(({ path }) => path)).toEqual([urls.getServerList]);
});

// Sessions of either form have to be recognised as a log-in, since `keyFor` then returns nothing
// to add and doesn't look at the key.
test.each([{ longSessionIds: false }, { longSessionIds: true }])(
  'a page that logs in needs no key, also where it lists the recorders: %o',
  async (options) => {
    const demo = await startPage('other', options);
    kzweb.key = '-1';
    await answerOf((callback) => kzweb.getServers(callback));
    const session = await logIn(demo);
    const [cameras] = await answerOf<[Camera[]]>((callback) => kzweb.getList(session, callback));
    // The camera keeps the session as its server, so later calls with this camera use the log-in
    // too.
    expect(cameras).toContainEqual(expect.objectContaining({ id: FRONT_DOOR, server: session }));
  },
);

// On the own site `toggle` returns the new state. Across sites it returns 2, as other calls do
// there whose outcome isn't known yet.
test.each<{ side: Side; results: unknown[] }>([
  { side: 'own', results: [1, 0] },
  { side: 'other', results: [2, 2] },
])('a trigger is switched from the $side site, and its frame goes again', async ({ side, results }) => {
  const demo = await startPage(side);
  // A low rate makes a switched-on trigger repeat its request soon enough for the test.
  kzweb.triggerRate = 50;
  const session = await logIn(demo);
  const [triggers] = await answerOf<[Trigger[]]>((callback) => kzweb.getTriggers(session, callback));
  const [trigger = new kzweb.Trigger()] = triggers;
  const states = async () =>
    (await demo.requests(urls.trigger)).flatMap(({ form }) => form.filter(([name]) => name === 'state'));

  expect(trigger.toggle()).toBe(results[0]);
  // One call of `toggle` leads to more than two requests on the own site, which shows the
  // repetition. Across sites the first request is enough.
  await expect.poll(async () => (await states()).length).toBeGreaterThan(side === 'own' ? 2 : 0);
  expect(trigger.toggle()).toBe(results[1]);
  await expect.poll(async () => (await states()).at(-1)).toEqual(['state', 'off']);
  // The match demands an array of the same length, so the repeated requests must have left a
  // single entry.
  expect(await demo.triggerSwitches()).toMatchObject([{ recorder: 1, trigger: 3 }]);
  await expect.poll(() => document.querySelectorAll('iframe[name^="kzweb"]')).toHaveLength(0);
});

/**
 * Each call opens another session on the same recorder.
 */
const openAnew = () => JSON.parse(`${kzweb.loginServer(NORTH_GATE, 'operator', 'pä ss&1')}`).sessionId;

test.each([
  { after: 'the next list', open: () => '2' },
  { after: 'the next log-in', open: openAnew },
])('a trigger that is switched off after $after stays off', async ({ open }) => {
  const demo = await startPage('own');
  kzweb.triggerRate = 50;
  // `open` runs for every list. With `openAnew` the second list therefore comes under another
  // session than the first, though its triggers are the same ones.
  const list = async () => (await answerOf<[Trigger[]]>((take) => kzweb.getTriggers(open(), take)))[0];
  const [trigger = new kzweb.Trigger(), neighbour = new kzweb.Trigger()] = await list();
  const statesOf = async ({ id }: Trigger) =>
    (await demo.requests(urls.trigger))
      .map(({ form }) => new Map(form))
      .flatMap((form) => (form.get('tid') === `${id}` ? [form.get('state')] : []));

  trigger.toggle(1);
  await expect.poll(async () => (await statesOf(trigger)).length).toBeGreaterThan(2);
  // Another object for the same trigger. Switching it off has to end the repetition that the first
  // object has started.
  const [renewed = new kzweb.Trigger()] = await list();
  renewed.toggle(0);
  neighbour.toggle(1);
  // The neighbour serves as a clock: once it has repeated its request more than four times, a
  // timer left running for the first trigger would have sent "on" again.
  await expect.poll(async () => (await statesOf(neighbour)).length).toBeGreaterThan(4);
  neighbour.toggle(0);
  expect((await statesOf(trigger)).at(-1)).toBe('off');
  expect([trigger.timer, renewed.timer]).toEqual([-1, -1]);
});

/**
 * Logs in without the library, so it works alike on both sides. `URLSearchParams` encodes the
 * password; a bare "&" in it would end the field early.
 */
async function logIn(demo: Demo, s = NORTH_GATE, u = 'operator', p = 'pä ss&1'): Promise<string> {
  const body = new URLSearchParams({ s, u, p, l: '1', output: 'json' });
  const reply = await fetch(demo.url + urls.login, { method: 'POST', body });
  return (await reply.json()).sessionId;
}

test.each<{ side: Side }>([{ side: 'own' }, { side: 'other' }])(
  'a camera is turned from the $side site',
  async ({ side }) => {
    const demo = await startPage(side);
    const session = await logIn(demo, '2', 'admin', 'harbour');
    const [cameras] = await answerOf<[Camera[]]>((callback) => kzweb.getList(session, callback));
    const [fixed = new kzweb.Camera()] = cameras;
    const yard = cameras.find(({ id }) => id === YARD) ?? fixed;
    const presets = side === 'own' ? kzweb.ptz(yard) : await answerOf((take) => kzweb.ptz(yard, take));
    // The own site gives the list itself, and `answerOf` gives it inside an array of results.
    // Flattening by two levels evens this out.
    expect([presets].flat(2)).toContainEqual({ id: '1', name: expect.any(String) });
    // `ptz` looks at the camera's own flag first, so nothing is sent for a fixed one.
    expect(kzweb.ptz(fixed, '1')).toBe(-1);

    // `steer` sends "1" as a preset because it reads as a finite number; a direction doesn't, and
    // goes as `dir`.
    for (const [action, command] of [
      ['1', { kind: 'preset', value: '1' }],
      [ptzDirections.up, { kind: 'move', value: ptzDirections.up }],
    ] as const) {
      kzweb.ptz(yard, action);
      await expect.poll(async () => (await demo.ptzCommands()).at(-1)).toMatchObject(command);
    }
    // The first command is the preset for the yard, so neither listing presets nor the call for
    // the fixed camera has moved anything.
    expect((await demo.ptzCommands())[0]).toMatchObject({ recorder: 2, camera: YARD });
  },
);

test('a log-in gives the session, and a refused one says so', async () => {
  const demo = await startPage('own');
  const reply = kzweb.loginServer(NORTH_GATE, 'operator', 'pä ss&1');
  expect(JSON.parse(`${reply}`)).toMatchObject({ success: true, sessionId: '0x1f' });
  expect(() => kzweb.loginServer(NORTH_GATE, 'operator', 'x')).toThrow('Incorrect Password/Username');
  // A page in place of JSON has to count as a refused log-in too.
  await demo.answer(urls.login, { body: '<html><body>Log in</body></html>' });
  expect(() => kzweb.loginServer(NORTH_GATE, 'operator', 'x')).toThrow('Incorrect Password/Username');

  kzweb.logoutServer('0x1f');
  await expect.poll(() => demo.openSessions(NORTH_GATE)).toBe(0);
});

test.each<{ side: Side }>([{ side: 'own' }, { side: 'other' }])(
  'recorded video is found, played and stepped through from the $side site',
  async ({ side }) => {
    const demo = await startPage(side);
    const isOwn = side === 'own';
    const session = await logIn(demo);
    const [cameras] = await answerOf<[Camera[]]>((callback) => kzweb.getList(session, callback));
    const [camera = new kzweb.Camera()] = cameras;
    // Whole seconds, because `Date2IETF` drops fractions and the time is compared exactly below.
    const start = Math.floor(Date.now() / 1000) * 1000 - 600_000;
    await demo.setRecordings(NORTH_GATE, { camera: FRONT_DOOR }, [{ start, end: start + 60_000, flags: 1 }]);
    const image = new Image();
    const search = async (from: number) =>
      isOwn
        ? kzweb.startSearch(camera, from, from + 60_000, image, true)
        : (
            await answerOf<[string]>((take) =>
              kzweb.startSearch(camera, from, from + 60_000, image, true, take),
            )
          )[0];

    // The recording ends at 60 seconds and this search begins at 120, so nothing is found and the
    // image stays as it was.
    expect(await search(start + 120_000)).toBe(-1);
    expect(image.alt).toBe('');
    const id = await search(start);
    expect(image.alt).toBe(id);
    const time = async () =>
      isOwn ? kzweb.getTime(id) : (await answerOf<[Date]>((take) => kzweb.getTime(id, take)))[0];
    expect(await time()).toEqual(new Date(start));
    const stopped = () => answerOf<[boolean]>((callback) => kzweb.checkSearch(id, callback));
    expect(await stopped()).toEqual([true]);

    // The speed comes back as a number on the own site, but as a text across sites.
    if (isOwn) expect(kzweb.playspeed(id, 100)).toBe(100);
    else expect(await answerOf((take) => kzweb.playspeed(id, 100, take))).toEqual(['100']);
    expect(await stopped()).toEqual([false]);
    expect(kzweb.playspeed(-1, 100)).toBe(-1);

    // Serves both sides: called plainly it returns the record, and `answerOf` passes it a
    // callback. `metadata` removes the -1, the id of a disabled camera across sites, before it
    // asks.
    const ask = (callback?: (reply: object) => void) =>
      kzweb.metadata(session, [-1, FRONT_DOOR], new Date(start), new Date(start + 60_000), callback);
    const found = isOwn ? ask() : (await answerOf<[object]>(ask))[0];
    expect(found).toMatchObject({ [FRONT_DOOR]: { metadata: { 0: { flags: 1 } } } });
  },
);

test.each([
  { wish: 'live video', isSearch: false },
  { wish: 'another time', isSearch: true },
])(
  'an image that is to show $wish by now is left alone by the answer to an earlier search',
  async (given) => {
    const demo = await startPage('other');
    const [cameras] = await answerOf<[Camera[]]>((take) => kzweb.getList(WAREHOUSE, take));
    const [camera = new kzweb.Camera()] = cameras;
    const image = new Image();
    onTestFinished(() => image.removeAttribute('src'));
    const end = Math.floor(Date.now() / 1000) * 1000 - 600_000;
    const start = end - 3_600_000;
    await demo.setRecordings(WAREHOUSE, { camera: FRONT_DOOR }, [{ start, end, flags: 1 }]);
    const heard: string[] = [];
    // Returns once the request has arrived, not once it is answered, so that the order of requests
    // is certain while replies are held.
    const search = async (from: number, element?: Element) => {
      const { length } = await demo.requests(urls.search);
      kzweb.startSearch(camera, from, end, element, (id: string) => heard.push(id));
      await expect.poll(() => demo.requests(urls.search)).toHaveLength(length + 1);
    };

    await demo.hold(urls.search);
    await search(start, image);
    // Either call takes the image away from the first search: a newer search takes its place, and
    // `viewFeed` deletes its entry in `awaitedSearches`.
    if (given.isSearch) await search(start + 60_000, image);
    else kzweb.viewFeed(image, camera, 90, 160, 5);
    const { alt } = image;
    await demo.releaseOne(urls.search);
    // The overtaken search is expected to be closed at the service, as nobody will use it.
    await expect.poll(() => demo.requests(urls.logout)).toHaveLength(1);
    expect([image.alt, heard]).toEqual([alt, []]);

    await demo.release(urls.search);
    await search(start); // without an image
    // The search without an image is always heard. The second search for the image adds one where
    // there was one.
    await expect.poll(() => heard).toHaveLength(given.isSearch ? 2 : 1);
    expect(image.alt).toBe(given.isSearch ? heard[0] : alt);
    // As many searches are open as callbacks were told of, so none is left behind.
    expect((await demo.openSearches()).search).toBe(heard.length);
  },
);

test('an image shows a search that was started just before its live video', async () => {
  const demo = await startPage('other');
  const [cameras] = await answerOf<[Camera[]]>((take) => kzweb.getList(WAREHOUSE, take));
  const [camera = new kzweb.Camera()] = cameras;
  const start = Math.floor(Date.now() / 1000) * 1000 - 600_000;
  const end = start + 60_000;
  await demo.setRecordings(WAREHOUSE, { camera: FRONT_DOOR }, [{ start, end, flags: 1 }]);
  const image = new Image();
  onTestFinished(() => image.removeAttribute('src'));
  for (const from of [start, start + 30_000]) {
    // Both calls run in the same turn, without waiting for the request in between as the test
    // above does. The second round starts with an image that already shows a search.
    const [id] = await answerOf<[string]>((take) => {
      kzweb.startSearch(camera, from, end, image, take);
      kzweb.viewFeed(image, camera, 90, 160, 5);
    });
    expect(image.alt).toBe(id);
  }
});

test('a page may fetch the answer to a search by itself', async () => {
  await startPage('other');
  // The library looks up `ndCall` on the global object, so `startSearch` uses this class. It hands
  // over a ready answer without sending a request.
  kzweb.ndCall = class extends kzweb.ndCall {
    override makeCall = () => kzweb.processSearchId({ search_id: '0x2f', frames: 9 });
  };
  const image = new Image();
  const found = await answerOf((take) => kzweb.startSearch(new kzweb.Camera(), 0, 1, image, take));
  expect([image.alt, ...found]).toEqual(['0x2f', '0x2f', 9]);
});

// Only 408 and 504 count as a timeout, which gives -2; other failures give -1.
test.each([
  { status: 504, result: -2 },
  { status: 408, result: -2 },
  { status: 500, result: -1 },
])('metadata that are answered with $status give $result', async ({ status, result }) => {
  const demo = await startPage('own');
  await demo.answer(urls.metadata, { status });
  expect(kzweb.metadata(WAREHOUSE, [FRONT_DOOR], new Date(0), new Date(1))).toBe(result);
});

test.each([
  { searchId: undefined, named: 's' },
  { searchId: -1, named: 's' },
  { searchId: '-1', named: 's' },
  { searchId: 'some search', named: 'search_id' },
])('the address of a frame names the search $searchId only if it is one', async ({ searchId, named }) => {
  await startPage('own');
  // The pattern includes the "=", so "s" can't match the beginning of "search_id".
  expect(new kzweb.Camera().pull(160, 90, 5, searchId)).toMatch(new RegExp(`\\?${named}=`));
});

test('an image shows one live frame after the other, and then those of a search', async () => {
  const demo = await startPage('own');
  const [cameras] = await answerOf<[Camera[]]>((callback) => kzweb.getList(WAREHOUSE, callback));
  const [camera = new kzweb.Camera()] = cameras;
  const image = new Image();
  kzweb.viewFeed(image, camera, 90, 160, 5);
  await expect.poll(async () => (await demo.requests(urls.legacyGetFrame)).length).toBeGreaterThan(2);
  // `viewFeed` takes the height before the width: 160 has to arrive as `w`.
  expect((await demo.requests(urls.legacyGetFrame))[1]?.query).toContainEqual(['w', '160']);
  // The feed reads `alt` anew for its frames, so setting it is enough to change from live video to
  // a search. A live frame may still be under way, hence the polling.
  image.alt = 'some search';
  const last = async () => (await demo.requests(urls.legacyGetFrame)).at(-1)?.query[0];
  await expect.poll(last).toEqual(['search_id', 'some search']);
});
