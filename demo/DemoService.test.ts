/*
 * Starts a demo web service for each test and checks over HTTP what a client gets from it. Through
 * `service` a test steers it, by setting answers, holds, faults, passwords or rights, while `get`,
 * `post`, `ask` and `logIn` play the client. Steering stays in force until it is released or set
 * anew, so the order of steps counts: a log-in, for example, has to come before an answer that
 * covers every path. The tables name versions on both sides of a change in behaviour. No test
 * leaves state for the next, as each one has a service of its own.
 */
import { once } from 'node:events';
import { get as getSecurely } from 'node:https';
import { expect, onTestFinished, test } from 'vitest';
import { urls } from '../www/scripts/api-v2/head/urls';
import { cameraIds } from './site/depot/cameras';
import { startOnFreePort } from './startOnFreePort';
import type { SteeredRequests } from './steering';
import { startService } from './testing/startService';

// Each row adds members to those of the row before, and the order within `health` is checked too,
// since the keys are compared as a list. Moving a member in the reply therefore fails the test,
// even if its value is right.
test.each([
  { version: '7.1.7.0', health: ['uptime', 'servers'] },
  { version: '7.1.8.0', health: ['uptime', 'servers', 'version', 'os'] },
  {
    version: '7.7.5700.0',
    health: ['uptime', 'servers', 'version', 'os', 'streams', 'processes', 'system'],
  },
])('the health of version $version holds $health', async ({ version, health }) => {
  const { get } = await startService({ version });
  const { body } = await get('health');
  expect(Object.keys(body as object)).toEqual(['success', ...health]);
});

test.each([
  { version: '9.1.9.0', recorders: 1 },
  { version: '9.2.0.0', recorders: 0 },
])('the health of version $version lists $recorders recorders', async ({ version, recorders }) => {
  const { get } = await startService({ version });
  // Matching on `length` checks how many recorders are listed and leaves their contents open.
  expect((await get('health')).body).toMatchObject({ servers: { length: recorders } });
});

// Both rows describe the same view in two forms. The newer one has a third item, "0x1f_10", where
// the older one has null, and the audio input names its server by a number instead of a string.
// Arrays must match in length here, so the older form has exactly four places.
test.each([
  {
    version: '8.1.0.0',
    view: { cameras: [{ camera: '771' }, { camera: '1027' }, null, null], audioInput: { server: '31' } },
  },
  {
    version: '8.2.0.0',
    view: { items: [{ id: '771' }, { id: '1027' }, { id: '0x1f_10' }], audioInput: { server: 1 } },
  },
])('a view of version $version is $view', async ({ version, view }) => {
  const { get, logIn } = await startService({ version, recorders: ['northGate'] });
  // The password has an umlaut, a space and an ampersand, so this log-in also fails if the form is
  // encoded or read wrongly.
  const s = await logIn(1, 'operator', 'pä ss&1');
  expect((await get('getViewList', { s })).body).toMatchObject({ Views: [view] });
});

// The last two rows settle how versions are compared: part by part, as numbers. 19.05 comes after
// 19.4, because 5 is more than 4, although "05" sorts before "4" as text.
test.each([
  { version: '2.0.0.0', name: 'version', status: 404, type: 'application/json' },
  { version: '2.0.0.0', name: 'getServerList', status: 200, type: 'text/plain' },
  { version: '3.0.0.0', name: 'getServerList', status: 200, type: 'application/json' },
  { version: '19.4.0.0', name: 'addresses', status: 404, type: 'application/json' },
  { version: '19.05.0.0', name: 'addresses', status: 200, type: 'application/json' },
] as const)('version $version answers $name with $status, $type', async ({ version, name, status, type }) => {
  const { get } = await startService({ version });
  const reply = await get(name);
  expect([reply.status, reply.headers.get('Content-Type')]).toEqual([status, type]);
});

