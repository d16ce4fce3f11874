/*
 * Plays test recordings in rendered players and checks which pictures appear, when they do, and
 * what is asked of the web service. A test first calls search, which starts the room and yields
 * the source lists, and then hands these to showRecording, whose viewers keep the frames and
 * states that the assertions read. In between, demo holds, delays, spoils or releases the answers,
 * so the place of such a call decides which requests it meets. Waiting is done by polling in real
 * time, which is why the bounds on time leave some room.
 */
import { tryAnew } from '@brinmoor/chain/sendInTurn';
import { createRef } from 'react';
import { describe, expect, test } from 'vitest';
import type { Answer } from '../../demo/steering';
import { playHabit } from '../../test/browser/playHabit';
import { emptyUnseenCanvases } from '../../test/inside/habits/canvases';
import { type PlaybackState, PlayerGroup, type PlayerGroupHandle, type ROI } from './index';
import type { Kind } from './page/sources';
import { showRecording } from './testing/showRecording';
import { at, between, findRecordings, GAP } from './testing/testRecording';
import {
  FRAME_RATE,
  fieldsAskedOf,
  frameNumberAt,
  render,
  setHidden,
  shortenPatience,
  startTestRoom,
  urls,
} from './testing/testRoom';
import { numberOn, Renderer, Viewer } from './testing/Viewer';
import { watchResources } from './testing/watchResources';
import { RECORDED, RETRY } from './tuning';

const numberAt = (time: number) => frameNumberAt(time, FRAME_RATE);

/**
 * Equal neighbours count as sorted, so a time that stands still passes and only one that goes back
 * fails: 5, 5, 6 is sorted, 5, 4 is not.
 */
const isSorted = (times: readonly number[]) => times.every((time, index) => time >= (times[index - 1] ?? 0));

/**
 * It is announced as a JPEG but can't be decoded, so the request itself succeeds and the fault
 * shows only when the picture is read.
 */
const DAMAGED: Answer = { body: 'x', headers: { 'Content-Type': 'image/jpeg' } };

/**
 * Finds the recordings of two cameras. Times are in seconds from the start of the test recording,
 * so the default range covers 15 minutes.
 */
async function search(range = between(0, 900), kind: Kind = 'http-polling-jpeg') {
  const room = await startTestRoom();
  const { lists, id } = await findRecordings([room.camera(1), room.camera(2)], range, kind);
  // The watch on resources begins after the search has been awaited. Tests that need a single
  // player take the list of the first camera from here.
  return { ...room, id, range, lists, one: lists.slice(0, 1), leftOpen: watchResources() };
}

test('two players keep in step through play, pause, steps, seek and speed', async () => {
  const { range, lists, leftOpen } = await search();
  const { viewers, viewer, time, seek, step, change, unmount } = showRecording({ ...range, lists, speed: 1 });
  // At speed 0 a stream closes itself after one frame, so once both pictures are there, nothing
  // may stay open.
  const bothShow = async (number: number) => {
    await expect.poll(() => viewers.map(({ frame }) => frame?.number)).toEqual([number, number]);
    await expect.poll(leftOpen).toEqual([]);
  };

  await viewer.nextFrames(15);
  expect(viewer.frames[0]?.time).toBe(at(0));
  change({ speed: 0 });
  // The time is read after the pause, and from here on it is the reference for the steps below.
  const paused = numberAt(time());
  await bothShow(paused);

  // A step by a whole frame from the edge of one may fall to either side of the next edge.
  const elapsed = ((time() * FRAME_RATE) / 1000) % 1;
  // Moves to the middle of the frame that the time is in. At 0.8 of a frame this is -0.3 * 1000 /
  // 15, or 20 ms back. The frame stays the same, so its number still holds.
  seek(time() + ((0.5 - elapsed) * 1000) / FRAME_RATE);
  // The second number is the distance from the paused frame after all steps so far, not that of
  // the single step. The last one goes beyond the start of the walk to the frame before it.
  for (const [direction, moved] of [
    [1, 1],
    [1, 2],
    [-1, 1],
    [-1, 0],
    [-1, -1],
  ] as const) {
    step(direction);
    await bothShow(paused + moved);
  }

  seek(at(300));
  // The time moves at once with the seek, while the picture has to be fetched and is polled for.
  expect(time()).toBe(at(300));
  await bothShow(numberAt(at(300)));
  // These steps don't wait for pictures. Thirty of them at 15 frames a second make exactly 2 s, so
  // rounding in a single step must not add up.
  for (let count = 0; count < 30; count++) step(1);
  expect(time()).toBe(at(302));
  await bothShow(numberAt(at(302)));

  change({ speed: 4 });
  const fast = await viewer.nextFrames(15);
  const [first, last] = [fast[0], fast.at(-1)];
  if (!first || !last) throw new Error('Nothing was shown.');
  // Recorded time per real time would be 4 at best. The bound of 2.5 leaves room for a slow
  // machine, yet rules out playing at the former speed of 1.
  expect((last.time - first.time) / (last.seenAt - first.seenAt)).toBeGreaterThan(2.5);
  // Covers whatever both players have shown since the start, so a picture under a wrong time is
  // found in any phase, be it playing, stepping or seeking.
  for (const frame of viewers.flatMap(({ frames }) => frames))
    expect(frame.number).toBe(numberAt(frame.time));

  // The players are still running at speed 4 here, so their streams are open and have to be closed
  // by the unmounting.
  unmount();
  await expect.poll(leftOpen).toEqual([]);
});

