/*
 * Tests stills, live watching and playback with real drawing threads. One `Pictures` is shared by
 * the tests and closed after the last. `frames` turns a watch into a promise of its first frames,
 * which some tests also use to let time pass. A second instance is made where a test needs one
 * that has kept nothing, or has to close it.
 */
import { loadImage } from '@napi-rs/canvas';
import { afterAll, expect, test } from 'vitest';
import { motionBetween } from './motion';
import { type Frame, Pictures, type WatchOptions } from './Pictures';

const panel = { scene: 'packing', name: 'Packing Hall', width: 320, height: 180, quality: 75 } as const;
/**
 * Months count from 0, so 11 is December; the hour is that of the machine's own time zone.
 */
const noon = new Date(2025, 11, 4, 12).getTime();

const pictures = new Pictures();
afterAll(() => pictures.close());

/** Watches until so many frames have come. */
const frames = (count: number, options: Partial<WatchOptions> = {}) =>
  new Promise<Frame[]>((resolve) => {
    const seen: Frame[] = [];
    // The callback can use `stop` because `watch` awaits a drawing before its first frame and has
    // returned by then.
    const stop = pictures.watch({ ...panel, frameRate: 15, ...options }, (frame) => {
      seen.push(frame);
      if (seen.length < count) return;
      stop();
      resolve(seen);
    });
  });

test.each([
  { width: 320, height: 180 },
  { width: 640, height: 480 },
  { width: 300, height: 300 },
  { width: 45, height: 80 },
])('a still picture is a JPEG of $width × $height', async (size) => {
  const jpeg = await pictures.still({ ...panel, ...size });
  // A JPEG begins with the bytes FF D8.
  expect(jpeg.subarray(0, 2)).toEqual(Buffer.from([0xff, 0xd8]));
  expect(await loadImage(jpeg)).toMatchObject(size);
});

test('a recording shows exactly what the live pictures showed', async () => {
  const live = await frames(4);
  // The new instance has kept no pictures, so each one is drawn again from its time alone and must
  // match byte for byte.
  const recorder = new Pictures();
  for (const { jpeg, time } of live) expect(jpeg.equals(await recorder.still({ ...panel, time }))).toBe(true);
  await recorder.close();
});

test('the clock of a resting camera runs, and what moves moves', async () => {
  // Takes the first motion within the hour that is followed by two quiet seconds, so that up to a
  // second after its end only the clock can change the picture.
  const [motion = { start: noon, end: noon }] = motionBetween(panel.scene, noon, noon + 3_600_000).filter(
    ({ end }) => motionBetween(panel.scene, end, end + 2000).length === 0,
  );
  const doesChange = async (time: number, after: number) => {
    const first = await pictures.still({ ...panel, time });
    return !first.equals(await pictures.still({ ...panel, time: time + after }));
  };
  expect(await doesChange(motion.end, 100)).toBe(false);
  expect(await doesChange(motion.end, 1000)).toBe(true);
  // The middle of the motion, where even 100 ms must make a difference.
  expect(await doesChange((motion.start + motion.end) / 2, 100)).toBe(true);
});

test('all who watch the same camera share its drawings', async () => {
  const [mine, yours] = await Promise.all([frames(6), frames(6)]);
  // A set compares buffers by identity, so equal pictures that were drawn twice count twice.
  const drawings = new Set([...mine, ...yours].map(({ jpeg }) => jpeg));
  // Of twelve frames at most nine may be distinct. The allowance is there because the two watches
  // needn't begin and end with the same frame.
  expect(drawings.size).toBeLessThan(mine.length + yours.length - 2);
});

test('who stops to watch gets no more pictures', async () => {
  let count = 0;
  const stop = pictures.watch({ ...panel, frameRate: 30 }, () => {
    count += 1;
  });
  await frames(3);
  stop();
  const before = count;
  // Gives the stopped watch time in which it would have counted further.
  await frames(3);
  expect(before).toBeGreaterThan(0);
  expect(count).toBe(before);
});

test.each([{ speed: 8 }, { speed: -1 }])('a recording plays at speed $speed', async ({ speed }) => {
  const [first, , last] = await frames(3, { from: noon, speed });
  // At speed -1 the third frame is earlier than the first, so both signs are -1.
  expect(Math.sign((last?.time ?? 0) - (first?.time ?? 0))).toBe(Math.sign(speed));
  expect(Math.abs((first?.time ?? 0) - noon)).toBeLessThan(1000);
});

test('a picture that is still awaited when all is closed fails', async () => {
  const closing = new Pictures();
  // Not awaited yet, so that the order is still open when `close` rejects it. The early rejection
  // does not count as unhandled, since `draw` has put a catch on this same promise.
  const awaited = closing.still(panel);
  await closing.close();
  await expect(awaited).rejects.toThrow('closed');
});
