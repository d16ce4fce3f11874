/*
 * Plays live video from the demo room and checks what reaches a viewer while the stream, the
 * browser or the page is disturbed. `play` mounts one player in a group and returns once frames
 * arrive, so its callers start from a running picture. The viewer records frames and states, the
 * demo service records requests, and `watchResources` tells what is still open. States that remain
 * at 'awaiting', 'ok' together with a single video request mean that a disturbance was bridged
 * without starting again.
 */
import { createRef, StrictMode } from 'react';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { CLIP_FRAMES, KEY_FRAME_DISTANCE } from '../../demo/clips/clips';
import type { H264Trait } from '../../demo/clips/h264Traits';
import { playHabit } from '../../test/browser/playHabit';
import { endWhereItRunsDry, tellNoTimeOfFrames } from '../../test/inside/habits/media';
import { PlayerGroup, type PlayerGroupHandle } from './index';
import { type Kind, LIVE_KINDS, liveSource } from './page/sources';
import {
  FRAME_RATE,
  fieldsAskedOf,
  frameNumberAt,
  render,
  setHidden,
  startTestRoom,
  urls,
} from './testing/testRoom';
import { numberOn, Renderer, Viewer } from './testing/Viewer';
import { watchResources } from './testing/watchResources';

const ENGINE_KINDS: Kind[] = ['websocket-h264', 'websocket-jpeg', 'http-polling-jpeg'];

/**
 * Whatever changes the browser for a test has to be done before this is called, since the player
 * is already running when it returns. The watch on resources begins before the first render, so
 * nothing the player opens escapes it. `StrictMode` runs effects twice in development, which
 * brings to light what a first clean-up forgets. The sources are made once, so that a redraw hands
 * over the same array and changes nothing but the speed.
 */
async function play(kind: Kind, cameraId = 1, h264: readonly H264Trait[] = []) {
  const room = await startTestRoom({ h264 });
  const leftOpen = watchResources();
  const viewer = new Viewer();
  const sources = [liveSource(kind, room.camera(cameraId))];
  const group = createRef<PlayerGroupHandle>();
  const at = (speed: number) => (
    <StrictMode>
      <Renderer>
        <PlayerGroup ref={group} speed={speed}>
          {viewer.panel(sources)}
        </PlayerGroup>
      </Renderer>
    </StrictMode>
  );
  const { redraw, unmount } = render(at(1));
  await viewer.nextFrames();
  return { ...room, viewer, group, leftOpen, unmount, setSpeed: (speed: number) => redraw(at(speed)) };
}

/**
 * Puts the usual method back when the test ends, also when it fails, so that the next test meets
 * an unchanged browser. With `undefined` as the method, the browser looks like one that lacks it.
 */
function replaceMethod<Owner extends object>(owner: Owner, name: keyof Owner, method: unknown): void {
  const usual = owner[name];
  Object.assign(owner, { [name]: method });
  onTestFinished(() => void Object.assign(owner, { [name]: usual }));
}

test.each(LIVE_KINDS)('%s shows frame after frame, each with a time of just now', async (kind) => {
  const { viewer } = await play(kind);
  const frames = await viewer.nextFrames(10);
  const numbers = frames.map(({ number }) => number);
  // A frame may be seen twice, but none may come after a later one. The next check keeps a
  // standing picture from passing: ten frames must show at least six numbers.
  expect(numbers).toEqual(numbers.toSorted((one, other) => one - other));
  expect(new Set(numbers).size).toBeGreaterThan(5);
  expect(frames.filter(({ time, seenAt }) => time > seenAt || time < seenAt - 3000)).toEqual([]);
  const clock = kind.startsWith('websocket') ? 'recorder' : 'device'; // a single JPEG doesn't tell when it was taken
  expect(viewer.frame).toMatchObject({ width: 640, height: 360, clock });
  expect(viewer.states).toEqual(['awaiting', 'ok']);
});

test('a streamed JPEG is handed over with the time at which it was taken', async () => {
  const { viewer } = await play('websocket-jpeg');
  for (const { number, time } of viewer.frames) expect(number).toBe(frameNumberAt(time, FRAME_RATE));
});

