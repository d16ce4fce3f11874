/*
 * Checks in a browser how players show recorded clips of a cloud archive, alone and together with
 * pictures of a recorder. The test room's demo server can hold, delay, refuse or cut its answers,
 * while viewers keep the frames and states of their players. Frame numbers tell what is on the
 * screen: a clip counts from its own start, 15 frames a second over 10 seconds, so from 0 to 149,
 * while a recorder's frame is numbered by its full time. A test gets its room and clips from
 * findArchive, mounts players with showRecording, seeks, and polls until playback has passed the
 * place in question.
 */
import { expect, test, vi } from 'vitest';
import { CLIP_DURATION, CLIP_FRAMES } from '../../demo/clips/clips';
import type { Answer } from '../../demo/steering';
import { urls } from '../../www/scripts/api-v2/head/urls';
import type { PlaybackState } from './index';
import { RECORDER_KINDS } from './page/sources';
import { showRecording } from './testing/showRecording';
import { at, between, findClips, findRecordings } from './testing/testRecording';
import { FRAME_RATE, frameNumberAt, shortenPatience, startTestRoom } from './testing/testRoom';
import { watchResources } from './testing/watchResources';
import { CLIPS, SET_ASIDE } from './tuning';

/** A clip counts its frames from its own start. */
const numberAt = (time: number) => frameNumberAt(time % CLIP_DURATION, FRAME_RATE);

/**
 * Opens a room and finds its clips in the range, by default the first 60 seconds. The room's own
 * members are passed on, so that a test can also steer the demo server and add cameras.
 */
async function findArchive(range = between(0, 60)) {
  const room = await startTestRoom();
  const source = await findClips(room.camera(), range);
  // The clips share one path and differ in the query, so an answer set for this path meets
  // whichever clip is asked for next. The watch starts before a player is mounted.
  return { ...room, range, source, path: new URL(source.src).pathname.slice(1), leftOpen: watchResources() };
}

// Second 23 lies 3 s into the clip that starts at 20, so it is frame 3 × 15 = 45. A step back from
// the first frame of the clip at 30 crosses the border, to frame 149 of the one before.
test('a stopped clip shows the frame of each seek and step, and holds nothing open', async () => {
  const { range, source, leftOpen } = await findArchive();
  const { viewer, seek, step } = showRecording({ ...range, lists: [[source]], speed: 0 });
  for (const [act, number] of [
    [() => seek(at(23)), 45],
    [() => step(1), 46],
    [() => step(-1), 45],
    [() => seek(at(30)), 0],
    [() => step(-1), 149],
  ] as const) {
    // Asked for ahead of the act, so that a frame drawn at once is not missed.
    const shown = viewer.nextFrames(1);
    act();
    expect((await shown).map((frame) => frame.number)).toEqual([number]);
    // Checked after each act, as a stopped clip has to let go of everything while it still stands
    // on the screen, and not just on unmounting.
    await expect.poll(leftOpen).toEqual([]);
  }
  // The seek follows the mounting directly, so no picture of the range's start may be drawn first.
  expect(viewer.frames[0]?.time).toBe(at(23));
});

test('where only a part of a clip is wanted, it shows the frames of that part', async () => {
  const { range, source } = await findArchive();
  // Each span now starts 2 s into its clip, and clipStart keeps the clip's own start. Second 23
  // must stay frame 45; counted from the span's start at 22 it would be frame 15.
  const parts = source.ranges?.map((clip) => ({
    ...clip,
    start: new Date(clip.start.getTime() + 2000),
    clipStart: clip.start,
  }));
  const { viewer, seek } = showRecording({ ...range, lists: [[{ ...source, ranges: parts }]], speed: 0 });
  seek(at(23));
  await expect.poll(() => viewer.frame).toMatchObject({ time: at(23), number: 45 });
});

/**
 * Has each seek announce its end before the assignment to currentTime returns, when the browser
 * can hardly have the new frame yet.
 */
function saySeekedEarly(): void {
  // Read before the spy is in place, so that the replacement calls the browser's own setter and
  // not itself.
  const { set } = Object.getOwnPropertyDescriptor(HTMLMediaElement.prototype, 'currentTime') ?? {};
  // A minute outlasts the test, so the right frame can't come from this wait running out.
  vi.spyOn(CLIPS, 'stillWait', 'get').mockReturnValue(60_000);
  vi.spyOn(HTMLMediaElement.prototype, 'currentTime', 'set').mockImplementation(function (
    this: HTMLMediaElement,
    time,
  ) {
    // The real seek has to begin first, since dispatchEvent runs the listeners at once. The
    // browser's own event still follows later.
    set?.call(this, time);
    this.dispatchEvent(new Event('seeked'));
  });
}

