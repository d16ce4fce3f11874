/*
 * Checks when `NeedManager` cuts short the wait of a repetition. Each example runs against a demo
 * site whose answers are held back: a repetition that has failed stands for what is missing, time
 * passes, and then an answer, a video state or a change of page may end the wait. The number of
 * calls of `ask` tells whether it did.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { answerOf } from '../../../../../test/browser/answerOf';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import { PageTypes } from '../../libs/PageTypes';
import type { Peer } from '../../types/Peer';
import { repeat } from '../repeat';
import { NeedManager } from './NeedManager';

const show = (playbackState: PlaybackState) => PanelActions.setPanelPlaybackState('live', 0, playbackState);
const askRecorder = (depot: KZWEB2.Server) => answerOf((callback) => depot.checkSession(callback));
const askWebService = ({ service }: KZWEB2.Server) => answerOf((callback) => service.getServers(callback));

test.each<{
  title: string;
  ask?: (depot: KZWEB2.Server) => Promise<unknown>;
  /** Milliseconds until it answers, if it does. */
  delay?: number;
  act?: () => void;
  /**
   * Whose repetition is waiting; the recorder's, unless an example says otherwise.
   */
  missing?: (depot: KZWEB2.Server) => Peer;
  isAsked: boolean;
}>([
  { title: 'another page', act: () => ApplicationActions.changePage(PageTypes.doors), isAsked: true },
  { title: 'video after a silence', ask: askRecorder, act: () => show(PlaybackState.ok), isAsked: true },
  { title: 'video that fails', ask: askRecorder, act: () => show(PlaybackState.timeout), isAsked: false },
  { title: 'video at any other time', act: () => show(PlaybackState.ok), isAsked: false },
  { title: 'an answer after a silence', ask: askRecorder, delay: 4000, isAsked: true },
  { title: 'an answer at any other time', ask: askRecorder, delay: 1000, isAsked: false },
  {
    title: "a web service's own answer after a silence",
    ask: askWebService,
    delay: 4000,
    // An answer without a session leads `followReturn` to the services and not to their recorders,
    // so the repetition must belong to the service.
    missing: ({ service }) => service,
    isAsked: true,
  },
])('$title has what is missing asked for at once: $isAsked', async (example) => {
  const { ask: askFirst, delay, act, missing = (depot: KZWEB2.Server) => depot, isAsked } = example;
  const demo = await startDemo();
  const { server: depot, camera } = listRecorder(addService(demo.url), '2');
  PanelActions.setCameras({ id: 'live', cameras: [{ camera: camera(0), slot: 0 }] });
  const manager = new NeedManager();
  onTestFinished(() => manager.cleanup());
  ApplicationActions.changePage(PageTypes.live);
  // The change of page above makes the manager hurry as well. That has to be over before the
  // repetition exists, or it could count as a call.
  await answerOf((callback) => depot.service.version(callback));
  await nextTurn();

  await demo.hold('*');
  stopTimers();
  const ask = vi.fn();
  const repetition = repeat(missing(depot), () => 'failed', ask);
  onTestFinished(() => repetition.stop());
  // Not awaited here, since its answer is held back until the release below.
  const answer = askFirst?.(depot);
  await nextTurn(); // it has its turn
  // An unanswered request makes a silence after 4000 ms, but not yet after 1000 ms. Without a
  // request, the same 4000 ms are no silence.
  vi.advanceTimersByTime(delay ?? 4000);
  // The test moves the clock no further from here on, so a call of `ask` comes from the manager
  // and not from a wait that has run out.
  repetition.follow();
  if (delay) {
    await demo.release('*');
    await answer;
  }
  act?.();
  // The manager puts its work off with `runLater`, so nothing can be expected right after `act`.
  await nextTurn();
  await nextTurn();
  expect(ask).toHaveBeenCalledTimes(isAsked ? 1 : 0);
});