test('a stopped recording has its picture again once the browser has restored a lost canvas', async () => {
  const { range, one, leftOpen } = await search();
  const { viewer, seek } = showRecording({ ...range, lists: one, speed: 0 });
  seek(at(300));
  await viewer.nextFrames(1);
  await expect.poll(leftOpen).toEqual([]);
  const canvas = document.querySelector('canvas');
  // Wiping the canvas stands in for its loss. The check after it makes sure that the number is
  // really gone, else the later one would prove nothing.
  canvas?.getContext('2d')?.clearRect(0, 0, canvas.width, canvas.height);
  expect(viewer.kept && numberOn(viewer.kept)).not.toBe(numberAt(at(300)));

  // The group is stopped and its stream closed, so no further frame would come by itself. Only
  // this event can bring the picture back.
  canvas?.dispatchEvent(new Event('contextrestored'));

  await viewer.nextFrames(1);
  expect(viewer.kept && numberOn(viewer.kept)).toBe(numberAt(at(300)));
});

test('a stopped recording has its picture again where canvases come back empty from a page that nobody saw', async () => {
  playHabit(emptyUnseenCanvases);
  const { demo, range, one } = await search();
  const { viewer, seek } = showRecording({ ...range, lists: one, speed: 0 });
  seek(at(300));
  await viewer.nextFrames(1);
  // A copy, so that states told later can't slip into what is expected at the end.
  const told = [...viewer.states];
  setHidden(true);
  setHidden(false);
  // There is no await since the page was hidden and shown, so the canvas is seen here before a new
  // picture can have come.
  expect(viewer.kept && numberOn(viewer.kept)).not.toBe(numberAt(at(300)));
  await viewer.nextFrames(1);
  expect(viewer.kept && numberOn(viewer.kept)).toBe(numberAt(at(300)));
  // One request for the seek and one for the return of the page. The viewer is told nothing of the
  // second, since the states stay as they were.
  expect(await demo.requests(urls.searchVideo)).toHaveLength(2);
  expect(viewer.states).toEqual(told);
});

test('a picture comes also over a road that needs longer for it than a silent one is awaited', async () => {
  const { demo, range, one } = await search();
  // The limit on silence is far shorter than the slow road needs for the picture. It may count
  // only while nothing comes at all, not while an answer is still arriving.
  shortenPatience({ silence: 1500 });
  await demo.setRoad({ speed: 6 });
  const { viewer, seek } = showRecording({ ...range, lists: one, speed: 0 });
  seek(at(300));
  await viewer.nextFrames(1);
  expect(viewer.frame).toMatchObject({ time: at(300), number: numberAt(at(300)) });
});

