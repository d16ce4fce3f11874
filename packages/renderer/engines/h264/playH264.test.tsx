/*
 * Plays live H.264 in whole panels while every call to play is refused, which drives playH264 from
 * its video element to the browser's codecs, or to failure where there are none. Each test starts
 * a room, opens panels with watch, and then compares the frames seen with the formats asked of the
 * demo server. The refusal outlives a panel, because playH264 keeps it in a module variable, so
 * the order of panels and touches matters.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { KEY_FRAME_DISTANCE } from '../../../../demo/clips/clips';
import type { H264Trait } from '../../../../demo/clips/h264Traits';
import { readFrameNumber } from '../../../../demo/frameNumbers';
import { liveSource } from '../../page/sources';
import { fieldsAskedOf, render, startTestRoom, urls } from '../../testing/testRoom';
import { Renderer, Viewer } from '../../testing/Viewer';
import { watchResources } from '../../testing/watchResources';

/** A phone that saves power lets no element play. */
async function startOnSavingPhone(h264: readonly H264Trait[] = []) {
  const refusal = new DOMException('It saves power.', 'NotAllowedError');
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(refusal);
  const room = await startTestRoom({ h264 });
  const leftOpen = watchResources();
  onTestFinished(() => {
    // Sets off the listener that playH264 left on the document, which clears its remembered
    // refusal; otherwise the next test would begin with the codecs.
    document.dispatchEvent(new Event('pointerup')); // the next test has a phone of its own
    vi.restoreAllMocks();
  });
  const watch = async (id: number) => {
    const viewer = new Viewer();
    // JPEG comes second, so a request for it shows that H.264 was given up.
    const sources = [
      liveSource('websocket-h264', room.camera(id)),
      liveSource('http-polling-jpeg', room.camera(id)),
    ];
    const shown = render(<Renderer>{viewer.panel(sources)}</Renderer>);
    await viewer.nextFrames();
    return { viewer, ...shown };
  };
  const formats = async () => (await fieldsAskedOf(room.demo, urls.video)).map(({ format }) => format);
  return { ...room, play, leftOpen, watch, formats };
}

describe('a phone that lets no video element play', () => {
  test.each<{ stream: string; traits: H264Trait[] }>([
    { stream: 'the usual H.264', traits: [] },
    { stream: 'B-frames', traits: ['bFrames'] },
    { stream: 'B-frames of which the stream says nothing', traits: ['bFrames', 'noVui'] },
    { stream: 'intra refresh', traits: ['intraRefresh'] },
    { stream: 'a clock of whole seconds', traits: ['wholeSeconds'] },
  ])('plays $stream all the same, in order and on one connection', async ({ traits }) => {
    const { watch, formats, leftOpen } = await startOnSavingPhone(traits);
    const { viewer, unmount } = await watch(2);
    await expect.poll(() => viewer.frame?.number).toBeGreaterThan(45);
    const numbers = () => viewer.frames.map(({ number }) => number).filter((number) => number > 0);
    // The remainder tells a frame's place in a cycle of four after its key frame: place 6 gives 2.
    // A decoder that lost one place in each cycle could still show many different numbers, but
    // never all four remainders.
    const kinds = () => new Set(numbers().map((number) => (number % KEY_FRAME_DISTANCE) % 4));
    await expect.poll(() => new Set(numbers()).size).toBeGreaterThan(10); // a busy machine misses many
    await expect.poll(() => kinds().size).toBe(4);
    // Repeats are allowed: 46, 46, 47 passes, while 47, 46 fails.
    expect(numbers()).toEqual(numbers().toSorted((one, other) => one - other));
    expect(viewer.frame).toMatchObject({ width: 640, height: 360 });
    expect(readFrameNumber(await viewer.photograph())).toBeGreaterThan(45);
    expect(viewer.states).toEqual(['awaiting', 'ok']);
    // A single request means that the codecs took over the frames of the connection already open.
    expect(await formats()).toEqual(['h264']);
    unmount();
    await expect.poll(leftOpen).toEqual([]);
  });

  test('is asked by the first panel alone, until somebody touches the page', async () => {
    const { watch, play, formats } = await startOnSavingPhone();
    await watch(1);
    const asked = play.mock.calls.length;
    await watch(3);
    // The second panel finds the refusal remembered and goes straight to the codecs.
    expect(play).toHaveBeenCalledTimes(asked);

    // The touch clears the memory and the restored play works again, so the next panel gets the
    // page's only video element; the two earlier ones stay with the codecs.
    document.dispatchEvent(new Event('pointerup'));
    play.mockRestore();
    await watch(5);
    expect(document.querySelectorAll('video')).toHaveLength(1);
    expect(await formats()).toEqual(['h264', 'h264', 'h264']);
  });

  test('shows JPEG where the browser has no codecs', async () => {
    const { watch, formats } = await startOnSavingPhone();
    // Must precede the panel: playH264 looks for the codecs at the moment of refusal, and fails
    // the task when they are absent.
    vi.stubGlobal('VideoDecoder', undefined);
    await watch(1);
    expect(await formats()).toContain('jpeg'); // H.264 is given up, perhaps before its request has left
  });
});