test.each([
  { lists: 'empty', left: [[]] },
  { lists: 'first', left: [[{ name: 'Harbour Depot' }]] },
  { lists: 'half', left: [[{ name: 'Harbour Depot' }, { name: 'Old Mill' }]] },
  { lists: 'missing', left: [] },
] as const)('a reply can come with its lists $lists', async ({ lists, left }) => {
  // The two hanging recorders are added behind the named ones, which makes four. So "half" leaves
  // two and "first" leaves one, and what is left are recorders with known names.
  const { service, get } = await startService({ recorders: ['depot', 'oldMill'], hangingRecorders: 2 });
  // An answer that only has `lists` doesn't replace the reply: the service works out its own and
  // then spoils the lists in it.
  service.answer(urls.getServerList, { lists });
  const body = (await get('getServerList')).body as object;
  // Only members that are arrays are kept, so a missing list gives [] and an empty one gives [[]].
  // This tells the two cases apart without naming the member.
  expect(Object.values(body).filter(Array.isArray)).toMatchObject(left);
});

// The header depends on the version only while `anyOrigin` is false, and then only for paths that
// have a route, as "version" does. Without the header, `headers.get` gives null, which is what the
// first row expects.
test.each([
  { version: '7.5.9.9', anyOrigin: false, allowed: null },
  { version: '7.5.9.9', anyOrigin: true, allowed: 'http://page.example.test' },
  { version: '7.6.0.0', anyOrigin: false, allowed: 'http://page.example.test' },
])('version $version, any origin allowed: $anyOrigin, lets $allowed ask', async ({ allowed, ...options }) => {
  const { get } = await startService(options);
  const { headers } = await get('version', {}, { Origin: 'http://page.example.test' });
  expect(headers.get('Access-Control-Allow-Origin')).toBe(allowed);
});

test('a web service that is down drops every request but the one that a test answers', async () => {
  const { service, ask, get } = await startService();
  service.answer('*', { fault: 'drop' });
  // The answer for a single path wins over the one for "*", which still drops everything else.
  service.answer('version.web', { status: 503 });
  await expect(ask('')).rejects.toThrow();
  expect((await get('version')).status).toBe(503);
  service.release('*');
  expect((await ask('', { method: 'HEAD' })).status).toBe(200);
  expect((await ask('service.web', { method: 'HEAD' })).status).toBe(200);
  expect((await ask('nothing.web')).status).toBe(404);
});

test('a web service that was offline is back at the same address', async () => {
  const { service, get } = await startService();
  // The connections are cut but the port stays taken, so `get` can go on with the address it got
  // at the start.
  service.setOffline(true);
  await expect(get('version')).rejects.toThrow();
  service.setOffline(false);
  expect((await get('version')).status).toBe(200);
});

test.each([
  { body: undefined, type: 'application/json' },
  { body: 'Given', type: 'text/plain' },
])('a reply of the type $type is cut after its headers', async ({ body, type }) => {
  const { service } = await startService();
  // Without a body, a cut reply takes status, headers and body from the service's own answer,
  // hence JSON. With one, the given answer is used as it is, and a string is sent as plain text.
  service.answer('version.web', { fault: 'cut', body });
  const reply = await fetch(`${service.url}version.web`);
  expect([reply.status, reply.headers.get('Content-Type')]).toEqual([200, type]);
  // `fetch` resolves as soon as the headers are there, so the cut shows only when the body is
  // read.
  await expect(reply.text()).rejects.toThrow();
});