/**
 * Callers get a handle, but their callback is never run, so the frame has to be shown without that
 * report.
 */
function tellOfNoFrame(): void {
  vi.spyOn(HTMLVideoElement.prototype, 'requestVideoFrameCallback').mockReturnValue(0);
}

/** A busy one may have presented the first frame before the seek, and say so after it. */
function tellOfFirstFrameLate(): void {
  // The late report below hangs on "seeked", which this makes come during the seek itself.
  saySeekedEarly();
  const request = HTMLVideoElement.prototype.requestVideoFrameCallback;
  // Changes the first request alone; later ones reach the browser's own method again.
  vi.spyOn(HTMLVideoElement.prototype, 'requestVideoFrameCallback').mockImplementationOnce(function (
    this: HTMLVideoElement,
    onFrame,
  ) {
    const first = { mediaTime: 0 } as VideoFrameCallbackMetadata;
    this.addEventListener('seeked', () => onFrame(performance.now(), first), { once: true });
    // The real request still yields a proper handle, but its true report goes to an empty
    // callback, so the false one with media time 0 is all that this caller hears.
    return request.call(this, () => {});
  });
}

test.each([
  ['says "seeked" before it has the frame', saySeekedEarly],
  ['tells of the first frame during the seek', tellOfFirstFrameLate],
  ['tells of no frame', tellOfNoFrame],
])('a stopped clip shows the right frame in a browser that %s', async (_, misbehave) => {
  const { range, source } = await findArchive();
  // Done before mounting, so that the player meets the changed methods from its first seek on.
  misbehave();
  const { viewer, seek } = showRecording({ ...range, lists: [[source]], speed: 0 });
  seek(at(23));
  // The very next frame has to be the right one; a wrong picture that is replaced a moment later
  // would fail here.
  expect(await viewer.nextFrames(1)).toMatchObject([{ time: at(23), number: 45 }]);
});

// Going from second 18 past 21 crosses the border between two clips at 20.
test('clips play on from one to the next, in step with a recorder, and leave nothing', async () => {
  const { demo, path, range, source, camera, leftOpen } = await findArchive();
  const { lists } = await findRecordings([camera(2)], range, 'http-polling-jpeg');
  const { viewers, viewer, seek, unmount } = showRecording({
    ...range,
    lists: [[source], ...lists],
    speed: 1,
  });
  seek(at(18));
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(21));
  // A frame lasts about 67 ms, so the two panels may be one frame apart but not two.
  await expect
    .poll(() => Math.abs((viewer.frame?.time ?? 0) - (viewers[1].frame?.time ?? 0)))
    .toBeLessThan(100);

  // A busy machine may have the next frame in the element by the time that this one is drawn.
  const exact = viewer.frames.filter(({ number, time }) => number === numberAt(time + 1));
  expect(exact.length).toBeGreaterThan(0.7 * viewer.frames.length);
  const asked = (await demo.requests(path)).map(({ query }) => Object.fromEntries(query).clipid);
  // Compared as sets, since one clip may be asked for several times. The clip at 30 must not be
  // fetched this early.
  expect(new Set(asked)).toEqual(new Set([`clip-${at(10)}`, `clip-${at(20)}`]));
  unmount();
  await expect.poll(leftOpen).toEqual([]);
});

test('a recording goes on in the cloud where the recorder has a gap, and comes back', async () => {
  const { range, source, camera } = await findArchive();
  const { lists } = await findRecordings([camera()], range, 'http-polling-jpeg');
  // Cuts the recorder's video down to leave a gap from 5 to 12, which the clips have to fill.
  const recorded = lists.flat().map((own) => ({ ...own, ranges: [between(0, 5), between(12, 60)] }));
  const { viewer, seek } = showRecording({ ...range, lists: [[...recorded, source]], speed: 2 });
  seek(at(3));
  // Tells the origin of each frame by its number: one that fits the full time is the recorder's,
  // and one counted from a clip's start is not.
  const findPlaces = () => {
    const places = viewer.frames.map(({ number, time }) =>
      number === frameNumberAt(time, FRAME_RATE) ? 'recorder' : 'cloud',
    );
    // Keeps a place only where it differs from the one before, so a run of equal ones shrinks to a
    // single entry. Switching to and fro would leave more than three entries and fail.
    return places.filter((place, index) => place !== places[index - 1]);
  };
  await expect.poll(findPlaces).toEqual(['recorder', 'cloud', 'recorder']);
  expect(viewer.frame?.time).toBeGreaterThan(at(12));
  expect(viewer.states).not.toContain('noVideoAvailable');
});