test('frames are asked for up to a second ahead, and shown no earlier than their time', async () => {
  const { demo, range, one, session, id } = await search(between(0, 900), 'http-polling-transcoded-jpeg');
  // Taken before the players are rendered, so playback can't have begun any earlier. A frame that
  // lies 500 ms into the recording, but was seen 480 ms after this, would be listed as too early.
  const begunAt = Date.now();
  const { viewer } = showRecording({ ...range, lists: one, speed: 1 });
  await viewer.nextFrames(20);
  expect(viewer.frames.filter(({ time, seenAt }) => time - at(0) > seenAt - begunAt)).toEqual([]);

  const asked = await fieldsAskedOf(demo, urls.searchVideo);
  // How far a request runs ahead of playback, with the underscore field as the moment of asking. A
  // frame at 1.8 s that is asked for 1 s after the beginning has a lead of 800 ms.
  const leads = asked.map(({ time = '', _ }) => Date.parse(time) - at(0) - (Number(_) - begunAt));
  expect(Math.max(...leads)).toBeLessThanOrEqual(1000);
  // Entries are compared as a list, so the order of the fields counts too. The first request is
  // for the very start of the range, and whole seconds are written without milliseconds.
  expect(Object.entries(asked[0] ?? {})).toEqual([
    ['s', session],
    ['search_id', id],
    ['camera', '1'],
    ['format', 'transcodedJpeg'],
    ['time', range.start.toISOString().replace('.000', '')],
    ['q', '7'],
    ['w', '640'],
    ['h', '360'],
    ['_', expect.any(String)],
  ]);
});

test('a recording begins also where its first picture had to be asked for again', async () => {
  const { demo, range, one, host, session } = await search();
  await demo.hold('*');
  const { viewer } = showRecording({ ...range, lists: one, speed: 1 });
  // Each poll first asks for a new try and then counts, until the held first request has been
  // followed by a second.
  const askAgain = async () => {
    tryAnew(host, session);
    return (await demo.requests(urls.searchVideo)).length;
  };
  await expect.poll(askAgain).toBe(2);
  await demo.release('*');
  await viewer.nextFrames(5);
  // The time has waited for the first picture, so the repeated request must not cost the beginning
  // of the recording.
  expect(viewer.frames[0]?.time).toBe(at(0));
});

test('a group that starts stopped fetches nothing; a seek before there is a list is shown when the list comes', async () => {
  const { demo, range, one } = await search();
  // This group is never sought, so it has to stay at noVideo. The single request counted at the
  // end belongs to the other group.
  const untouched = showRecording({ ...range, lists: one, speed: 0 });
  const { viewer, seek, change } = showRecording({ ...range, lists: [undefined], speed: 0 });
  // No list is there yet, so the group has to keep the time of this seek until the sources arrive.
  seek(at(100));
  change({ lists: one });
  await viewer.nextFrames(1);
  expect(viewer.frame?.number).toBe(numberAt(at(100)));
  expect([untouched.viewer.states, viewer.states]).toEqual([['noVideo'], ['noVideo', 'awaiting', 'ok']]);
  expect(await demo.requests(urls.searchVideo)).toHaveLength(1);
});

