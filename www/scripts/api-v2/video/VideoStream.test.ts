import { expect, onTestFinished, test, vi } from 'vitest';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, cameraFormats } = KZWEB2;

async function startStream(format: string) {
  const { demo, fetchCamera } = await startDepot();
  const stream = (await fetchCamera('frontDoor')).getVideoStream(format, 'me', 160, 90, 5);
  onTestFinished(() => stream.stop());
  const frames: KZWEB2.VideoFrame[] = [];
  const onError = vi.fn();
  const start = () => stream.start((frame) => frames.push(frame), onError);
  start();
  await expect.poll(() => frames.length).toBeGreaterThan(1);
  return { demo, stream, start, frames, onError };
}

test.each([
  { format: cameraFormats.transcodedJpeg, beginning: [0xff, 0xd8, 0xff], keyFrames: [true, true] },
  { format: cameraFormats.h264, beginning: [0, 0, 0, 1, 6], keyFrames: [true, false] },
])('$format comes as frames that a decoder takes, each with its time', async (given) => {
  const { frames } = await startStream(given.format);
  const read = frames.slice(0, 2).map(({ time, isIframe, data }) => ({
    isRecent: Math.abs(Date.now() - time.getTime()) < 60_000,
    isIframe,
    beginning: [...data.subarray(0, given.beginning.length)],
  }));
  const { beginning, keyFrames } = given;
  expect(read).toEqual(keyFrames.map((isIframe) => ({ isRecent: true, isIframe, beginning })));
});

test('a stream that broke says so, and starts again only after a stop, which is no error', async () => {
  const { demo, stream, start, frames, onError } = await startStream(cameraFormats.transcodedJpeg);
  start();
  await demo.cutConnections();
  await expect.poll(() => onError.mock.calls[0]).toEqual([]);
  start();

  stream.stop();
  stream.stop();
  frames.length = 0;
  onError.mockClear();
  start();
  await expect.poll(() => frames.length).toBeGreaterThan(1);
  expect(await demo.requests(urls.video)).toHaveLength(2);

  stream.stop();
  await expect.poll(() => demo.openStreams()).toBe(0);
  expect(onError).not.toHaveBeenCalled();
});