test('a recording goes on in the cloud as soon as the recorder is silent in one format', async () => {
  const { demo, range, source, camera } = await findArchive();
  // One candidate for each kind that a recorder offers, so the player could try several formats
  // before it turns to the cloud.
  const found = await Promise.all(RECORDER_KINDS.map((kind) => findRecordings([camera()], range, kind)));
  const recorded = found.flatMap(({ lists }) => lists.flat());
  shortenPatience({ silence: 1500 });
  const { viewer, seek } = showRecording({ ...range, lists: [[...recorded, source]], speed: 1 });
  seek(at(3));
  await viewer.reaches('ok');
  await demo.answer(urls.searchVideo, { fault: 'silence' });
  // A number below 150 shows that the picture comes from a clip.
  await expect.poll(() => viewer.frame?.number).toBeLessThan(CLIP_FRAMES);
  const asked = (await demo.requests(urls.searchVideo)).map(({ query }) => Object.fromEntries(query).format);
  // A silent recorder would be as silent in its other formats, and trying each would cost another
  // 1.5 s of waiting.
  expect(new Set(asked).size).toBe(1);
});

test('what a slow recorder sends late never takes the place of a newer picture', async () => {
  const { demo, range, source, camera } = await findArchive();
  const { lists } = await findRecordings([camera()], range, 'http-polling-jpeg');
  shortenPatience({ silence: 4000 });
  vi.spyOn(SET_ASIDE, 'firstPause', 'get').mockReturnValue(1000);
  const { viewer, seek } = showRecording({ ...range, lists: [[...lists.flat(), source]], speed: 1 });
  seek(at(3));
  await viewer.reaches('ok');
  await demo.answer(urls.searchVideo, { fault: 'silence' });
  await expect.poll(() => viewer.frame?.number).toBeLessThan(CLIP_FRAMES);
  const before = viewer.frames.length;
  await demo.release(urls.searchVideo);
  // Shorter than the patience of 4 s, so the answers come late but are not given up.
  await demo.delay(urls.searchVideo, 2500);
  // Counts the answers that ran to their end, without the requests that the player dropped.
  const countAnswers = async () =>
    (await demo.requests(urls.searchVideo)).filter(({ isGivenUp, endedAt }) => endedAt && !isGivenUp).length;
  const answered = await countAnswers();
  // At least three late answers must have arrived, or the check of the times below would prove
  // nothing.
  await expect.poll(countAnswers).toBeGreaterThan(answered + 2);
  const times = viewer.frames.slice(before).map(({ time }) => time);
  // The smallest step from one frame to the next. Going back by less than a second is allowed for,
  // but not by the 2.5 s of the delay.
  expect(Math.min(...times.slice(1).map((time, index) => time - Number(times[index])))).toBeGreaterThan(
    -1000,
  );
});

test.each([
  { from: 7, states: ['ok', 'noVideoAvailable', 'ok'] },
  { from: 16, states: ['noVideoAvailable', 'ok'] },
])(
  'between two clips there is no video, and the time runs on from second $from',
  async ({ from, states }) => {
    const { range, source } = await findArchive();
    // Without the clip at 10, there is a gap from 10 to 20. A start at 7 plays up to it first,
    // while a start at 16 lies within it.
    const ranges = source.ranges?.filter(({ start }) => start.getTime() !== at(10));
    const { viewer, seek } = showRecording({ ...range, lists: [[{ ...source, ranges }]], speed: 4 });
    seek(at(from));
    await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(21));
    // Loading may or may not show in between, depending on the machine, so "awaiting" is left out.
    expect(viewer.states.filter((state) => state !== 'awaiting')).toEqual(states);
  },
);

test('a clip that is listed but gone is passed over, and what came before it is not played again', async () => {
  const { range, source } = await findArchive();
  const ranges = source.ranges?.map((clip) =>
    clip.start.getTime() === at(20) ? { ...clip, xSvClipId: 'clip-gone' } : clip,
  );
  const { viewer, seek } = showRecording({ ...range, lists: [[{ ...source, ranges }]], speed: 4 });
  seek(at(17));
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(30));
  const times = viewer.frames.map(({ time }) => time);
  // Sorting a copy by time must change nothing; a replayed stretch of the clip before would break
  // the order.
  expect(times).toEqual(times.toSorted((one, other) => one - other));
});