describe('the playback time', () => {
  test.each<{ fault: string; answer: Answer }>([
    { fault: 'dropped', answer: { fault: 'drop' } },
    { fault: 'never answered', answer: { fault: 'silence' } },
    { fault: 'refused until the next log-in', answer: { status: 403 } },
  ])('stands while every request is $fault, and nothing is left out', async ({ answer }) => {
    const { demo, range, lists } = await search();
    shortenPatience({ silence: 1500 });
    const { viewers, times, time } = showRecording({ ...range, lists, speed: 1 });
    const countRequests = async () => (await demo.requests(urls.searchVideo)).length;
    await Promise.all(viewers.map((viewer) => viewer.nextFrames(15)));

    await demo.answer(urls.searchVideo, answer);
    // The time has run ahead of the last picture. When it is put back, a smaller value follows a
    // larger one, and that is what the poll waits for.
    await expect.poll(() => isSorted(times)).toBe(false);
    const [stood, asked] = [time(), await countRequests()];
    // Coming online makes the players try again at once. The first call happens while the fault
    // lasts, and the time must not move although new requests go out.
    const tryAgain = () => window.dispatchEvent(new Event('online'));
    tryAgain();
    await expect.poll(countRequests).toBeGreaterThan(asked);
    expect(time()).toBe(stood);

    const releasedAt = Date.now();
    await demo.release(urls.searchVideo);
    tryAgain();
    await Promise.all(viewers.map((viewer) => viewer.nextFrames(15)));
    for (const { frames } of viewers) {
      const last = frames.findLast(({ seenAt }) => seenAt < releasedAt);
      // The time was put back to about the last picture, so what lies between the two is less than
      // the wait for a picture. Without any earlier frame this is NaN, and the check fails.
      expect(stood - Number(last?.time)).toBeLessThan(RECORDED.pictureWait);
      // A busy machine drops frames, but never gets ahead of the clock. A time that ran on would be seconds ahead.
      const since = frames.filter(({ seenAt }) => seenAt >= releasedAt);
      expect(since.filter(({ time, seenAt }) => time - stood > seenAt - releasedAt)).toEqual([]);
    }
  });

  test('waits for the first frame as long as that takes, but not for a damaged one', async () => {
    const { demo, range, one } = await search();
    shortenPatience({ silence: 1500 });
    await demo.hold(urls.searchVideo);
    const { viewer, seek } = showRecording({ ...range, lists: one, speed: 1 });
    // Even after the player has given up on its source for the moment, the time stays at the
    // start, as the first frame shows once the answers are released.
    await viewer.reaches('sourcesExhausted');
    await demo.release(urls.searchVideo);
    await viewer.nextFrames();
    expect(viewer.frames[0]?.time).toBe(at(0));

    await demo.hold(urls.searchVideo);
    // The answers are held and spoilt at once. Releasing a single one lets exactly one damaged
    // picture through, while those after it stay on the way.
    await demo.answer({ path: urls.searchVideo, method: 'GET' }, DAMAGED);
    await demo.forgetRequests();
    seek(at(100));
    const countRequests = async () => (await demo.requests(urls.searchVideo)).length;
    await expect.poll(countRequests).toBeGreaterThan(0);
    const asked = await countRequests();
    await demo.releaseOne(urls.searchVideo);
    // A further request shows that the player has moved on from the damaged frame and doesn't wait
    // for it.
    await expect.poll(countRequests).toBeGreaterThan(asked);
    await demo.release(urls.searchVideo);
    // Strictly later than the seek, as the frame at that very time was the damaged one and is left
    // out.
    await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(100));
  });

  test('runs on without a broken camera, also where the others have recorded nothing', async () => {
    const { demo, range, lists } = await search();
    await demo.answer({ path: urls.searchVideo, camera: 1 }, { status: 500 });
    // The second camera has nothing from 12 to 20 s, while the first fails throughout. There, no
    // player has a picture that could carry the time onwards.
    const ranges = [between(0, 12), between(20, 900)];
    const [broken, whole = []] = lists;
    const { viewers, times, time, seek } = showRecording({
      ...range,
      lists: [broken, whole.map((source) => ({ ...source, ranges }))],
      speed: 4,
    });
    await expect.poll(() => viewers[1].frame?.time).toBeGreaterThan(at(20));
    // A time that was put back for the broken camera would show here as a smaller value.
    expect(isSorted(times)).toBe(true);
    // Starts inside the gap, so the time has to set off without any picture having been shown
    // since the seek.
    seek(at(15));
    await expect.poll(time).toBeGreaterThan(at(16));
  });

  test('starts where one camera is refused, and the other begins later', async () => {
    const { demo, range, lists } = await search();
    await demo.answer({ path: urls.searchVideo, camera: 1 }, { status: 404 });
    const [refused, later = []] = lists;
    const ranges = [between(5, 900)];
    const { viewers } = showRecording({
      ...range,
      lists: [refused, later.map((source) => ({ ...source, ranges }))],
      speed: 2,
    });
    const [first] = await viewers[1].nextFrames();
    // The recording begins at 5 s, and its first picture has to come within a second of that,
    // though the time began at 0 with a refusal.
    expect(first?.time).toBeLessThan(at(6));
  });

  test.each([
    { why: 'as one that is lost', status: 404 },
    { why: 'for good, as one that the user may not see', status: 403 },
  ])('runs on where one camera is refused $why, while the other is in a gap', async ({ status }) => {
    const { demo, range, lists } = await search();
    // A 403 may be the end of a log-in and is awaited for a while. Shortened, that wait is over
    // soon enough for the test.
    shortenPatience({ login: 1500 });
    const [refused, other = []] = lists;
    const ranges = [between(0, 2), between(60, 900)];
    const { viewers, time } = showRecording({
      ...range,
      lists: [refused, other.map((source) => ({ ...source, ranges }))],
      speed: 1,
    });
    // The refusal is set only once the other camera is in its gap, which lasts from 2 to 60 s. So
    // no picture from there can help the time along.
    await viewers[1].reaches('noVideoAvailable');
    const told = viewers[1].states.length;
    await demo.answer({ path: urls.searchVideo, camera: 1 }, { status });
    await viewers[0].reaches('sourcesExhausted');
    const from = time();
    await expect.poll(time).toBeGreaterThan(from + 3000);
    expect(viewers[1].states.slice(told)).toEqual([]); // nothing is late there, however long the time waits
  });

  test('waits once for what is refused, and finds the next picture within seconds', async () => {
    const { demo, range, one } = await search();
    const { viewer, times, time } = showRecording({ ...range, lists: one, speed: 1 });
    await expect.poll(time).toBeGreaterThan(at(0));
    await demo.answer(urls.searchVideo, { status: 404 });
    await viewer.reaches('sourcesExhausted');
    const refusedFrom = time();
    await expect.poll(time).toBeGreaterThan(refusedFrom + 3000);
    // Unlike with a dropped request, the time isn't put back for a missing recording. It waits and
    // then goes on from where it stood.
    expect(isSorted(times)).toBe(true);
    expect(viewer.hasPicture).toBe(false);
    await demo.release(urls.searchVideo);
    const from = time();
    const [next] = await viewer.nextFrames(1);
    // At speed 1 the time runs on during the pause before the next try, so the new picture lies at
    // most that pause later, plus a second for fetching it.
    expect(Number(next?.time) - from).toBeLessThan(RETRY.refusedPause + 1000);
  });

  test.each([
    { slow: 'a camera', fps: 0.3, delay: 0 },
    { slow: 'the network', fps: 15, delay: 2500 },
  ])('runs on where $slow brings a few frames a minute', async ({ fps, delay }) => {
    const { demo, range, one } = await search();
    await demo.delay(urls.searchVideo, delay);
    // Overrides the rate that the source tells of itself. At 0.3 a second, frames are about 3.3 s
    // apart, and such a distance must not pass for lateness.
    const lists = one.map((list) => list.map((source) => ({ ...source, fps })));
    const { viewer, times } = showRecording({ ...range, lists, speed: 1 });
    await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(3));
    expect(isSorted(times)).toBe(true);
  });

  test('waits for no frame where there is no player', async () => {
    const begunAt = Date.now();
    const { time } = showRecording({ ...between(0, 900), lists: [], speed: 1 });
    await expect.poll(time).toBeGreaterThan(at(0));
    // Real time gone by, less the time played. A wait for a picture that nobody shows would make
    // this difference grow.
    expect(Date.now() - begunAt - (time() - at(0))).toBeLessThan(1500);
  });

  test('stops at the end, and goes on when the range grows', async () => {
    const { range, one, leftOpen } = await search();
    const { viewer, time, step, change } = showRecording({ ...between(0, 1), lists: one, speed: 1 });
    // The time stops exactly at the end, and the frame that belongs to this moment is still shown
    // before the stream closes.
    await expect.poll(time).toBe(at(1));
    await expect.poll(() => viewer.frame?.number).toBe(numberAt(at(1)));
    await expect.poll(leftOpen).toEqual([]);
    // A step can't lead beyond the end of the range.
    step(1);
    expect(time()).toBe(at(1));

    // The speed is still 1, so a later end alone has to set the time going again.
    change({ end: range.end });
    await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(1.5));
  });

  test('keeps a seek beyond the range, and is not moved by a new range', async () => {
    const { one } = await search();
    const { viewer, seek, change } = showRecording({ ...between(0, 10), lists: one, speed: 1 });
    // Lies outside the range of 0 to 10 s and is kept nonetheless. The new range follows without
    // an await, so no frame from the old start comes in between.
    seek(at(200));
    change(between(100, 300));
    const frames = await viewer.nextFrames();
    expect(frames[0]?.time).toBe(at(200));
    expect(frames.at(-1)?.time).toBeGreaterThan(at(200));
  });
});

