/*
 * Checks when Poll calls its action, on a faked clock that the tests move by hand. Call counts
 * tell whether polling went on, began anew or stopped, and the timer count tells whether anything
 * was left running. The run state that pause sets lives outside the component, so it outlasts a
 * test.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import { Poll } from './Poll';

/** Time only passes when a test says so; React keeps its own clock. */
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
});

/**
 * flushSync has the redraw done before this returns, so the next line already finds Poll started
 * or stopped.
 */
const pause = (isPaused: boolean) => flushSync(() => ApplicationActions.setRunState(isPaused));

test('an action is called at once and at every interval, with the arguments of the moment', () => {
  const action = vi.fn((_id: string) => {});
  const { redraw } = render(<Poll action={action} args={['a']} interval={1000} />);
  expect(action.mock.calls).toEqual([['a']]);

  vi.advanceTimersByTime(600);
  redraw(<Poll action={action} args={['b']} interval={1000} />);
  expect(action).toHaveBeenCalledTimes(1);
  // That makes 2000 in all: the calls at 1000 and 2000 both carry b, since the arguments are read
  // anew at each call.
  vi.advanceTimersByTime(1400);
  expect(action.mock.calls).toEqual([['a'], ['b'], ['b']]);

  redraw(null);
  expect(vi.getTimerCount()).toBe(0);
});

test('a new action, a new interval, and enabling it again each begin anew', () => {
  const [action, other] = [vi.fn(), vi.fn()];
  const { redraw } = render(<Poll action={action} interval={1000} />);
  redraw(<Poll action={action} interval={500} />);
  expect(action).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(500);
  expect(action).toHaveBeenCalledTimes(3);

  redraw(<Poll action={other} interval={500} />);
  expect(other).toHaveBeenCalledTimes(1);
  redraw(<Poll action={other} interval={500} enabled={false} />);
  expect(vi.getTimerCount()).toBe(0);
  redraw(<Poll action={other} interval={500} />);
  expect(other).toHaveBeenCalledTimes(2);
  expect(action).toHaveBeenCalledTimes(3);
});

test('nothing is called while the application is paused', () => {
  pause(true);
  const action = vi.fn();
  render(<Poll action={action} interval={1000} />);
  vi.advanceTimersByTime(5000);
  expect(action).not.toHaveBeenCalled();

  pause(false);
  expect(action).toHaveBeenCalledTimes(1);
  // One call came on resuming and one comes here; the 5000 spent paused add none.
  vi.advanceTimersByTime(1000);
  pause(true);
  vi.advanceTimersByTime(5000);
  expect(action).toHaveBeenCalledTimes(2);
  // Leaves the application running for whatever is drawn next.
  pause(false);
});

test('work that takes its time is waited for, whether it ends well or badly', async () => {
  const work: { resolve: () => void; reject: () => void }[] = [];
  const action = vi.fn(() => new Promise<void>((resolve, reject) => void work.push({ resolve, reject })));
  const { redraw } = render(<Poll action={action} interval={1000} />);
  for (const end of ['resolve', 'reject'] as const) {
    // However long the promise is pending, no further call comes. The interval counts from its
    // settling, so 999 is too early and 1 more is enough.
    await vi.advanceTimersByTimeAsync(5000);
    const calls = action.mock.calls.length;
    work.at(-1)?.[end]();
    await vi.advanceTimersByTimeAsync(999);
    expect(action).toHaveBeenCalledTimes(calls);
    await vi.advanceTimersByTimeAsync(1);
    expect(action).toHaveBeenCalledTimes(calls + 1);
  }
  redraw(null);
  // Settling after the unmount must not set a new timer: the count stays at the first call plus
  // one for each round, 3.
  work.at(-1)?.resolve();
  await vi.advanceTimersByTimeAsync(5000);
  expect(action).toHaveBeenCalledTimes(3);
});
