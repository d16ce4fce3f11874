/*
 * Plays a simulated camera's reordered stream through the whole viewer, and checks that after
 * twelve frames it has gone from awaiting to ok and nowhere else.
 */
import { expect, onTestFinished, test } from 'vitest';
import { liveSource } from '../../page/sources';
import { render, startTestRoom } from '../../testing/testRoom';
import { Renderer, Viewer } from '../../testing/Viewer';
import { LIVE_DELAY } from '../../tuning';

test('frames that wait for each other pass for live ones, however slowly the camera sends them', async () => {
  const { most } = LIVE_DELAY;
  // The tuning object is shared, so its old value is put back even if the test fails.
  onTestFinished(() => void Object.assign(LIVE_DELAY, { most }));
  LIVE_DELAY.most = 500; // a camera of one frame a second would show the same with the usual patience, later
  const { camera } = await startTestRoom({ h264: ['bFrames', 'idleAt5'] });
  const viewer = new Viewer();
  const sources = [liveSource('websocket-h264', camera())];
  render(<Renderer>{viewer.panel(sources)}</Renderer>);
  await viewer.nextFrames(12);
  expect(viewer.states).toEqual(['awaiting', 'ok']);
});
