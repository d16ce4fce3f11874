import { PlaybackState } from '@brinmoor/renderer';
import { expect, onTestFinished, test } from 'vitest';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import PanelActions from '../../actions/PanelActions';
import PanelStore from '../../stores/PanelStore';
import { PlaybackManager } from './PlaybackManager';

test('video counts as playing through gaps of some seconds, and no longer', async () => {
  stopClock();
  const manager = new PlaybackManager();
  onTestFinished(() => manager.cleanup());
  const pass = async (seconds: number, state: PlaybackState) => {
    PanelActions.setPanelPlaybackState('live', 0, state);
    await Promise.resolve();
    passTime(seconds * 1000);
    return PanelStore.isPlaybackActive();
  };
  expect(await pass(60, PlaybackState.awaiting)).toBe(false);
  for (const _gap of ['first', 'second']) {
    expect(await pass(1, PlaybackState.ok)).toBe(true);
    expect(await pass(10, PlaybackState.awaiting)).toBe(true);
  }
  expect(await pass(10, PlaybackState.noVideo)).toBe(false);
});
