import { steadyNow } from '@brinmoor/chain';
import { PlaybackState } from '@brinmoor/renderer';
import { expect, onTestFinished, test, vi } from 'vitest';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDepot } from '../../../../../test/browser/depot';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { hearFrom, turnTo } from '../../actions/presence';
import { PageTypes } from '../../libs/PageTypes';
import { toCamera } from '../../types/Camera';
import { repeat } from '../repeat';
import { NeedManager } from './NeedManager';

const show = (playbackState: PlaybackState) => PanelActions.setPanelPlaybackState('live', 0, playbackState);

test.each([
  {
    title: 'another page',
    silence: 0,
    act: () => ApplicationActions.changePage(PageTypes.doors),
    isAsked: true,
  },
  { title: 'video after a silence', silence: 11_000, act: () => show(PlaybackState.ok), isAsked: true },
  { title: 'video that fails', silence: 11_000, act: () => show(PlaybackState.timeout), isAsked: false },
  { title: 'video at any other time', silence: 0, act: () => show(PlaybackState.ok), isAsked: false },
  {
    title: 'an answer after a silence',
    silence: 11_000,
    act: (depot: KZWEB2.Server) => hearFrom(depot, steadyNow()),
    isAsked: true,
  },
  {
    title: 'an answer that has taken as long',
    silence: 11_000,
    act: (depot: KZWEB2.Server) => hearFrom(depot, steadyNow() - 11_000),
    isAsked: false,
  },
])('$title has what is missing asked for at once: $isAsked', async ({ silence, act, isAsked }) => {
  const { depot, fetchCamera } = await startDepot();
  PanelActions.setCameras({
    id: 'live',
    cameras: [{ camera: toCamera(await fetchCamera('aisle')), slot: 0 }],
  });
  const manager = new NeedManager();
  onTestFinished(() => manager.cleanup());
  ApplicationActions.changePage(PageTypes.live);
  await nextTurn();

  stopTimers();
  hearFrom(depot, steadyNow());
  turnTo(depot);
  vi.advanceTimersByTime(silence);
  const ask = vi.fn();
  const repetition = repeat(depot, () => 'failed', ask);
  onTestFinished(() => repetition.stop());
  repetition.follow();
  act(depot);
  await nextTurn();
  await nextTurn();
  expect(ask).toHaveBeenCalledTimes(isAsked ? 1 : 0);
});
