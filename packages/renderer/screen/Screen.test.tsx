/*
 * Checks what a panel really shows, by reading the frame number from a photograph of it, and
 * whether the canvas or the video element holds that picture. Most tests start from playLive,
 * which returns once a stream is running, and then pause, cut, hide or unmount the player. The
 * size of the canvas or of the kept frame tells how much of the picture is still in memory.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { readFrameNumber } from '../../../demo/frameNumbers';
import { photograph } from '../../../test/browser/photograph';
import { PlayerGroup, type Source } from '../index';
import { liveSource } from '../page/sources';
import { showRecording } from '../testing/showRecording';
import { between, findClips } from '../testing/testRecording';
import { render, setHidden, startTestRoom, urls } from '../testing/testRoom';
import { numberOn, Renderer, Viewer } from '../testing/Viewer';

/**
 * Five frames have gone by when this returns, so a test can end or change a stream that is known
 * to play. Calling change redraws the same tree with the same viewer, and without a list it passes
 * the identical sources array, so that speed is all that differs.
 */
async function playLive() {
  const room = await startTestRoom();
  const viewer = new Viewer();
  const sources = [liveSource('websocket-h264', room.camera())];
  const draw = (speed: number, list: Source[]) => (
    <Renderer>
      <PlayerGroup speed={speed}>{viewer.panel(list)}</PlayerGroup>
    </Renderer>
  );
  const { redraw, unmount } = render(draw(1, sources));
  await viewer.nextFrames(5);
  return {
    ...room,
    viewer,
    sources,
    unmount,
    change: (speed: number, list = sources) => redraw(draw(speed, list)),
  };
}

async function playClip() {
  const range = between(0, 60);
  const source = await findClips((await startTestRoom()).camera(), range);
  return showRecording({ ...range, lists: [[source]], speed: 1 });
}

test.each([
  { video: 'live H.264', play: playLive },
  { video: 'a clip', play: playClip },
])('$video is seen to move without being copied frame by frame', async ({ play }) => {
  const { viewer } = await play();
  // The spy still draws. It is set after playback has begun, so copies made while starting don't
  // count. Copying each of the 40 frames awaited below would go well over the limit of 20.
  const copy = vi.spyOn(CanvasRenderingContext2D.prototype, 'drawImage');
  onTestFinished(() => copy.mockRestore());
  await viewer.nextFrames(40);
  await expect.poll(async () => readFrameNumber(await viewer.photograph())).toBeGreaterThan(20);
  expect(copy.mock.calls.length).toBeLessThan(20); // a seek or a change of rate takes one
});

type Live = Awaited<ReturnType<typeof playLive>>;

test.each<{ end: string; bring: (live: Live) => unknown }>([
  { end: 'is stopped', bring: ({ change }) => change(0) },
  { end: 'is cut', bring: ({ demo }) => demo.disturbStreams('cut') },
  {
    end: 'is replaced',
    // Another src makes it a different source while the speed stays 1, so the old stream ends
    // without a pause.
    bring: ({ change, sources }) =>
      change(
        1,
        sources.map((source) => ({ ...source, src: `${source.src}&other` })),
      ),
  },
])('when a stream $end, its last picture stays on the screen and in the frame', async ({ bring }) => {
  const live = await playLive();
  const { demo, viewer } = live;
  // Taken now, since a query after the element has left the page would not find it.
  const video = document.querySelector('video');
  // This comes before the stream ends, so that a following one can't replace the last picture with
  // a new one.
  await demo.answer(urls.video, { fault: 'silence' });
  await bring(live);
  await expect.poll(() => video?.isConnected).toBe(false);

  const seen = readFrameNumber(await viewer.photograph());
  // The element may have presented a later frame than the viewer was last told of, hence no exact
  // match. Without a frame the bound is NaN, which no number reaches, so the test fails.
  expect(seen).toBeGreaterThanOrEqual(viewer.frame?.number ?? Number.NaN);
  expect(viewer.kept && numberOn(viewer.kept)).toBe(seen);
  expect(viewer.kept).toMatchObject({ width: 640, height: 360 });
});

test('the canvas holds pixels only while it is seen, and has the picture whenever the video ends', async () => {
  const { viewer, change } = await playLive();
  const canvas = document.querySelector('canvas');
  // A missing canvas gives NaN, which matches neither of the counts expected below.
  const countPixels = () => Number(canvas?.width) * Number(canvas?.height);
  // The second round pauses after the canvas has surely been emptied, so its picture must have
  // been drawn anew.
  for (let pause = 0; pause < 2; pause++) {
    change(0);
    await expect.poll(countPixels).toBe(640 * 360);
    expect(readFrameNumber(await viewer.photograph())).toBeGreaterThanOrEqual(
      viewer.frame?.number ?? Number.NaN,
    );
    change(1);
    // Screen empties the canvas when a frame is shown more than COVER_TIME after the video was
    // revealed, so this takes over a second.
    await expect.poll(countPixels).toBe(0);
    expect(readFrameNumber(await viewer.photograph())).toBeGreaterThanOrEqual(0);
  }
});

