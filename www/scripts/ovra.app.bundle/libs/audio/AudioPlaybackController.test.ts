/*
 * Plays a request in a real browser whose network refuses the module of the live engine, and lets
 * the controller retry on a clock that the test advances. The reports collected on the way show
 * what the user would be told.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp } from 'vitest/browser';
import { stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import { UxConstants } from '../UxConstants';
import { AudioPlaybackController, type PlaybackReport } from './AudioPlaybackController';
import { AudioRequest, AudioRequestSource } from './AudioRequest';

type Session = {
  send(method: 'Network.enable' | 'Network.setBlockedURLs', params?: object): Promise<unknown>;
};

/** Keeps the browser from loading modules of these names; without any, it loads them all again. */
async function block(...names: readonly string[]) {
  const session = cdp() as unknown as Session;
  await session.send('Network.enable');
  // The list replaces the former one, so calling this without names lifts the block.
  await session.send('Network.setBlockedURLs', { urls: names.map((name) => `*/${name}.ts*`) });
}

test('a player whose code cannot be loaded in a dead spot is heard after it, and the user is told once', async () => {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://depot.example/'), '1');
  const gate = new KZWEB2.AudioDevice(server, '1', 'Gate', true, true, false, undefined, 8000);
  // Nothing is streamed; a call only proves that the engine has loaded and started.
  const streamSound = vi.spyOn(gate, 'streamSound').mockReturnValue(() => undefined);
  const reports: PlaybackReport['kind'][] = [];
  const unlisten = AudioPlaybackController.listen(({ kind }) => kind === 'output' || reports.push(kind));
  onTestFinished(() => {
    unlisten();
    AudioPlaybackController.stop();
  });
  // Has to come before the first play: a module that has loaded once is not fetched again.
  await block('LivePcmAudioEngine');
  onTestFinished(() => block());
  stopClock();

  AudioPlaybackController.play(new AudioRequest(new AudioRequestSource(gate)));
  await vi.waitFor(() => expect(reports).toEqual(['failing']));
  // Attempts that fail in these 15 seconds add no report, since the controller tells a failure
  // once per load.
  await vi.advanceTimersByTimeAsync(3 * UxConstants.interval.medium);
  expect(streamSound).not.toHaveBeenCalled();
  await block();
  await vi.advanceTimersByTimeAsync(UxConstants.interval.medium);
  await vi.waitFor(() => expect(streamSound).toHaveBeenCalledTimes(1));
  expect(reports).toEqual(['failing']);
});