test.each([
  { gap: 'that the ranges tell of, where nothing is asked', isTold: true },
  { gap: 'that only the web service knows of', isTold: false },
])('the time runs through a gap $gap', async ({ isTold }) => {
  // Starts 4 s before the gap, which at speed 4 is reached after about a second.
  const range = between(GAP.start - 4, 900);
  const { demo, one } = await search(range);
  // With the whole range given as recorded, the player can learn of the gap only from the answers
  // it gets.
  const lists = one.map((list) => list.map((source) => (isTold ? source : { ...source, ranges: [range] })));
  const { viewer } = showRecording({ ...range, lists, speed: 4 });
  await viewer.reaches('noVideoAvailable');
  expect(viewer.hasPicture).toBe(false);
  await expect.poll(() => viewer.frame?.time).toBeGreaterThanOrEqual(at(GAP.end));
  expect(viewer.hasPicture).toBe(true);
  // Whether awaiting is told in between depends on how fast the answers come, so it is left out of
  // the comparison.
  expect(viewer.states.filter((state) => state !== 'awaiting')).toEqual(['ok', 'noVideoAvailable', 'ok']);

  const asked = (await fieldsAskedOf(demo, urls.searchVideo)).map(({ time = '' }) => Date.parse(time));
  // Requests for times within the gap are expected exactly where the ranges don't tell of it.
  expect(asked.some((time) => at(GAP.start) < time && time < at(GAP.end))).toBe(!isTold);
});

