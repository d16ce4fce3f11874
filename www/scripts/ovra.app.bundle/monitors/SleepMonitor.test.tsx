/*
 * Checks the wake lock of a fake phone while the sleep option and the playback state change. The
 * first case walks through a table of steps and compares both the lock and the log; the others
 * look at mounting and unmounting, at a retry after a refusal, and at refusals that must stay
 * unnoticed.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { StrictMode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { render } from '../../../../test/browser/render';
import { watchLog } from '../../../../test/browser/watchLog';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { appFlux } from '../libs/appFlux';
import { stateContainer } from '../stores/container';
import { type PreventSleepOptionType, setPreventSleepOption } from '../stores/container/settings';
import { SleepMonitor } from './SleepMonitor';

// Playback set by one test would otherwise count as active video in the next.
beforeEach(() => appFlux.recycle('PanelStore'));

/**
 * Returns a function, so that a step can be listed in the table and carried out later.
 */
const choose = (option: PreventSleepOptionType) => () =>
  stateContainer.dispatch(setPreventSleepOption(option));
const play = () => PanelActions.setPanelPlaybackState('live', 0, PlaybackState.ok);
const lose = () => PanelActions.setPanelPlaybackState('live', 0, PlaybackState.noVideo);

test('the screen is awake exactly while the option asks for it, and the log says why', async () => {
  const phone = startFakePhone();
  const readLog = await watchLog('SleepMonitor');
  choose('noSleep')();
  render(<SleepMonitor />);

  // Each step holds what is done, whether the screen is awake after it, and the log line if there
  // is one. A step without a line must log nothing: going from noSleepOnVideo to noSleep while
  // video plays leaves the lock as it is.
  const steps = [
    [choose('noSleepOnVideo'), false, 'enable in-app sleep'],
    [play, true, 'video has become active, disable in-app sleep'],
    [choose('noSleep'), true],
    [choose('noSleepOnVideo'), true],
    [choose('sleep'), false, 'enable in-app sleep'],
    [
      choose('noSleepOnVideo'),
      true,
      'option has switched to conditional while video active, disable in-app sleep',
    ],
    [lose, false, 'video has become inactive, enable in-app sleep'],
    [choose('sleep'), false],
    [play, false],
    [choose('noSleep'), true, 'disable in-app sleep'],
    [lose, true],
  ] as const;
  for (const [index, [act, isAwake]] of steps.entries()) {
    act();
    await Promise.resolve(); // the follower is called in a microtask
    expect(phone.isKeptAwake, `step ${index}`).toBe(isAwake);
  }
  // Steps without a line add an empty array, so they vanish from the expected log and an extra
  // line would be noticed.
  expect(await readLog()).toEqual([
    'startup: disable in-app sleep',
    ...steps.flatMap(([, , line]) => line ?? []),
  ]);
});

test('the lock is held from the start, and given back at the end', () => {
  const phone = startFakePhone();
  choose('noSleepOnVideo')();
  play();
  // In development, StrictMode runs the effect, its cleanup and the effect again. The lock has to
  // be held after that sequence, without waiting for a microtask.
  const { unmount } = render(
    <StrictMode>
      <SleepMonitor />
    </StrictMode>,
  );
  expect(phone.isKeptAwake).toBe(true);
  unmount();
  expect(phone.isKeptAwake).toBe(false);
});

test('a lock that the phone has refused is asked for again after a pause', async () => {
  const phone = startFakePhone();
  const { wakeLock: working } = phone.shell;
  // Only acquire is replaced, by one that refuses; the working lock is put back further down.
  phone.shell.wakeLock = working && { ...working, acquire: () => Promise.reject(new Error('Refused')) };
  choose('noSleep')();
  render(<SleepMonitor />);
  expect(phone.isKeptAwake).toBe(false);
  phone.shell.wakeLock = working;
  // The pause itself changes nothing. It is the return to running that has the lock asked for
  // again, though neither the option nor the playback has changed.
  ApplicationActions.setRunState(true);
  ApplicationActions.setRunState(false);
  expect(phone.isKeptAwake).toBe(true);
});

test('a phone that refuses is no failure', async () => {
  const refuse = vi.fn(() => Promise.reject(new Error('Refused')));
  startFakePhone({ wakeLock: { acquire: () => refuse().then(), release: () => refuse().then() } });
  choose('noSleep')();
  render(<SleepMonitor />);
  choose('sleep')();
  // One call is acquire for noSleep, the other release for sleep.
  await expect.poll(() => refuse.mock.calls.length).toBe(2); // a rejection that nobody catches fails the run
});
