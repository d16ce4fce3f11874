import { expect, onTestFinished, test, vi } from 'vitest';
import { startApplication } from '../../../test/browser/startApplication';
import ApplicationActions from './actions/ApplicationActions';
import { AudioPlaybackController } from './libs/audio/AudioPlaybackController';
import { AudioCaptureController } from './utils/audio/AudioCaptureController';

test('a reset of all data closes the microphone and ends what is being played', async () => {
  await startApplication();
  const stops = [
    vi.spyOn(AudioCaptureController, 'stopAudioCapture'),
    vi.spyOn(AudioPlaybackController, 'stop'),
  ];
  onTestFinished(() => void vi.restoreAllMocks());

  ApplicationActions.resetAllData();

  expect(stops.map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});