// The three cases fail at different depths. "%E0%A4%A" breaks off within a character, so decoding
// the argument throws and becomes a refusal with 400. A form without fields still reaches the
// log-in, whose reply has status 200. Five million characters are too many to be read, so the
// connection is closed without a reply.
test.each([
  { sent: 'a name in broken encoding', path: 'eventmonitoring.web/profiles/%E0%A4%A', status: 400 },
  { sent: 'a form without fields', path: 'login.web', form: 'no field', status: 200 },
  { sent: 'far too much', path: 'login.web', form: 'p'.repeat(5_000_000), status: 'dropped' },
])('$sent harms nobody', async ({ path, form, status }) => {
  const { ask, get } = await startService();
  const headers = { 'Content-Type': 'multipart/form-data; boundary=field' };
  const reply = ask(path, form ? { method: 'POST', body: form, headers } : {});
  // A dropped connection rejects, and is turned into a word here so that it can stand in the table
  // beside the statuses.
  expect(await reply.then((answered) => answered.status).catch(() => 'dropped')).toBe(status);
  expect((await get('version')).status).toBe(200);
});

test('a web service moves to another address, over HTTPS, and says where it is', async () => {
  const { service, ask } = await startService();
  const relay = await service.openAddress('https');
  // The first detected address has no port, and is reported with port 0 below. No internal ones
  // are given, so that list stays empty.
  service.setAddresses({ detected: ['http://198.51.100.7'], relay, throttled: ['00:11:22:33:44:55'] });
  await service.closeAddress(service.url);
  await expect(ask('')).rejects.toThrow();

  // The service makes its own certificate, which no authority vouches for, so the check is turned
  // off for this request alone.
  const [reply] = await once(getSecurely(`${relay}addresses.web`, { rejectUnauthorized: false }), 'response');
  const { addresses } = JSON.parse(`${await reply.toArray()}`);
  expect(addresses).toEqual({
    internal: [],
    detected: [{ protocol: 'http', host: '198.51.100.7', port: 0 }],
    relay: {
      address: { protocol: 'https', host: '127.0.0.1', port: Number(new URL(relay).port) },
      throttled: ['00:11:22:33:44:55'],
    },
  });
});

// Every field narrows the choice further, and one left out matches anything. Ids may be numbers or
// strings: recorder "12" and camera 1027 meet the same requests as 12 and "1027". The last row
// steers nothing, because the requests below aren't sent with POST.
test.each<{ which: Exclude<SteeredRequests, string>; steered: string[] }>([
  { which: { path: urls.camera }, steered: ['1/771', '1/1027', '12/771', '12/1027'] },
  { which: { path: urls.camera, recorder: 1 }, steered: ['1/771', '1/1027'] },
  { which: { path: '*', camera: '771' }, steered: ['1/771', '12/771'] },
  { which: { path: urls.camera, recorder: '12', camera: 1027 }, steered: ['12/1027'] },
  { which: { path: urls.camera, method: 'POST' }, steered: [] },
])('an answer for $which goes to $steered, until it is released', async ({ which, steered }) => {
  const { service, get, logIn } = await startService({ recorders: ['northGate', 'warehouse'] });
  // Recorder 12 needs no log-in, so its id serves as the session. The log-in at recorder 1 must
  // come before the answer for "*", which would meet it with 503.
  const sessions = { 1: await logIn(1, 'operator', 'pä ss&1'), 12: 12 };
  const findSteered = async () => {
    const asked = Object.entries(sessions).flatMap(([recorder, s]) =>
      [771, 1027].map(async (camera) => {
        const { status } = await get('camera', { s, camera });
        // Only 418 counts as steered; the 503 of the general answer means that the request passed
        // the narrower one by. The order of the result is fixed, as `Promise.all` keeps that of
        // the requests and the keys 1 and 12 come in ascending order.
        return status === 418 ? [`${recorder}/${camera}`] : [];
      }),
    );
    return (await Promise.all(asked)).flat();
  };
  service.answer('*', { status: 503 });
  service.answer(which, { status: 418 });
  expect(await findSteered()).toEqual(steered);
  service.release(which.path);
  expect(await findSteered()).toEqual([]);
});

