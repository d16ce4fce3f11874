/*
 * Checks that search, timeline and single frames tell the same about what a device has recorded.
 * `search` opens a search and a timeline over the same span and gives their results, along with
 * `hasFrames`, which stays bound to both. The tests start a service of their own and then steer
 * it: they set recordings, delay writing, stop a retrieval or hold requests. The test of seeds
 * needs no service and calls `scatterStretches` alone.
 */
import { expect, test } from 'vitest';
import { FLAG_ALARM, FLAG_FREE_RUN, FLAG_MOTION } from '../www/scripts/api-v2/head/metadataFlags';
import { SearchStatusType } from '../www/scripts/api-v2/head/states';
import { urls } from '../www/scripts/api-v2/head/urls';
import { toUtcText } from './dates';
import { scatterStretches } from './scatterStretches';
import { cameraIds } from './site/depot/cameras';
import { startService } from './testing/startService';

const HOUR = 3_600_000;
/**
 * Minute -60 goes back to the start of the previous full hour: at 14:25 UTC this is 13:00. The
 * hour that begins here is therefore over by now.
 */
const lastHour = new Date().setUTCMinutes(-60, 0, 0);

type Stretch = { start: string; end: string; flags: number };
type Timelines = Record<string, { metadata: Stretch[] }>;
type Clips = { clips?: { startTime: string; endTime: string }[]; audioClips?: Clips['clips'] };

type Started = Awaited<ReturnType<typeof startService>>;

/** Opens a search and its timeline on recorder 2 or another, and gives what each says of the first device. */
async function search({ get }: Started, inputs: Record<string, number>, start: number, end: number, s = 2) {
  // The key from this request goes into both the search and the timeline.
  const { key } = (await get('resourceKey', { output: 'json' })).body as { key: string };
  const data = { s, ...inputs, start: toUtcText(start), end: toUtcText(end), key, responseVersion: 2 };
  const found = (await get('search', data)).body as {
    search_id: string;
    videoInfo: Clips[];
    audioInfo?: Clips[];
  };
  const timelines = (await get('metadata', data)).body as {
    sessionId: string;
    cameras: Timelines;
    audio: Timelines;
  };
  // Where there is `audioInfo`, it goes before `videoInfo`, and the clips are then read from
  // `audioClips`. A device without clips gives an empty list, not an error.
  const [info] = found.audioInfo ?? found.videoInfo;
  const clips = (info?.audioClips ?? info?.clips ?? []).map(({ startTime, endTime }) => [startTime, endTime]);
  const [timeline] = Object.values({ ...timelines.cameras, ...timelines.audio });
  /** Whether a picture of a time comes from the search, and from the timeline. */
  const hasFrames = async (time: number | string) => {
    // Times may be numbers or the texts found in replies; `new Date` takes both. The search is
    // asked with the recorder's number as `s`, the timeline with its own session in that place.
    const asked = { s, search_id: found.search_id, ...inputs, time: toUtcText(new Date(time)), w: 80, h: 45 };
    const replies = [
      await get('searchVideo', asked),
      await get('metadata', { ...asked, s: timelines.sessionId, action: 'frame' }),
    ];
    return replies.map(({ status }) => status === 200);
  };
  return { clips, stretches: timeline?.metadata ?? [], hasFrames, search_id: found.search_id };
}

test.each([
  { camera: 'garage', habit: 'records on motion', ago: 24, hours: 4, parts: [2, 500] },
  { camera: 'packingHall', habit: 'stopped half a day ago', ago: 14, hours: 4, parts: [1, 1] },
  { camera: 'packingHall', habit: 'has recorded nothing since', ago: 6, hours: 4, parts: [0, 0] },
  { camera: 'fuelStore', habit: 'recorded until it failed', ago: 36, hours: 30, parts: [1, 1] },
] as const)(
  'of $camera, which $habit, search, timeline and frames tell the same',
  async ({ camera, ago, hours, parts }) => {
    // The span is counted back from `lastHour`: 24 hours ago for 4 hours ends 20 hours before it.
    const start = lastHour - ago * HOUR;
    const service = await startService();
    const { clips, stretches, hasFrames } = await search(
      service,
      { camera: cameraIds[camera] },
      start,
      start + hours * HOUR,
    );

    const [least, most] = parts;
    expect(clips.length).toBeGreaterThanOrEqual(least);
    expect(clips.length).toBeLessThanOrEqual(most);
    // Just the outer edges are compared, because a timeline may split by flags what the search
    // gives as one clip. Without any, both edges are undefined on either side, and still equal.
    const edges = (spans: string[][]) => [spans[0]?.[0], spans.at(-1)?.[1]];
    expect(edges(stretches.map((stretch) => [stretch.start, stretch.end]))).toEqual(edges(clips));
    const [firstStart, firstEnd] = clips[0] ?? [];
    // Where nothing was found, the start of the span is tried instead, and neither source may have
    // a picture there.
    expect(await hasFrames(firstStart ?? start)).toEqual(Array(2).fill(clips.length > 0));
    // The end of a clip is no longer part of it, so a picture of exactly that time must be
    // missing.
    if (firstEnd) expect(await hasFrames(firstEnd)).toEqual([false, false]);
  },
);