test('a list that knows more of the same recording goes on with the stream', async () => {
  const { demo, range, one } = await search();
  // Same sources, but as new objects that differ only in how far their ranges reach.
  const knowing = (end: number) =>
    one.map((list) => list.map((own) => ({ ...own, ranges: [between(0, end)] })));
  const { viewer, change } = showRecording({ ...range, lists: knowing(2), speed: 1 });
  await viewer.nextFrames();
  change({ lists: knowing(900) });
  await expect.poll(() => viewer.frame?.time).toBeGreaterThan(at(2.5));
  // A second awaiting would mean that the stream was closed and opened anew when the list changed.
  expect(viewer.states).toEqual(['awaiting', 'ok']);
  // A stream that is opened anew begins wherever the time has got to, and not with a frame of the camera's beat.
  const asked = (await fieldsAskedOf(demo, urls.searchVideo)).map(
    ({ time = '' }) => Date.parse(time) - at(0),
  );
  // Lists the requests that aren't for the first millisecond of a frame. For 67 ms the frame is
  // number 1, which begins at 66.7 ms, rounded up to 67, so it fits. For 80 ms the result is also
  // 67, so it is listed.
  expect(asked.filter((time) => time !== Math.ceil((Math.floor((time * 15) / 1000) * 1000) / 15))).toEqual(
    [],
  );
});

test('a stopped picture is asked for again when its panel has grown, or was zoomed', async () => {
  const { demo, range, one } = await search(between(0, 900), 'http-polling-transcoded-jpeg');
  const viewer = new Viewer();
  const group = createRef<PlayerGroupHandle>();
  const draw = (width: number, roi?: ROI) => (
    <Renderer>
      <PlayerGroup ref={group} {...range} speed={0}>
        {viewer.panel(one[0], { roi }, { width, height: width })}
      </PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(80));
  group.current?.seekToTime(new Date(at(100)));
  const widths = async () => (await fieldsAskedOf(demo, urls.searchVideo)).map(({ w }) => w);
  // Pictures are asked for at twice the width of the panel here, so 80 gives 160 and 100 gives
  // 200.
  await expect.poll(() => viewer.frame?.width).toBe(160);
  redraw(draw(100));
  await expect.poll(() => viewer.frame?.width).toBe(200);
  // The region is half as wide as the picture, so twice the width is needed for the same
  // sharpness: 400 in place of 200.
  redraw(draw(100, { left: 0, top: 0, width: 5000, height: 5000 }));
  await expect.poll(() => viewer.frame?.width).toBe(400);
  redraw(draw(80));
  // A tenth of the picture would call for 2000, but the request stops at 640. The unzoomed,
  // smaller panel just before adds no request of its own, as the four widths show.
  redraw(draw(100, { left: 0, top: 0, width: 1000, height: 1000 }));
  await expect.poll(() => viewer.frame?.width).toBe(640);
  expect(await widths()).toEqual(['160', '200', '400', '640']);
});