// The action follows from the data that is sent, not from the path. With `dir: 'none'`, for
// instance, a request to "ptz" is no move, so it gets the usual reply.
test.each([
  { path: 'map', action: 'picture', steered: { map: '2_1' }, passing: { legacy: 'false' } },
  { path: 'digitalPtz', action: 'canMove', steered: { ptz: 9001, dir: 'up' }, passing: { ptz: 9001 } },
  {
    path: 'ptz',
    action: 'move',
    steered: { camera: 2049, dir: 'up' },
    passing: { camera: 2049, dir: 'none' },
  },
] as const)('an answer for $action leaves the other uses of its path alone', async (given) => {
  const { service, get } = await startService();
  service.answer({ path: urls[given.path], action: given.action }, { status: 418 });
  const ask = async (data: object) => (await get(given.path, { s: 2, ...data })).status;
  expect([await ask(given.steered), await ask(given.passing)]).toEqual([418, 200]);
});

test('a held camera lets the others pass', async () => {
  const { service, get } = await startService({ recorders: ['warehouse'] });
  service.hold({ path: urls.cachedThumbnail, camera: 771 });
  const held = get('cachedThumbnail', { s: 12, camera: 771 });
  expect((await get('cachedThumbnail', { s: 12, camera: 1027 })).status).toBe(200);
  // A plain value wins the race only against a promise that is still pending. Had the held request
  // been answered by now, its reply would win, as it comes first in the list.
  expect(await Promise.race([held, 'waits'])).toBe('waits');
  service.release(urls.cachedThumbnail);
  expect((await held).status).toBe(200);
});

test('a new password takes the place of the old one, and of the tokens that stood for it', async () => {
  const { service, post } = await startService({ recorders: ['northGate'] });
  const logIn = async (proof: Record<string, string>) => {
    const { body } = await post('login', { s: 1, u: 'operator', ...proof });
    return body as { success: boolean; token?: string };
  };
  const { token = '' } = await logIn({ p: 'pä ss&1', save: '1' });
  // Shows that the token works by itself before the change; otherwise its refusal afterwards would
  // prove nothing.
  expect((await logIn({ token })).success).toBe(true);
  service.setPassword(1, 'operator', 'changed');
  const replies = [await logIn({ p: 'pä ss&1' }), await logIn({ token }), await logIn({ p: 'changed' })];
  expect(replies.map(({ success }) => success)).toEqual([false, false, true]);
});

test.each([
  { motion: true, loss: false },
  { motion: false, loss: true },
  { motion: true, loss: true },
])('a camera reports what it is told: motion $motion, loss $loss', async (status) => {
  const { service, get } = await startService({ recorders: ['warehouse'] });
  service.setCameraStatus(12, 771, status);
  expect((await get('status', { s: 12, camera: 771 })).body).toMatchObject({ camera: [{ status }] });
});

test('cameras are listed without the formats and the resolution that are held back', async () => {
  const { service, get } = await startService({ recorders: ['testRoom'] });
  // The formats named are a limit and not a gift: "mpeg4" is allowed here, yet the cameras don't
  // list it.
  service.limitFormats('transcodedJpeg', 'mpeg4');
  service.hideResolution(20, 2);
  const size = { width: 640, height: 360 };
  const formats = ['transcodedJpeg'];
  expect((await get('getCameraList', { s: 20 })).body).toMatchObject({
    Cameras: expect.arrayContaining([
      expect.objectContaining({ id: '1', formats, resolution: size }),
      expect.objectContaining({ id: '2', formats, resolution: null }),
    ]),
  });
});