test.each<{ device: string; input: Record<string, number> }>([
  { device: 'a camera', input: { camera: cameraIds.aisle } },
  { device: 'a microphone', input: { audio: 1 } },
])('the newest minute of $device is neither found nor shown until it is written', async ({ input }) => {
  // What was recorded within the last 60 seconds counts as not written yet.
  const started = await startService({ writingTime: 60_000 });
  const now = Date.now();
  const look = async () => {
    const { clips, stretches, hasFrames } = await search(started, input, now - 300_000, now);
    // Where nothing was found, `Date.parse('')` gives NaN. No comparison with NaN is true, so that
    // counts as not known.
    const ends = [clips.at(-1)?.[1], stretches.at(-1)?.end].map((end) => Date.parse(end ?? ''));
    // With a writing time of 60 seconds, an end can be no younger than about 59 seconds, even
    // rounded up. The limit of 55 leaves some room for the time that the requests take.
    const isKnown = ends.map((end) => end > now - 55_000);
    // Sound has no pictures, so frames are asked for only with a camera.
    return 'camera' in input ? [...isKnown, ...(await hasFrames(now - 50_000))] : isKnown;
  };
  expect(new Set(await look())).toEqual(new Set([false]));
  // The same service goes on with no delay, so the span that was refused before must now be known
  // up to its end.
  started.service.setWritingTime(2, 0);
  expect(new Set(await look())).toEqual(new Set([true]));
});

test('a test can set what a camera and a microphone have recorded, however long ago', async () => {
  const started = await startService();
  const start = Date.parse('2019-10-27T00:00:00Z');
  const at = (seconds: number) => toUtcText(start + seconds * 1000);
  const stretches = [
    { start: start + 60_000, end: start + 90_000, flags: FLAG_MOTION },
    { start: start + 30_000, end: start + 60_000, flags: FLAG_FREE_RUN },
    { start: start + 200_000, end: start + 300_000, flags: FLAG_ALARM },
  ];
  // The stretch at 60 seconds comes before the one at 30. The timeline keeps this order, while the
  // clips are sorted and joined: 30 to 60 and 60 to 90 become 30 to 90.
  started.service.setRecordings(2, { camera: cameraIds.aisle }, stretches);
  started.service.setRecordings(2, { microphone: 1 }, stretches.slice(2));

  // The search ends at 250 seconds, within the last stretch, which is therefore cut from 200-300
  // to 200-250.
  const video = await search(started, { camera: cameraIds.aisle }, start, start + 250_000);
  expect(video.stretches).toEqual([
    { start: at(60), end: at(90), flags: FLAG_MOTION },
    { start: at(30), end: at(60), flags: FLAG_FREE_RUN },
    { start: at(200), end: at(250), flags: FLAG_ALARM },
  ]);
  expect(video.clips).toEqual([
    [at(30), at(90)],
    [at(200), at(250)],
  ]);
  // Second 70 lies within the clip from 30 to 90, second 100 in the gap before 200.
  expect([await video.hasFrames(at(70)), await video.hasFrames(at(100))]).toEqual([
    [true, true],
    [false, false],
  ]);
  expect(await video.hasFrames(at(260))).toEqual([false, false]); // recorded, but nobody has searched it
  const sound = await search(started, { audio: 1 }, start, start + 250_000);
  expect([sound.clips, sound.stretches]).toEqual([[[at(200), at(250)]], video.stretches.slice(2)]);
});

test('a seed gives as many stretches as are wanted, in order and apart', () => {
  // So many stretches in so long a span would show an overlap or a wrong order that a few might
  // miss.
  const stretches = scatterStretches(7, 100_000, 0, 100_000 * 10_000);
  expect(stretches).toHaveLength(100_000);
  expect(
    stretches.every(({ start, end }, index) => start < end && end <= (stretches[index + 1]?.start ?? end)),
  ).toBe(true);
  // The same seed must give the same stretches again, or recordings would change between two
  // requests.
  expect(scatterStretches(7, 100, 0, 1e6)).toEqual(scatterStretches(7, 100, 0, 1e6));
});

test('open searches and timelines are counted until they are logged out', async () => {
  const started = await startService();
  const { search_id } = await search(started, { camera: cameraIds.aisle }, lastHour, lastHour + HOUR);
  expect(started.service.openSearches()).toEqual({ search: 1, metadata: 1, thumbnails: 0 });
  // Logging out with the id of the search closes that search alone; the timeline has a session of
  // its own and stays open.
  await started.get('logout', { s: search_id });
  expect(started.service.openSearches()).toEqual({ search: 0, metadata: 1, thumbnails: 0 });
});

test('the frames of a search stop coming where they are told to', async () => {
  const started = await startService();
  const { search_id } = await search(started, { camera: cameraIds.aisle }, lastHour, lastHour + 60_000);
  // Half of the 900 frames in this minute makes 450, at which the status turns to the error.
  started.service.stopRetrieval(0.5, 'errorSpace');
  const status = { status: SearchStatusType.errorSpace, frames: { retrieved: 450, total: 900 } };
  await expect
    .poll(async () => (await started.get('searchStatus', { s: search_id })).body)
    .toMatchObject({ status });
});

test('single frames are held apart from timelines, and released one by one', async () => {
  const started = await startService();
  const { service } = started;
  // Only requests with the action `frame` are held. The timeline is asked for at the same path and
  // must get through, or `search` would never return.
  service.hold({ path: urls.metadata, action: 'frame' });
  const { hasFrames } = await search(started, { camera: cameraIds.aisle }, lastHour, lastHour + HOUR);
  const answered: number[] = [];
  // Not awaited, since neither can finish before its request is released.
  for (const minute of [1, 2]) void hasFrames(lastHour + minute * 60_000).then(() => answered.push(minute));
  // The first request to this path opened the timeline; those after it ask for frames.
  const framesAsked = () => service.requests(urls.metadata).slice(1);
  await expect.poll(framesAsked).toHaveLength(2);
  service.releaseOne(urls.metadata);
  await expect.poll(() => answered).toHaveLength(1);
  // One release ends one request, and the other is still waiting.
  expect(framesAsked().filter(({ endedAt }) => endedAt !== undefined)).toHaveLength(1);
  service.release(urls.metadata);
  await expect.poll(() => answered).toHaveLength(2);
});