test('on a phone that lets no video play, a clip follows the time all the same', async () => {
  const { range, source } = await findArchive();
  const refusal = new DOMException('It saves power.', 'NotAllowedError');
  // The refusal concerns playing alone: seeking still works, and can bring the frames one by one.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(refusal);
  const { viewer, seek } = showRecording({ ...range, lists: [[source]], speed: 1 });
  seek(at(18));
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(21));
  // Over the 3 s from 18 to 21 this asks for more than two frames a second, so that it isn't just
  // a picture for each clip.
  expect(viewer.frames.length).toBeGreaterThan(6);
  expect(viewer.states).not.toContain('retrievalError');
});

test('nothing is skipped while the archive wants a new log-in', async () => {
  const { demo, path, range, source } = await findArchive();
  const { viewer, seek } = showRecording({ ...range, lists: [[source]], speed: 2 });
  seek(at(17));
  await viewer.nextFrames();
  // The clip at 10 is already playing, so the refusal is meant for the one at 20.
  await demo.answer(path, { status: 401 });
  await viewer.reaches('sourcesExhausted');
  await demo.release(path);
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(21));
  const first = viewer.frames.find(({ time }) => time >= at(20));
  // Had the time run on during the refusal, the first picture after it would lie further into the
  // clip.
  expect(first?.time).toBeLessThan(at(21));
});

test.each([
  { time: 'waits for', others: 'no other panel has pictures', hasOther: false },
  { time: 'runs on without', others: 'another panel has pictures', hasOther: true },
])('the playback time $time a slow clip where $others', async ({ hasOther }) => {
  const { demo, path, range, source, camera } = await findArchive();
  const { lists } = await findRecordings([camera(2)], range, 'http-polling-jpeg');
  const shown = [[source], ...(hasOther ? lists : [])];
  const { viewers, seek } = showRecording({ ...range, lists: shown, speed: 1 });
  // With a single panel both names stand for the same viewer.
  const [viewer, last] = [viewers[0], viewers[shown.length - 1]];
  seek(at(16));
  await viewer.nextFrames();
  await demo.hold(path);
  // The other panel carries the time beyond 21 while the clip at 20 is held. Alone, the clip at 10
  // can't get past 20, so 19 has to do.
  await expect.poll(() => last?.frame?.time).toBeGreaterThan(hasOther ? at(21) : at(19));
  await viewer.reaches('awaiting');
  await demo.release(path);
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(20));
  const first = viewer.frames.find((frame) => frame.time >= at(20));
  // If the time waited, the clip starts near 20; if it ran on, the clip joins in after 21.
  expect(Number(first?.time) > at(21)).toBe(hasOther);
});

test('a clip whose data stops for a moment leaves nothing out', async () => {
  const { demo, path, range, source } = await findArchive();
  const clip = { path, method: 'GET' };
  // The first answer breaks off midway, and the hold keeps both it and the request for the rest
  // back until the test lets them go.
  await demo.answerOne(clip, { fault: 'cut' });
  await demo.hold(clip);
  // Makes sure that the poll below sees a request of the player and not an earlier one.
  await demo.forgetRequests();
  const { viewer, seek } = showRecording({ ...range, lists: [[source]], speed: 1 });
  seek(at(10));
  await expect.poll(() => demo.requests(path)).not.toEqual([]);
  await demo.releaseOne(clip);
  await viewer.nextFrames();
  await viewer.reaches('awaiting'); // the rest comes too late
  await demo.release(clip);
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(15.5));
  const times = viewer.frames.map(({ time }) => time);
  const steps = times.slice(1).map((time, index) => time - (times[index] ?? 0));
  // Steps are measured between neighbouring frames, so a part lost at the cut would show as a jump
  // of a second or more.
  expect(Math.max(...steps)).toBeLessThan(1000);
  expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'ok']);
});

test.each<{ fault: string; answer: Answer; state: PlaybackState }>([
  { fault: 'refused', answer: { status: 401 }, state: 'retrievalError' },
  { fault: 'a web page', answer: { body: '<h1>Log in</h1>' }, state: 'retrievalError' },
  { fault: 'never answered', answer: { fault: 'silence' }, state: 'timeout' },
])('a clip that is $fault says $state, and heals', async ({ answer, state }) => {
  const { demo, path, range, source } = await findArchive();
  // For the other faults the patience is long, so that a timeout can't be reported in place of the
  // error.
  shortenPatience({ silence: state === 'timeout' ? 1500 : 10_000 });
  await demo.answer(path, answer);
  const { viewer } = showRecording({ ...range, lists: [[source]], speed: 1 });
  await viewer.reaches('sourcesExhausted');
  await demo.release(path);
  // It has to recover by itself, without a seek or a new list.
  await viewer.reaches('ok');
  expect(viewer.states.slice(0, 3)).toEqual(['awaiting', state, 'sourcesExhausted']);
});
