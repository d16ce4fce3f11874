/*
 * Drives the PTZ commands of cameras against a demo web service, and checks both the requests that
 * arrive there and what the callbacks hear. Each test starts its own depot, so held answers,
 * changed hosts and removed keys don't reach the next one. The camera "yard" has PTZ and "aisle"
 * has none. Several tests turn on the version of the web service, which decides between GET and
 * POST and may be slow, missing or unknown.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, ptzDirections, PtzPreset, ResponseStatus } = KZWEB2;

test.each([
  { version: '2.0.0.0', method: 'GET' },
  { version: '7.6.0.0', method: 'POST' },
])('version $version gets moves and recalls as $method, the speed always as POST', async (given) => {
  const { service, fetchCamera, sentTo } = await startDepot({ version: given.version, anyOrigin: true });
  const yard = await fetchCamera('yard');
  yard.ptzMove(ptzDirections.upLeft);
  yard.recallPtzPreset('2');
  yard.setPtzSpeed(30);
  const key = `key=${service.resourceKey}`;
  // The requests may arrive in any order, so they are sorted before the comparison. The expected
  // lines stand in alphabetical order for both methods: dir, preset, zpeed.
  await expect
    .poll(async () => (await sentTo(urls.ptz)).sort())
    .toEqual([
      `${given.method} s=2&camera=2049&dir=upLeft&${key}`,
      `${given.method} s=2&camera=2049&preset=2&${key}`,
      `POST s=2&camera=2049&zpeed=30&tspeed=30&pspeed=30&${key}`,
    ]);
  expect(yard.getPtzSpeed()).toBe(30);
});

// An answer counts as a success without any particular body, but a log-in page doesn't, although
// it comes without an error status.
test.each([
  { answer: {}, success: true },
  { answer: { body: 'ok' }, success: true },
  { answer: { status: 500 }, success: false },
  { answer: { body: KZWEB2.errors.ptz }, success: false },
  { answer: { body: '<html>Please log in</html>' }, success: false },
])('whoever moves a camera hears when the web service has answered $answer', async ({ answer, success }) => {
  const { demo, fetchCamera } = await startDepot();
  const yard = await fetchCamera('yard');
  await demo.answer(urls.ptz, answer);
  const [status] = await answerOf((callback) => yard.ptzMove(ptzDirections.up, callback));
  expect(status).toMatchObject({ success });
});

// While the version is awaited no command has left yet, so none may arrive afterwards. While the
// command itself is awaited both have been sent, and just their answers are given up. The
// callbacks hear of a failure in either case.
test.each([
  { silent: urls.version, commands: 0 },
  { silent: urls.ptz, commands: 2 },
])('moves and recalls that wait for $silent leave within three seconds, or never', async (given) => {
  const { demo, service, fetchCamera } = await startDepot({ anyOrigin: true });
  const yard = await fetchCamera('yard');
  // On a new host the version has to be asked for again; otherwise there would be no such request
  // to hold.
  if (given.silent === urls.version) service.changeHost(demo.url);
  await demo.hold(given.silent);
  // The clock is faked together with the timeouts, so that time measured and time waited advance
  // as one.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const answers: boolean[] = [];
  const keep = ({ success }: KZWEB2.ResponseStatus) => answers.push(success);
  yard.ptzMove(ptzDirections.up, keep);
  yard.recallPtzPreset('2', keep);
  // Time may jump only once the held request has arrived, or the patience could run out before the
  // case under test has come about.
  await vi.waitFor(async () => expect(await demo.requests(given.silent)).not.toEqual([]));
  vi.advanceTimersByTime(3001);
  // The answer comes after the three seconds are over. A version that late must not set off the
  // waiting commands.
  await demo.release(given.silent);
  await vi.waitFor(() => expect(answers).toEqual([false, false]));
  expect(await demo.requests(urls.ptz)).toHaveLength(given.commands);
});

test('a camera that has not taken a speed does not pass for one that has', async () => {
  const { demo, fetchCamera } = await startDepot();
  const yard = await fetchCamera('yard');
  await demo.answer(urls.ptz, { status: 500 });
  yard.setPtzSpeed(30);
  // The speed is given without a callback, so polling is the way to notice that the refused value
  // has been dropped.
  await expect.poll(() => yard.getPtzSpeed()).toBeUndefined();
});

test('a move is sent also when the version cannot be had, and after a log-in without the key', async () => {
  const { demo, service, depot, fetchCamera, sentTo } = await startDepot({ anyOrigin: true });
  const yard = await fetchCamera('yard');
  await demo.answer(urls.version, { status: 500 });
  service.changeHost(demo.url);
  // Puts the depot into a session without giving it a resource key. The expected request therefore
  // ends with the direction, and it is a POST because the version stayed unknown.
  Object.assign(depot, { loginRequired: true, sessionId: '0x2a' });
  yard.ptzMove(ptzDirections.none);
  await expect.poll(() => sentTo(urls.ptz)).toEqual(['POST s=0x2a&camera=2049&dir=none']);
});

test('a camera stops at once also where the web service knows no question for its version', async () => {
  const { demo, service, depot, fetchCamera, sentTo } = await startDepot({ anyOrigin: true });
  const yard = await fetchCamera('yard');
  await demo.answer(urls.version, { status: 404 });
  service.changeHost(demo.url);
  Object.assign(depot, { loginRequired: true, sessionId: '0x2a' });
  // Waiting for this answer makes sure that the 404 has been seen before the next question for the
  // version is held.
  await answerOf((callback) => yard.ptzMove(ptzDirections.up, callback));
  await demo.hold(urls.version);
  yard.ptzMove(ptzDirections.none);
  // The GET arrives while the version is still held, so the stop hasn't waited for it. The 404 was
  // taken as a sign of the first version.
  await expect.poll(() => sentTo(urls.ptz)).toContain('GET s=0x2a&camera=2049&dir=none');

  // Once the version is really told, it replaces that assumption, and the next move goes as POST.
  await demo.answer(urls.version);
  await demo.release(urls.version);
  await answerOf((callback) => service.version(callback));
  yard.ptzMove(ptzDirections.up);
  await expect.poll(() => sentTo(urls.ptz)).toContain('POST s=0x2a&camera=2049&dir=up');
});

// One camera lacks PTZ, the other the resource key. Both are errors thrown to the caller, not
// statuses for a callback.
test.each([
  { name: 'aisle', errorText: 'Camera does not support PTZ.' },
  { name: 'yard', errorText: 'CSRF enforced, passthrough will not work.' },
] as const)('commands are refused at once: $errorText', async ({ name, errorText }) => {
  const { service, fetchCamera } = await startDepot();
  const camera = await fetchCamera(name);
  service.setResourceKey('');
  expect(() => camera.ptzMove(ptzDirections.up)).toThrow(errorText);
  expect(() => camera.recallPtzPreset('1')).toThrow(errorText);
  expect(() => camera.setPtzSpeed(30)).toThrow(errorText);
});

test('a mechanical camera can always move, a fixed one has no presets either, and nobody is asked', async () => {
  const { demo, fetchCamera } = await startDepot();
  const [yard, aisle] = [await fetchCamera('yard'), await fetchCamera('aisle')];
  // Fetching the cameras has caused requests of its own, which would spoil the check for none at
  // the end.
  await demo.forgetRequests();
  const answers: unknown[][] = [];
  const keep = (...answer: unknown[]) => answers.push(answer);
  yard.ptzCanMove(keep, ptzDirections.up);
  aisle.ptzCanMove(keep, ptzDirections.up);
  aisle.getPtzPresets(keep);
  const refused = [new ResponseStatus(false, 'Camera does not support PTZ.')];
  // Nothing is awaited between the calls and this line, so the callbacks must have run before the
  // calls returned.
  expect(answers).toEqual([[new ResponseStatus(true), true], refused, refused]);
  expect(await demo.requests()).toEqual([]);
});

test('the presets of a camera come in their order', async () => {
  const { fetchCamera } = await startDepot();
  const yard = await fetchCamera('yard');
  const presets = [
    new PtzPreset('1', 'Containers'),
    new PtzPreset('2', 'Weighbridge'),
    new PtzPreset('3', ''),
  ];
  const answer = await answerOf((callback) => yard.getPtzPresets(callback));
  expect(answer).toEqual([new ResponseStatus(true), yard, presets]);
});

// A preset without a name is called "Undefined", JSON that comes as text is read as well, and a
// reply without a list means no presets. Only the error reply fails, and then no list is passed at
// all.
test.each([
  { body: { Presets: [{ id: '1' }] }, success: true, presets: [{ id: '1', name: 'Undefined' }] },
  { body: '{"Presets": [{"id": "1", "name": "Gate"}]}', success: true, presets: [{ id: '1', name: 'Gate' }] },
  { body: {}, success: true, presets: [] },
  { body: KZWEB2.errors.ptz, success: false, presets: undefined },
])('the reply $body holds the presets $presets', async ({ body, success, presets }) => {
  const { demo, fetchCamera } = await startDepot();
  const yard = await fetchCamera('yard');
  await demo.answer(urls.ptz, { body });
  const [status, , read] = await answerOf((callback) => yard.getPtzPresets(callback));
  expect([status, read]).toMatchObject([{ success }, presets]);
});