test('with slow answers a player leaves frames out and keeps up', async () => {
  const { demo, range, one } = await search();
  await demo.delay(urls.searchVideo, 400);
  const { viewer, time } = showRecording({ ...range, lists: one, speed: 1 });
  await expect.poll(time).toBeGreaterThan(at(3));
  // Although each answer takes 400 ms, the picture may lag by less, because frames are asked for
  // ahead of their time.
  await expect.poll(() => time() - (viewer.frame?.time ?? 0)).toBeLessThan(400);
  // Fewer than 7 of the 15 frames of each second may be shown. After 3 s that means fewer than 21
  // out of 45.
  expect(viewer.frames.length).toBeLessThan(((time() - at(0)) / 1000) * 7);
});

test('a first answer that takes long holds up none after it', async () => {
  const { demo, range, one } = await search();
  await demo.delay(urls.searchVideo, 4000);
  const { viewer } = showRecording({ ...range, lists: one, speed: 1 });
  // The delay is lifted only when the first request is out, so that one is slow and those after it
  // are answered at once.
  await expect.poll(async () => (await demo.requests(urls.searchVideo)).length).toBe(1);
  await demo.release(urls.searchVideo);
  const frames = await viewer.nextFrames(15);
  // A busy machine leaves out a few; at the pace of the first answer, each would be four seconds later.
  expect((frames.at(-1)?.time ?? 0) - (frames[0]?.time ?? 0)).toBeLessThan(8000);
});

test('a frame that is late is told, while playing and after a seek', async () => {
  const { demo, range, one } = await search();
  const { viewer, seek, change } = showRecording({ ...range, lists: one, speed: 1 });
  await viewer.nextFrames();
  // The first round meets a running player. It ends with speed 0, so the seek of the second round
  // happens while stopped, and both ways of becoming late are covered.
  for (const act of [() => {}, () => seek(at(50))]) {
    await demo.hold(urls.searchVideo);
    act();
    await viewer.reaches('awaiting');
    await demo.release(urls.searchVideo);
    await viewer.reaches('ok');
    change({ speed: 0 });
  }
  expect(viewer.frame?.number).toBe(numberAt(at(50)));
});

test.each<{ fault: string; answer: Answer; state: PlaybackState; speed: number }>([
  { fault: 'refused', answer: { status: 403 }, state: 'retrievalError', speed: 1 },
  { fault: 'cut', answer: { fault: 'cut' }, state: 'retrievalError', speed: 0 },
  { fault: 'damaged', answer: DAMAGED, state: 'retrievalError', speed: 0 },
  { fault: 'never answered', answer: { fault: 'silence' }, state: 'timeout', speed: 1 },
])('a frame that is $fault at speed $speed says $state, and heals', async ({ answer, state, speed }) => {
  const { demo, range, one } = await search();
  // Silence is awaited for long in the other cases, so that a timeout can't be told before the
  // fault that is meant.
  shortenPatience({ silence: state === 'timeout' ? 1500 : 10_000 });
  await demo.answer(urls.searchVideo, answer);
  const { viewer, seek } = showRecording({ ...range, lists: one, speed });
  // Also needed to begin at all at speed 0, as a group that starts stopped fetches nothing until
  // it is sought.
  seek(at(100));
  await viewer.reaches('sourcesExhausted');
  await demo.release(urls.searchVideo);
  await viewer.reaches('ok');
  // Only the first three are compared, since how often the player tries and fails before the
  // release depends on timing.
  expect(viewer.states.slice(0, 3)).toEqual(['awaiting', state, 'sourcesExhausted']);
});