// These take two ways to the small picture. A playing video can be copied small by keepPictureOf
// as the page is hidden, while after a pause the canvas already holds 640 by 360 and has to be
// shrunk.
test.each([
  { order: 'that plays', pausesFirst: false },
  { order: 'that a phone has paused before', pausesFirst: true },
])('a hidden page $order keeps no more of a picture than is seen at once when it is back', async (each) => {
  const { camera, demo } = await startTestRoom();
  const viewer = new Viewer();
  const sources = [liveSource('websocket-h264', camera())];
  const draw = (speed: number) => (
    <Renderer>
      <PlayerGroup speed={speed}>{viewer.panel(sources, { resolutionMultiplier: 1 })}</PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(1));
  await viewer.nextFrames(5);
  if (each.pausesFirst) {
    redraw(draw(0));
    await expect.poll(() => viewer.kept).toMatchObject({ width: 640, height: 360 });
  }
  await demo.answer(urls.video, { fault: 'silence' });
  setHidden(true);
  await expect.poll(() => viewer.kept).toMatchObject({ width: 320, height: 180 });
  setHidden(false);
  expect(readFrameNumber(await viewer.photograph())).toBeGreaterThanOrEqual(
    viewer.frame?.number ?? Number.NaN,
  );
});

test('a picture that was moved elsewhere outlives its player, without its decoder', async () => {
  const { viewer, unmount } = await playLive();
  const video = document.querySelector('video');
  const box = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => box.remove());
  Object.assign(box.style, { position: 'relative', width: '320px', height: '180px' });

  // The move must come before the unmount: it takes the canvas's parent along into the box, and
  // keepPictureOf draws nothing on a canvas that has left the page.
  viewer.kept?.moveTo(box);
  unmount();
  const last = viewer.frame?.number;
  await expect.poll(() => video?.isConnected).toBe(false);
  expect(readFrameNumber(await photograph(box))).toBeGreaterThanOrEqual(last ?? Number.NaN);
});

/** From where to where the picture reaches, in tenths of the photograph. Its outermost pixels may be the page's. */
function findPicture({ data, width, height }: ImageData) {
  // Reads the green byte of one pixel, four bytes each. In an image of 200 by 200, half across and
  // a quarter down is pixel 50 * 200 + 100, so byte 40401. Black bars stay at or below 8.
  const isLit = (across: number, down: number) =>
    (data[4 * (Math.floor(down * height) * width + Math.floor(across * width)) + 1] ?? 0) > 8;
  // These run from 0.04 to 0.96, which round to 0 and 10 tenths, so a picture that fills the panel
  // gives [0, 10].
  const places = Array.from({ length: 47 }, (_, index) => (index + 2) / 50);
  const spanOf = (lit: number[]) => [Math.min(...lit), Math.max(...lit)].map((at) => Math.round(10 * at));
  return {
    across: spanOf(places.filter((across) => places.some((down) => isLit(across, down)))),
    down: spanOf(places.filter((down) => places.some((across) => isLit(across, down)))),
  };
}

// In a square panel of 200, 640 by 360 becomes 200 by 112.5, from 0.22 to 0.78 of the height. The
// zoomed region still has part of the upper bar, but ends above the lower one.
test.each([
  { picture: 'is fitted into the panel', height: 360, across: [0, 10], down: [2, 8] },
  { picture: 'has its lines doubled', height: 240, across: [1, 9], down: [0, 10] },
  {
    picture: 'is zoomed with its bars',
    height: 360,
    roi: { left: 0, top: 1000, width: 4000, height: 4000 },
    across: [0, 10],
    down: [3, 10],
  },
])('the picture of a video element $picture', async ({ height, roi, across, down }) => {
  const { camera } = await startTestRoom();
  // This changes what scripts read, not what the browser lays out. Told 240, Screen doubles the
  // lines, and the real 640 by 360 is drawn as 640 by 720, thus 178 by 200 with bars at the sides.
  const told = vi.spyOn(HTMLVideoElement.prototype, 'videoHeight', 'get').mockReturnValue(height);
  onTestFinished(() => told.mockRestore());
  const viewer = new Viewer();
  const sources = [liveSource('websocket-h264', camera())];
  render(<Renderer>{viewer.panel(sources, { roi }, { width: 200, height: 200 })}</Renderer>);
  await viewer.nextFrames();
  expect(findPicture(await viewer.photograph())).toEqual({ across, down });
});
