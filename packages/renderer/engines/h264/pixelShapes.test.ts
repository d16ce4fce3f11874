/*
 * Sends a one-frame H.264 stream through both decoders, the one on a video element and the one on
 * the browser's codecs, and expects the same screen size from each. Each row brings its own
 * parameter set; show repeats the joined message until a picture arrives, and what it opened is
 * taken down when the test ends.
 */
import { expect, onTestFinished, test } from 'vitest';
import { Screen } from '../../screen/Screen';
import { decodeH264 } from './decodeH264';
import { decodeWithCodecs } from './decodeWithCodecs';

const bytesOf = (hex: string) =>
  Uint8Array.from(hex.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));

const PPS = '0000000168e8438f2c80';
const SMALL_FRAME =
  '0000016588810007fffee675f814d3081a4932fc43ce3f315729e701775cddb7124cf0f23f1a3c1068e5970b52770020235f';
const HALF_LINES_FRAME =
  '0000016588810007fffee675f814d3081a4932fc43ce3f315729e701775cde0cdcdd14cf428dfc0300000300000300000300c98ef6decb168d3652880000030150003a00b6031e11b07883641e81241040df0bb0d12021';

/** The screen on which one frame was shown over and over, as by a camera of which nothing moves. */
async function show(decoder: 'element' | 'codecs', frame: string): Promise<Screen> {
  const box = document.body.appendChild(document.createElement('div'));
  const canvas = box.appendChild(document.createElement('canvas'));
  Object.assign(canvas.style, { width: '800px', height: '600px' });
  const screen = new Screen(canvas);
  const end = new AbortController();
  const { signal } = end;
  let timer: ReturnType<typeof setInterval> | undefined;
  // Registered before the wait below, so that a decoder that fails or stays silent is stopped too.
  onTestFinished(() => {
    clearInterval(timer);
    end.abort();
    box.remove();
  });
  await new Promise<void>((resolve, fail) => {
    const task = {
      source: { fps: 10 },
      signal,
      screen,
      fail,
      // Resolves only after the picture has gone to the screen, since the caller reads the
      // screen's size right away.
      show: (picture: HTMLVideoElement | ImageBitmap | VideoFrame) => {
        screen.show(picture, {});
        resolve();
      },
    };
    const receive = decoder === 'element' ? decodeH264(task) : decodeWithCodecs(task);
    timer = setInterval(() => receive({ data: bytesOf(frame), isIframe: true }, Date.now()), 100);
  });
  return screen;
}

// The first two rows share a frame of 96 by 96: 96 × 4/3 = 128, and 96 × 5/4 = 120. In the third,
// 240 lines of double height make 480.
test.each([
  {
    pixels: 'a third wider',
    sps: '00000001674d400bb902231b61c2000003000200000300141e285308c0',
    size: [128, 96],
  },
  {
    pixels: 'a quarter wider',
    sps: '00000001674d400bb902231b7fe000a00082000003000200000300141e285308c0',
    size: [120, 96],
  },
  {
    pixels: 'twice as high, with every second line missing',
    sps: '00000001674d401fb90220583f7fe000200042000003000200000300141e306308c0',
    frame: HALF_LINES_FRAME,
    size: [704, 480],
  },
])('pixels that are $pixels give a picture of $size', async ({ sps, frame = SMALL_FRAME, size }) => {
  for (const decoder of ['element', 'codecs'] as const) {
    const { width, height } = await show(decoder, sps + PPS + frame);
    expect([width, height], decoder).toEqual(size);
  }
});
