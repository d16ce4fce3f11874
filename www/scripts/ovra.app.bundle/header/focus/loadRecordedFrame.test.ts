/*
 * Loads a recorded frame over a network that is slowed down artificially, to check both limits on
 * waiting: the one for silence and the one for the whole picture. The clock is stopped and moved
 * on by hand between the parts, so the test needn't wait for real.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { recordedMinutes } from '../../../../../test/browser/depot';
import { connectToDemo, searchRecordings } from '../../../../../test/browser/searchRecorder';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import { urls } from '../../../api-v2';
import { Camera } from '../../types/Camera';
import { loadRecordedFrame } from './loadRecordedFrame';

/** Has the network bring a picture in ten parts, with so many milliseconds before each. */
function slowDown(pause: number): void {
  // Taken before the spy is set, or the replacement would call itself.
  const load = window.fetch;
  const slow = vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
    const response = await load(address, options);
    if (!`${address}`.includes(urls.searchVideo)) return response;
    const picture = new Uint8Array(await response.arrayBuffer());
    const size = Math.ceil(picture.length / 10);
    let sent = 0;
    const pull = (output: ReadableStreamDefaultController) => {
      if (sent >= picture.length) return output.close();
      passTime(pause);
      // A response built by hand doesn't follow the request's signal, so an abort has to be passed
      // on here.
      if (options?.signal?.aborted) return output.error(options.signal.reason);
      output.enqueue(picture.slice(sent, sent + size));
      sent += size;
    };
    // With a high-water mark of 0 no part is made before the reader asks for it, so no pause
    // passes ahead of time.
    return new Response(new ReadableStream({ pull }, { highWaterMark: 0 }), response);
  });
  onTestFinished(() => void slow.mockRestore());
}

// Ten pauses of 2000 ms make 20,000, within the 30,000 for the whole, and each stays below the
// 5000 allowed for silence. A single pause of 6000 already exceeds that.
test.each([
  { pause: 2000, outcome: 'comes whole' },
  { pause: 6000, outcome: 'is given up' },
])('a large picture that has pauses of $pause ms on its way $outcome', async ({ pause, outcome }) => {
  const { cameras } = await connectToDemo({ recorders: ['depot'] });
  const camera = new Camera(cameras[0]);
  const [start, end] = recordedMinutes(10);
  await searchRecordings({ items: [camera], start, end });
  stopClock();
  slowDown(pause);
  const picture = await loadRecordedFrame(camera, start);
  expect(picture?.width).toBe(outcome === 'comes whole' ? camera.resolution().width : undefined);
});
