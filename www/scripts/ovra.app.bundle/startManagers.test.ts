/*
 * Checks in a started application that resetting all data stops audio playback exactly once.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startApplication } from '../../../test/browser/startApplication';
import ApplicationActions from './actions/ApplicationActions';
import { AudioPlaybackController } from './libs/audio/AudioPlaybackController';

test('a reset of all data ends what is being played', async () => {
  await startApplication();
  const stop = vi.spyOn(AudioPlaybackController, 'stop');
  onTestFinished(() => void vi.restoreAllMocks());

  ApplicationActions.resetAllData();

  // Nothing is awaited after the reset, so the stop must come before the action returns.
  expect(stop).toHaveBeenCalledOnce();
});