test('a right is taken from whoever is logged in, and from those who need no log-in', async () => {
  const { service, get, logIn } = await startService();
  // The first visitor uses the bare id of the recorder, the second a session from a log-in. Both
  // are kept across `takeRights`, so the change has to reach sessions that are already open.
  const visitors = [2, await logIn(2, 'admin', 'harbour')];
  const mayDo = () =>
    Promise.all(
      visitors.map(async (s) => {
        const [presets, picture] = await Promise.all([
          get('ptz', { s, camera: cameraIds.yard }),
          get('video', { s, camera: cameraIds.yard, w: 80 }),
        ]);
        // What counts is the content of a reply: a list of presets, or the mark of a JPEG picture.
        return { steer: presets.bytes.includes('Presets'), watch: picture.bytes.includes('JFIF') };
      }),
    );
  expect(await mayDo()).toEqual(Array(2).fill({ steer: true, watch: true }));
  service.takeRights(2, 'ptz', 'search');
  expect(await mayDo()).toEqual(Array(2).fill({ steer: false, watch: true }));
});

test('the log tells which requests were given up', async () => {
  const { service, ask } = await startService();
  service.hold('version.web');
  const leaving = new AbortController();
  const abandoned = ask('version.web', { signal: leaving.signal });
  // This request is answered while the other is held, which gives the log a finished entry to set
  // against the abandoned one.
  await ask('');
  leaving.abort();
  await expect(abandoned).rejects.toThrow();
  // The service learns of the closed connection a little later than the client, so the log is
  // asked repeatedly. Other entries, and another order, are allowed.
  await expect
    .poll(() => service.requests().map(({ path, isGivenUp }) => [path, isGivenUp]))
    .toEqual(
      expect.arrayContaining([
        ['version.web', true],
        ['', false],
      ]),
    );
});

test('several web services run side by side and share nothing', async () => {
  const [old, recent] = await Promise.all([
    startService({ version: '7.5.0.0', recorders: ['warehouse'] }),
    startService({ recorders: ['warehouse', 'northGate'] }),
  ]);
  // Both services have a recorder 12 and are asked with the same session, so a case kept in common
  // would turn up in the older one as well.
  await recent.post('bookmarkCases', { s: 12, name: 'Theft' });
  expect((await old.get('bookmarkCases', { s: 12 })).body).toMatchObject({ cases: { length: 1 } });
  expect((await recent.get('bookmarkCases', { s: 12 })).body).toMatchObject({ cases: { length: 2 } });
  expect((await old.get('version')).body).toMatchObject({ version: '7.5.0.0' });
});

test('a taken port is passed over, and a start keeps the processor busy for less than a second', async () => {
  const { service } = await startService();
  const port = Number(new URL(service.url).port);
  const before = process.cpuUsage();
  const next = await startOnFreePort({ port });
  const { user, system } = process.cpuUsage(before);
  // Registered before the checks, so that the second service is stopped even if one of them fails.
  onTestFinished(() => next.stop());
  expect(Number(new URL(next.url).port)).toBeGreaterThan(port);
  // `cpuUsage` counts microseconds of processor time, not time that passes: 300,000 for user and
  // 100,000 for system make 0.4 seconds. Waiting for a port costs next to nothing here.
  expect((user + system) / 1e6).toBeLessThan(1);
});

test('a test can ask for all that clients must keep to themselves', async () => {
  const options = { longSessionIds: true, repeatsSessions: true, recorders: ['northGate'] } as const;
  const { service, get, post, logIn } = await startService(options);
  const session = await logIn(1, 'operator', 'pä ss&1');
  // This log-in has the wrong password, which must be among the secrets all the same: passwords
  // are remembered from the request, before it is answered.
  await post('login', { s: 1, u: 'operator', p: 'my other password' });
  const { body } = await get('resourceKey', { output: 'json' });
  const { key } = body as { key: string };

  expect(session).toHaveLength(36);
  const secrets = [session, 'pä ss&1', 'my other password', key];
  expect(service.secrets()).toEqual(expect.arrayContaining(secrets));

  // With `repeatsSessions`, a refusal repeats the session that was sent, unless it consists of
  // digits only. The long id isn't one of those, so it follows the message.
  service.endSession(session);
  expect(await get('getCameraList', { s: session })).toMatchObject({
    body: { errorText: `Session expired ${session}` },
  });
});
