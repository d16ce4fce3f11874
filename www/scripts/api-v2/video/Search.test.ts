/*
 * Opens searches in recorded video through the public entry point of the API and checks their
 * playback, clock, status, log-out and frame addresses. Most tests go through `openSearch`, which
 * starts a web service, fetches one camera and opens a paused search on it. Where a special answer
 * is needed, a test puts a prepared one in place of the web service's own. The addresses are
 * compared on objects built by hand, without opening a search.
 */
import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import { loadPicture } from '../../../../test/browser/loadPicture';
import * as KZWEB2 from '..';

const { urls, SearchStatusType } = KZWEB2;
const [start, end] = recordedMinutes(10);
const later = (milliseconds: number) => new Date(start.getTime() + milliseconds);

/** A paused search of the reception, which takes 15 frames a second. */
async function openSearch(version?: string) {
  const started = await startDepot({ version });
  const camera = await started.fetchCamera('reception');
  const [search] = await resultsOf<[KZWEB2.Search]>((done) =>
    KZWEB2.getSearch(done, [camera], start, end, true),
  );
  return { ...started, camera, search };
}

test.each(['24.09.1.0', '7.5.0.0'])(
  'a search of a web service %s steps, plays and pauses',
  async (version) => {
    const { search } = await openSearch(version);
    const step = (size?: number | string) => resultsOf((callback) => search.step(callback, size));
    // The spread parts are evaluated in order, so the state is asked for only after the new speed
    // has been answered.
    const play = async (speed: number) => [
      ...(await resultsOf((callback) => search.setSpeed(callback, speed))),
      ...(await resultsOf((callback) => search.playing(callback))),
    ];

    // From frame 0, four forward gives 4 and one back gives 3; a step of 0, or none, stays there.
    // Frame 3 lies 3 / 15 s = 200 ms after the start, the time expected next.
    expect([await step('+4'), await step(-1), await step(0), await step()]).toEqual([[4], [3], [3], [3]]);
    expect((await resultsOf((callback) => search.getTime(callback)))[0]).toEqual(later(200));
    expect(await play(200)).toEqual([200, true]);
    expect(await play(0)).toEqual([0, false]);
  },
);

// A negative speed alone doesn't mean playing: -1 counts as standing still.
test.each([
  { body: '-1', isPlaying: false },
  { body: '-200', isPlaying: true },
])('at the speed $body, playing is $isPlaying', async ({ body, isPlaying }) => {
  const { demo, search } = await openSearch();
  await demo.answer(urls.speed, { body });
  expect(await resultsOf((callback) => search.playing(callback))).toEqual([isPlaying]);
});

test('the time comes with the duration and the difference of the clocks, where they are told', async () => {
  const { demo, search } = await openSearch();
  const headers = { 'X-Duration': '600', 'X-Server-Time': new Date(Date.now() + 3_600_000).toUTCString() };
  const body = { timeWithMs: '', time: '2024-01-31T12:00:05Z' };
  await demo.answer(urls.time, { body, headers }, { body: '2024-01-31T12:00:05.250Z' });
  const getTime = () => resultsOf((callback) => search.getTime(callback));

  // With `timeWithMs` empty, `time` is used. `toUTCString` drops the milliseconds, so the hour
  // between the clocks is compared loosely: a precision of -5 allows 50,000 ms either way.
  expect(await getTime()).toEqual([new Date(body.time), 600, expect.closeTo(3_600_000, -5)]);
  expect(await getTime()).toEqual([new Date('2024-01-31T12:00:05.250Z'), 0, 0]);
});

test('a search becomes complete, and is gone after its log-out', async () => {
  const { search, depot } = await openSearch();
  const getStatus = () => answerOf((callback) => search.getStatus(callback));

  // Ten minutes at 15 frames a second make 600 * 15 = 9000 frames.
  await expect.poll(getStatus).toContainEqual(new KZWEB2.SearchStatus(SearchStatusType.complete, 9000, 9000));
  await resultsOf((callback) => search.logout(callback));

  expect(await getStatus()).toEqual([new KZWEB2.ResponseStatus(false, 'An error occurred.')]);
  // The log-out ended only the session of the search, so the recorder keeps its own.
  expect(depot.sessionId).toBe('2');
});

test.each([
  {
    formats: ['jpeg', 'transcodedJpeg'],
    forwards: false,
    fields: 'w=1920;h=1080;q=10;format=transcodedJpeg',
  },
  { formats: ['jpeg', 'transcodedJpeg'], forwards: true, fields: 'format=jpeg' },
  { formats: ['jpeg'], forwards: false, fields: 'format=jpeg' },
])('a frame of $formats with forwarding $forwards asks for $fields', ({ formats, forwards, fields }) => {
  const service = new KZWEB2.Service('http://recorder.test');
  service.jpegForwarding.enabled = forwards;
  const camera = new KZWEB2.Camera(new KZWEB2.Server(service, 'Gate', '1', true, '0x1f'), 7);
  Object.assign(camera, { formats, quality: 8, resolution: new KZWEB2.CameraResolution(1280, 720) });
  const search = new KZWEB2.Search('0x9', [camera]);

  const address = search.getFrame(camera, new Date('2024-01-31T12:00:05.025Z'), 1920, 1080, 10, 'left');

  // The trailing number can't be foreseen, so it is replaced before comparing. The size stays as
  // asked for, although it exceeds the camera's resolution.
  expect(address.replace(/;\d+$/, ';now')).toBe(
    `${service.url()}${urls.searchVideo}?s=0x1f;search_id=0x9;camera=7;time=2024-01-31T12:00:05.025Z;stream=left;${fields};now`,
  );
  // Camera 8 is not among the inputs of the search and was given no formats.
  expect(search.getFrame(new KZWEB2.Camera(camera.server, 8), start, 320, 180, 5)).toBe('');
});

test('frames of a camera, and of a digital-PTZ view within the search, can be loaded', async () => {
  const { search, camera } = await openSearch();
  const [view] = await resultsOf<[KZWEB2.Camera, unknown]>((callback) =>
    camera.createDigitalPtzCamera(callback, 'normal', search.searchId),
  );
  for (const shown of [camera, view]) {
    expect((await loadPicture(search.getFrame(shown, later(1500), 320, 180, 5))).width).toBe(320);
  }
});