describe('H.264', () => {
  test.each([
    { profile: 'baseline', cameraId: 1 },
    { profile: 'high', cameraId: 2 },
  ])(
    'of the $profile profile keeps each time with its picture, and no more than the last seconds',
    async ({ cameraId }) => {
      const { viewer } = await play('websocket-h264', cameraId);
      await expect.poll(() => viewer.frame?.number).toBeGreaterThan(100);

      // Takes from each time the frame's distance from the start of the clip. Within one pass
      // through the clip, all frames whose time belongs to their picture give nearly the same
      // start; a time given to a neighbour's picture is off by a frame.
      const starts = viewer.frames.map(
        ({ number, time }) => time - ((number % CLIP_FRAMES) * 1000) / FRAME_RATE,
      );
      // The median, which a few stray frames don't move. Sorting without a comparison goes by
      // text, which is right here because present times in milliseconds all have the same number
      // of digits.
      const middle = starts.toSorted()[Math.floor(starts.length / 2)] ?? 0;
      expect(starts.filter((start) => Math.abs(start - middle) < 30).length).toBeGreaterThan(
        starts.length / 2,
      );
      // The buffer begins this late only when video that has been played is taken out of it.
      await expect.poll(() => document.querySelector('video')?.buffered.start(0)).toBeGreaterThan(1.5);
      expect(viewer.states).toEqual(['awaiting', 'ok']);
    },
  );

  test.each<{ stream: string; traits: H264Trait[] }>([
    { stream: 'with B-frames', traits: ['bFrames'] },
    { stream: 'with B-frames of which it says nothing', traits: ['bFrames', 'noVui'] },
    { stream: 'with intra refresh', traits: ['intraRefresh'] },
    { stream: 'with a clock of whole seconds', traits: ['wholeSeconds'] },
  ])('$stream plays on, in order and on one connection', async ({ traits }) => {
    const { viewer, demo } = await play('websocket-h264', 1, traits);
    await expect.poll(() => viewer.frame?.number).toBeGreaterThan(100);
    // Leaves out the first frames, while playback settles, and ends at 100, which the poll above
    // has seen passed. So 90 numbers are possible, of which more than 30 must have been seen.
    const numbers = viewer.frames
      .map(({ number }) => number)
      .filter((number) => number > 10 && number <= 100);
    expect(numbers).toEqual(numbers.toSorted((one, other) => one - other));
    // A busy machine misses some, but none because of its place among the B-frames or in its second.
    expect(new Set(numbers).size).toBeGreaterThan(30);
    // Sorts the frames by their place after a key frame, modulo 4, and wants all four places. If
    // one in four were lost each time, some 67 of the 90 numbers would remain, enough for the
    // check above, but only three places.
    expect(new Set(numbers.map((number) => (number % KEY_FRAME_DISTANCE) % 4)).size).toBe(4);
    expect(await demo.requests(urls.video)).toHaveLength(1);
  });

  // Both cases replace the method, the first by itself, so they differ only in whether it exists.
  // The table is read before any test has replaced it.
  test.each([
    { browser: 'can', changeType: SourceBuffer.prototype.changeType },
    { browser: 'cannot', changeType: undefined },
  ])('goes on in a new size and profile where the browser $browser be told of it', async ({ changeType }) => {
    replaceMethod(SourceBuffer.prototype, 'changeType', changeType);
    const { viewer, demo } = await play('websocket-h264');
    await demo.switchClips();
    await expect.poll(() => viewer.frame).toMatchObject({ width: 480, height: 270 });
    await viewer.nextFrames();
    expect(await demo.requests(urls.video)).toHaveLength(1);
  });

  test('plays on when the phone has paused its video element', async () => {
    const { viewer } = await play('websocket-h264');
    document.querySelector('video')?.pause();
    await viewer.nextFrames(20);
    expect(viewer.states).toEqual(['awaiting', 'ok']);
  });

  test('plays in a web view that has only a managed media source, and tells of no frames', async () => {
    replaceMethod(HTMLVideoElement.prototype, 'requestVideoFrameCallback', undefined);
    // Has to come before the next line, which takes away the `MediaSource` that is read here.
    vi.stubGlobal('ManagedMediaSource', MediaSource);
    vi.stubGlobal('MediaSource', undefined);

    const { viewer, unmount, leftOpen } = await play('websocket-h264');
    // Counts different pictures, since one that is seen again and again would also make many
    // frames.
    await expect.poll(() => new Set(viewer.frames.map(({ number }) => number)).size).toBeGreaterThan(5);
    unmount();
    await expect.poll(leftOpen).toEqual([]);
  });

  test('plays on where no frame tells its position', async () => {
    playHabit(tellNoTimeOfFrames);
    const { viewer } = await play('websocket-h264');
    const numbers = (await viewer.nextFrames(20)).map(({ number }) => number);
    expect(numbers).toEqual(numbers.toSorted((one, other) => one - other));
    expect(viewer.states).toEqual(['awaiting', 'ok']);
  });

  test('goes on with the next frame where an element takes a dry spell for the end', async () => {
    playHabit(endWhereItRunsDry);
    const { viewer, demo } = await play('websocket-h264');
    const video = document.querySelector('video');
    await demo.pauseStreams();
    // Waits until the element has its current frame and nothing after it. Resuming any earlier
    // might never let it run dry.
    await expect.poll(() => video?.readyState).toBe(HTMLMediaElement.HAVE_CURRENT_DATA);
    const last = viewer.frame?.number;
    await demo.resumeStreams();
    const numbers = (await viewer.nextFrames(20)).map(({ number }) => number);
    // The last frame before the dry spell stands in front, so a return to an earlier picture fails
    // as well as a wrong order afterwards.
    expect([last, ...numbers]).toEqual(
      [last, ...numbers].toSorted((one, other) => Number(one) - Number(other)),
    );
    expect(viewer.states).toEqual(['awaiting', 'ok']);
  });

  test('jumps back to the present when its element has silently fallen behind', async () => {
    const { viewer, demo } = await play('websocket-h264');
    const video = document.querySelector('video');
    if (!video) throw new Error('Nothing decodes.');
    // At a sixteenth of the speed, the element loses 15/16 of a second in each second: after four
    // seconds it is 3.75 behind, without any error or pause that would tell.
    video.playbackRate = 0.0625; // a phone that can't keep up
    // The test itself never seeks, so this event is the player's jump. Only then does the usual
    // speed return; otherwise the delay might stop growing before the player acts.
    await new Promise((resolve) => video.addEventListener('seeked', resolve));
    video.playbackRate = 1;
    await expect.poll(() => Date.now() - (viewer.frame?.time ?? 0)).toBeLessThan(700);
    expect(await demo.requests(urls.video)).toHaveLength(1);
  });
});

