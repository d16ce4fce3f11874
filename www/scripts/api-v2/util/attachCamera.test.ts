/*
 * Watches an image element in a real page while `attachCamera` feeds it with frames from a demo
 * recorder. The tests hold, refuse or drop frames at the demo and look at two things: which
 * requests arrived, and whether the picture is on the screen. Where pauses and time limits matter,
 * the clock is faked and moved by hand, while requests still take real time.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { Answer } from '../../../../demo/steering';
import type { Demo } from '../../../../test/browser/demo';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';
import { NO_PICTURE } from './feedImage';

const { urls } = KZWEB2;

/**
 * The picture is one pixel wide, which is how `isSeen` tells it from an image that shows none.
 */
const ONE_PIXEL = {
  body: '<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>',
  headers: { 'Content-Type': 'image/svg+xml' },
};

const FORMATS = [KZWEB2.cameraFormats.transcodedJpeg, KZWEB2.cameraFormats.jpeg];

/** A camera in an element of a page, and what was asked for it. */
async function attach(
  prepare: (demo: Demo) => Promise<void> = async () => {},
  { body } = document,
  formats = FORMATS,
) {
  const { demo, gate } = await startRecorders();
  // Set before `prepare` runs, so that a test can still hold these frames before the first one is
  // asked for.
  await demo.answer(urls.video, ONE_PIXEL);
  await prepare(demo);
  const camera = new KZWEB2.Camera(gate, 771);
  camera.formats = formats;
  const element = document.createElement('div');
  body.append(element);
  // Height comes before width here, but the title of the image begins with the width: "320;180;7".
  KZWEB2.util.attachCamera(element, camera, 180, 320, 7);
  const image = element.querySelector('img');
  if (!image) throw new Error('There is no image.');
  // An image without `src` ends the loop of `feedImage` at its next step. Otherwise it would go on
  // asking during the tests that follow.
  onTestFinished(() => {
    image.removeAttribute('src');
    element.remove();
  });
  const listShown = async () =>
    (await demo.requests(urls.video)).map(({ query }) => Object.fromEntries(query));
  // Waits for at least three further frames: after 4 requests it is content with 7. A single one
  // might have been under way already.
  const seeMore = async () => {
    const { length } = await listShown();
    await expect.poll(async () => (await listShown()).length).toBeGreaterThan(length + 2);
  };
  return { demo, camera, element, image, listShown, seeMore };
}

/** A browser keeps the picture on the screen while the next one loads, and only there. */
const isSeen = (image: HTMLElement) => image.clientWidth === 1;

/** Waits for what comes after pauses: with each look at it, a second passes. */
const pollFast = <Value>(read: () => Value) =>
  expect.poll(() => {
    vi.advanceTimersByTime(1000);
    return read();
  });

test('an element shows frame after frame, and turns to a search when its alternative text names one', async () => {
  const { image, listShown, seeMore } = await attach();
  expect(image).toMatchObject({ id: 'C771', title: '320;180;7', alt: '-1' });
  // The loop must be running first, because the alternative text is read anew for each frame. One
  // that is already under way still asks for the live picture, hence the polling.
  await seeMore();
  image.alt = '0x5';
  await expect
    .poll(async () => (await listShown()).at(-1))
    .toMatchObject({ search_id: '0x5', w: '320', h: '180' });
});

test.each<Answer>([{ status: 503 }, { fault: 'drop' }, { fault: 'silence' }])(
  'the picture goes on after a frame that was answered by %o',
  async (answer) => {
    // `performance` stays real here, so hardly any time seems to pass for a frame, and its limit
    // stays at 10 seconds. The silent answer is therefore given up after some ten looks of
    // `pollFast`.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const { demo } = await attach();
    await demo.answer(urls.video, answer, ONE_PIXEL);
    await pollFast(async () => (await demo.requests(urls.video)).length).toBeGreaterThan(5);
  },
);

test('a picture goes with the first frame that does not come in time, and comes back', async () => {
  // `FrameLimit` measures with `performance`, which has to move together with the timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const { demo, image, listShown } = await attach((site) => site.hold(urls.video));
  await expect.poll(listShown).toHaveLength(1);
  // The first frame arrives and the second is asked for at once, but held. Its limit of 10 seconds
  // begins here: after 9 the old picture must still be there, after 10 it must be gone.
  await demo.releaseOne(urls.video);
  await expect.poll(() => isSeen(image)).toBe(true);
  vi.advanceTimersByTime(9000);
  await fetch(demo.url + urls.version); // a failure would be told by then
  expect(isSeen(image)).toBe(true);

  vi.advanceTimersByTime(1000);
  await expect.poll(() => isSeen(image)).toBe(false);
  await demo.release(urls.video);
  await demo.answer(urls.video, ONE_PIXEL);
  await pollFast(() => isSeen(image)).toBe(true);
});

test('each attempt has twice the time of the last one, so that a slow network shows a picture', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const { image } = await attach((demo) => demo.hold(urls.video));
  // A frame given up after 10 seconds allows 20 for the next, and that one 40. Twice 40 would be
  // 80, but 60 is the most. The next timer is the one that gives up the frame, and `pollFast` then
  // gets past the pause to the next attempt.
  const limits: number[] = [];
  while (limits.length < 4) {
    const begin = performance.now();
    vi.advanceTimersToNextTimer();
    limits.push((performance.now() - begin) / 1000);
    await pollFast(() => image.src).not.toBe(NO_PICTURE);
  }
  expect(limits).toEqual([10, 20, 40, 60]);
});

test('a camera that has no pictures at first is shown once it has', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  // Without formats there is no address for a frame, so the image gets `NO_PICTURE`, fails, and
  // tries again after each pause.
  const { camera, image } = await attach(undefined, document, []);
  await expect.poll(() => image.complete).toBe(true);
  camera.formats = FORMATS;
  await pollFast(() => isSeen(image)).toBe(true);
});

test('an image that has left the page asks for nothing until it is back', async () => {
  const { demo, element, image, listShown, seeMore } = await attach();
  await seeMore();
  image.remove();
  await image.decode().catch(() => {}); // the last frame may be under way
  await demo.forgetRequests();
  await fetch(demo.url + urls.version); // a frame would be first
  expect(await listShown()).toEqual([]);
  // The loop has kept looking once a second, so the same image goes on without another call of
  // `attachCamera`.
  element.append(image);
  await seeMore();
});

test('while nobody sees its page, a live frame comes once a minute, and the next one as soon as it is seen', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const frame = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => frame.remove());
  const { contentDocument: other } = frame;
  if (!other) throw new Error('The frame has no page.');
  // The page of the image counts, not that of the script, so only the document in the frame is
  // made hidden.
  const hidden = vi.spyOn(other, 'hidden', 'get').mockReturnValue(true);
  const { image, listShown, seeMore } = await attach(undefined, other);
  // The picture has to be decoded before the clock moves, as the pause starts when it has loaded,
  // and again afterwards for a frame that was asked for meanwhile.
  const countAfter = async (seconds: number) => {
    await image.decode();
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    await image.decode();
    return (await listShown()).length;
  };
  // The first frame is asked for at 0 seconds and the second at 60. At 58 there is one, at 61
  // there are two, and at 111 there are still two, since the third is due at 120.
  expect([await countAfter(58), await countAfter(3), await countAfter(50)]).toEqual([1, 2, 2]);
  hidden.mockReturnValue(false);
  // One second ends the pause in progress, and the loop then finds its page visible.
  vi.advanceTimersByTime(1000);
  await seeMore();
});
