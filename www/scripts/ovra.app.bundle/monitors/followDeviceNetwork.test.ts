/*
 * Compares what getNetwork returns before a short pause with what it returns after it: the earlier
 * one may be aborted only if the device went offline meanwhile, and the later one must be usable
 * either way.
 */
import { expect, onTestFinished, test } from 'vitest';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { getNetwork } from '../../api-v2/request/network';
import ApplicationActions from '../actions/ApplicationActions';
import { followDeviceNetwork } from './followDeviceNetwork';

test.each([
  { meanwhile: 'nothing has happened', happen: () => undefined, isLeft: false },
  {
    meanwhile: 'the device has left its network',
    happen: () => dispatchEvent(new Event('offline')),
    isLeft: true,
  },
])(
  'after a moment of pause in which $meanwhile, what was asked before has ended: $isLeft',
  ({ happen, isLeft }) => {
    const stop = followDeviceNetwork();
    onTestFinished(() => {
      stop();
      forgetRun();
    });
    const before = getNetwork();
    // True means paused. The calls follow each other without waiting, so the 3000 ms given to
    // fallAsleep cannot run out before wakeUp.
    ApplicationActions.setRunState(true);
    happen();
    ApplicationActions.setRunState(false);
    expect([before.aborted, getNetwork().aborted]).toEqual([isLeft, false]);
  },
);