describe.each(ENGINE_KINDS)('%s', (kind) => {
  test('leaves nothing open at speed 0, plays on at 1, and leaves nothing when it goes', async () => {
    const { viewer, demo, leftOpen, setSpeed, unmount } = await play(kind);
    // Shows that the watch does see this kind's resources, without which the empty lists below
    // would prove nothing.
    expect(leftOpen()).not.toEqual([]);
    setSpeed(0);
    await expect.poll(leftOpen).toEqual([]);
    await expect.poll(() => demo.openStreams()).toBe(0);
    expect(viewer.states).toEqual(['awaiting', 'ok']);

    setSpeed(1);
    await viewer.nextFrames();
    // Stopping has added no state, but playing on begins with a new wait for a picture.
    expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'ok']);

    unmount();
    await expect.poll(leftOpen).toEqual([]);
    await expect.poll(() => demo.openStreams()).toBe(0);
    // A video element may have gone on to a frame of which it had not told yet.
    expect(viewer.kept && numberOn(viewer.kept)).toBeGreaterThanOrEqual(viewer.frame?.number ?? Number.NaN);
  });

  test('fetches nothing for a hidden page, and comes back with the present', async () => {
    const { viewer, leftOpen } = await play(kind);
    setHidden(true);
    await expect.poll(leftOpen).toEqual([]);
    expect(viewer.state).toBe('awaiting');

    const backAt = Date.now();
    setHidden(false);
    const [first] = await viewer.nextFrames(1);
    // The first frame may have been taken up to one frame interval before the page came back, with
    // a millisecond for rounding. Anything older was left from before the page was hidden.
    expect(first?.time).toBeGreaterThan(backAt - 1000 / FRAME_RATE - 1);
    expect(viewer.state).toBe('ok');
  });
});

test('a live group ignores seeks and steps, and a render disturbs nothing', async () => {
  const { viewer, demo, group, setSpeed } = await play('websocket-jpeg');
  group.current?.seekToTime(new Date(0));
  group.current?.stepForward();
  // The speed is already 1, so this is a render without a change. It must not open a second
  // connection.
  setSpeed(1);
  await viewer.nextFrames();
  expect(viewer.states).toEqual(['awaiting', 'ok']);
  expect(await demo.requests(urls.video)).toHaveLength(1);
});

describe('polling', () => {
  test.each([
    { fps: 5, interval: 200 },
    { fps: 1, interval: 100 },
  ])('asks a camera of fps $fps no more than once in every $interval ms', async ({ fps, interval }) => {
    const { demo, camera } = await startTestRoom();
    const viewer = new Viewer();
    const begunAt = Date.now();
    render(<Renderer>{viewer.panel([liveSource('http-polling-jpeg', { ...camera(), fps })])}</Renderer>);
    await viewer.nextFrames(8);
    const asked = (await fieldsAskedOf(demo, urls.video)).map((fields) => Number(fields._));
    // The request at an index may come no earlier than one interval before its regular place, less
    // 2 ms: at 200 ms, the one at index 5 not before 798 ms.
    expect(asked.filter((time, index) => time < begunAt + (index - 1) * interval - 2)).toEqual([]);
    // `slice(1)` shifts the list by one, so each time is compared with the one before it. At fps
    // 1, a shortest gap below a second shows that the camera is asked more often than its fps
    // says.
    expect(Math.min(...asked.slice(1).map((time, index) => time - (asked[index] ?? 0)))).toBeLessThan(1000);
  });

  test('sixteen players have four requests under way, and each gets its turn', async () => {
    const { demo, camera } = await startTestRoom();
    const leftOpen = watchResources();
    const viewers = Array.from({ length: 16 }, () => new Viewer());
    // Must precede the renders: while no answer comes, no turn ends, and the number of requests
    // stays where the limit holds it.
    await demo.hold(urls.video);
    for (const [index, viewer] of viewers.entries()) {
      render(<Renderer>{viewer.panel([liveSource('http-polling-jpeg', camera(index + 1))])}</Renderer>);
    }
    await expect.poll(() => demo.requests(urls.video)).toHaveLength(4);
    // Counts in the browser too: the other twelve players have not even begun a request that the
    // service can't see yet.
    expect(leftOpen().filter((name) => name === 'request')).toHaveLength(4);

    await demo.release(urls.video);
    // Fails by running out of time if even one of the sixteen is passed over for good.
    await Promise.all(viewers.map((viewer) => viewer.nextFrames()));
  });
});
