/*
 * Checks which of a camera's four streams a panel plays as its width, the network or its being
 * covered changes. playSizes renders one viewer, change redraws it, and plays waits until exactly
 * the given streams are open. The list of states then shows whether the picture was ever
 * interrupted, since a gap would add another 'awaiting'.
 */
import { expect, test } from 'vitest';
import { PlayerGroup, type Source } from './index';
import { liveSource } from './page/sources';
import { fieldsAskedOf, render, startTestRoom, urls } from './testing/testRoom';
import { Renderer, Viewer } from './testing/Viewer';

/**
 * Keyed by camera number. Integer keys are listed in ascending order, so the sources run from the
 * largest to the smallest, as select needs.
 */
const HEIGHTS = { 1: 1080, 101: 720, 201: 360, 301: 180 };

/** A camera that sends four sizes, of which the smallest that fills the panel is wanted. */
async function playSizes(options: { speed?: number; width?: number } = {}) {
  const room = await startTestRoom({ hasFurtherStreams: true, road: { speed: options.speed } });
  const sources = Object.entries(HEIGHTS).map(([id, height]) =>
    liveSource('websocket-h264', { ...room.camera(Number(id)), width: (height * 16) / 9, height }),
  );
  // For a width of 1000, those of 1920 and 1280 are enough, and the last of them is camera 101. A
  // panel wider than all gets the first, the largest.
  const select = (offered: Source[], width: number) =>
    offered.findLast((source) => Number(source.width) >= width) ?? offered[0];
  const viewer = new Viewer();
  const draw = (width: number, isCovered = false, list = sources) => (
    <Renderer onSelectSource={select}>
      <PlayerGroup speed={1}>
        {viewer.panel(list, { isCovered, resolutionMultiplier: 1 }, { width, height: (width * 9) / 16 })}
      </PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(options.width ?? 320));
  const getPlaying = async () => Object.keys(await room.demo.openStreamsByCamera(20)).map(Number);
  return {
    ...room,
    viewer,
    sources,
    getPlaying,
    change: (...changed: Parameters<typeof draw>) => redraw(draw(...changed)),
    // During a change two streams may be open, so this also waits for the old one to close.
    plays: (...ids: number[]) => expect.poll(getPlaying).toEqual(ids),
  };
}

test('a panel goes over to the stream for its size without a gap, once that is steady', async () => {
  const { viewer, plays, change } = await playSizes({ width: 1280 });
  await viewer.nextFrames(1);
  expect(viewer.frame?.height).toBe(180); // nobody knows yet what comes through
  await plays(101);
  expect(viewer.frame?.height).toBe(720);
  change(640);
  await plays(201);
  // Both widths call for camera 101, so the second change must not upset the switch that the first
  // one began.
  change(1000);
  change(1280);
  await plays(101);
  expect(viewer.states).toEqual(['awaiting', 'ok']);
});

test('where the network carries only the small stream, that is never lost for a better one', async () => {
  const { demo, viewer, plays } = await playSizes({ width: 1280, speed: 16 });
  const countTrials = async () => (await fieldsAskedOf(demo, urls.video)).length - 1;
  // The first request was for the small stream, so one more is a trial. Without waiting for it,
  // the next line could pass before anything better was tried.
  await expect.poll(countTrials).toBe(1);
  await plays(301);
  await viewer.nextFrames(10);
  expect(viewer.states).toEqual(['awaiting', 'ok']);
});

test('a covered player rests after a while with a picture of its own size, and goes on once it is seen', async () => {
  const { demo, viewer, plays, change } = await playSizes({ width: 640 });
  await plays(201);
  change(320, true);
  await viewer.nextFrames();
  await expect.poll(() => demo.openStreams()).toBe(0);
  // The stream is 640 wide, but keepPictureOf fits the picture to the panel when the player is
  // covered.
  expect(document.querySelector('canvas')?.width).toBe(320);
  expect(viewer.hasPicture).toBe(true);
  change(320);
  await viewer.nextFrames();
  expect(viewer.states).toEqual(['awaiting', 'ok', 'awaiting', 'ok']);
});

test('further streams that become known disturb nothing', async () => {
  const { demo, viewer, sources, plays, change } = await playSizes();
  await viewer.nextFrames();
  // Leaves just the smallest source. The next change brings all four back along with a larger
  // panel.
  change(320, false, sources.slice(-1));
  change(640);
  await plays(201);
  expect(viewer.states).toEqual(['awaiting', 'ok']);
  const asked = (await fieldsAskedOf(demo, urls.video)).map(({ camera }) => camera);
  // A single request for 301 shows that the shorter list didn't reopen its stream.
  expect(asked.filter((camera) => camera !== '201')).toEqual(['301']); // a busy machine may try the better one twice
});
