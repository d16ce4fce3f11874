/*
 * Takes one paused player from its own video to pictures handed in by the test, and back again. It
 * first shows a recorded frame; then `showsStills` keeps it from asking for any, and `showStill`
 * and `awaitStill` decide what is seen. The steps build on each other: the checks read what
 * earlier ones left in the viewer, and the request counts run on from `forgetRequests`.
 */
import { createRef } from 'react';
import { expect, test } from 'vitest';
import { PlayerGroup, type PlayerGroupHandle, type PlayerHandle } from './index';
import { at, between, findRecordings } from './testing/testRecording';
import { FRAME_RATE, frameNumberAt, render, startTestRoom, urls } from './testing/testRoom';
import { Renderer, Viewer } from './testing/Viewer';

const numberAt = (seconds: number) => frameNumberAt(at(seconds), FRAME_RATE);

test('shows the pictures that it is handed, and keeps the last one until it has the frame of a seek', async () => {
  const { demo, camera } = await startTestRoom();
  const range = between(0, 900);
  const [sources] = (await findRecordings([camera()], range, 'http-polling-jpeg')).lists;
  const viewer = new Viewer();
  const group = createRef<PlayerGroupHandle>();
  const player = createRef<PlayerHandle>();
  const draw = (showsStills: boolean) => (
    <Renderer>
      <PlayerGroup ref={group} {...range} speed={0}>
        {viewer.panel(sources, { ref: player, showsStills })}
      </PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(false));
  const seek = (seconds: number) => group.current?.seekToTime(new Date(at(seconds)));
  const showStill = async (seconds: number) => {
    const address = `${sources?.[0]?.src}&time=${new Date(at(seconds)).toISOString()}`;
    const picture = await createImageBitmap(await (await fetch(address)).blob());
    player.current?.showStill(new Date(at(seconds)), { picture, camera: { width: 640, height: 360 } });
  };
  seek(100);
  await viewer.nextFrames(1);

  redraw(draw(true));
  await demo.forgetRequests();
  seek(200); // in vain: it is the application's turn
  expect(player.current?.getStillSize({ width: 1280, height: 720 })).toEqual({ width: 640, height: 360 });
  await showStill(300);
  expect(viewer.frame).toMatchObject({ time: at(300), number: numberAt(300) });
  // 595 lies in the gap from 590 to 600. With no still for that time, the old picture has to go as
  // well.
  player.current?.showStill(new Date(at(595)));
  expect([viewer.hasPicture, viewer.state]).toEqual([false, 'noVideoAvailable']);
  await showStill(301);
  expect([viewer.hasPicture, viewer.state]).toEqual([true, 'ok']);
  player.current?.awaitStill();
  expect([viewer.hasPicture, viewer.state]).toEqual([true, 'awaiting']);
  player.current?.awaitStill(new Date(at(350)));
  expect(viewer.hasPicture).toBe(false);
  await showStill(301);
  // These are the test's own fetches for 300, 301 and 301 again. Had the player acted on the seek
  // to 200, there would be more.
  expect(await demo.requests(urls.searchVideo)).toHaveLength(3);

  // With the answers held back, the frame of 301.5 can't arrive before the checks that the still
  // of 301 stays visible.
  await demo.hold(urls.searchVideo);
  seek(301.5);
  redraw(draw(false));
  await expect.poll(() => demo.requests(urls.searchVideo)).toHaveLength(4);
  expect(viewer.frame).toMatchObject({ time: at(301), number: numberAt(301) });
  expect(viewer.hasPicture).toBe(true);
  await demo.release(urls.searchVideo);
  await viewer.nextFrames(1);
  expect(viewer.frame).toMatchObject({ time: at(301.5), number: numberAt(301.5) });
});
