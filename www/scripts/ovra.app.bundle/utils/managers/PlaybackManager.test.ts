/*
 * Drives a real manager through the shared stores with the clock stopped, and asks the panel store
 * whether playback still counts. The stores are recycled and a new manager is made before each
 * test, so no gap or timer carries over. pass() sets the state of one live panel, then moves the
 * clock.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { appFlux } from '../../libs/appFlux';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { PlaybackManager } from './PlaybackManager';

beforeEach(() => {
  appFlux.recycle('ApplicationStore', 'PanelStore');
  stopClock();
  const manager = new PlaybackManager();
  onTestFinished(() => manager.cleanup());
});

/** Whether video counts as playing after so many seconds in that state. */
async function pass(seconds: number, state: PlaybackState): Promise<boolean> {
  PanelActions.setPanelPlaybackState('live', 0, state);
  // Lets followers of the store set or clear their timer before the clock moves.
  await Promise.resolve();
  passTime(seconds * 1000);
  return PanelStore.isPlaybackActive();
}

test('video counts as playing through gaps of some seconds, and no longer', async () => {
  expect(await pass(60, PlaybackState.awaiting)).toBe(false);
  for (const _gap of ['first', 'second']) {
    expect(await pass(1, PlaybackState.ok)).toBe(true);
    expect(await pass(10, PlaybackState.awaiting)).toBe(true);
  }
  // The gap is now 20 seconds long, past the 15 allowed: going from awaiting to noVideo doesn't
  // start the count anew.
  expect(await pass(10, PlaybackState.noVideo)).toBe(false);
});

test.each([
  { what: 'the user leaves the page', happen: () => ApplicationActions.changePage('doors') },
  { what: 'the user takes the camera away', happen: () => PanelActions.clearPanelGroup('live') },
  { what: 'nobody has touched the device for long', happen: () => PanelActions.holdPlayback(true) },
])('a live page waits for its video through an outage, until $what', async ({ happen }) => {
  ApplicationActions.changePage('live');
  PanelActions.setCamera({ id: 'live', slot: 0, camera: new Camera() });
  // Waiting holds the timer off but bridges nothing until video has moved once.
  expect(await pass(60, PlaybackState.awaiting)).toBe(false);
  expect(await pass(1, PlaybackState.ok)).toBe(true);
  expect(await pass(3600, PlaybackState.sourcesExhausted)).toBe(true);
  happen();
  expect(await pass(15, PlaybackState.noVideo)).toBe(false);
});
