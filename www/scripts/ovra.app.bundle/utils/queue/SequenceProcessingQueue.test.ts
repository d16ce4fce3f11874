/*
 * These tests drive a SequenceProcessingQueue by hand under fake timers and read its behaviour
 * from a shared log. Steps made by the helper write to that log when they start and when they
 * report their end, and they count as ended once their name is in a shared set. A test queues
 * steps, marks names as ended, makes a pass and compares what was logged since it last looked.
 * Where the log can't show something, such as what listeners are told, mocks record it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../../libs/Logger';
import { SequenceProcessingQueue } from './SequenceProcessingQueue';
import { SequenceQueueItem, type SequenceQueueItemCallbacks } from './SequenceQueueItem';

type Callbacks = SequenceQueueItemCallbacks<[name: string]>;

let queue: SequenceProcessingQueue;
/** What has happened, in order. */
let log: string[];
/** The steps whose operation has ended, for their progress test. */
let ended: Set<string>;

beforeEach(() => {
  vi.useFakeTimers();
  queue = new SequenceProcessingQueue();
  log = [];
  ended = new Set();
});

afterEach(() => {
  queue.cleanup();
  vi.useRealTimers();
});

/**
 * Reading empties the log, so each expectation covers only what was added since the one before.
 */
const happened = () => log.splice(0);

/**
 * The given callbacks are spread last and replace the logging ones: a step with its own
 * `onComplete` no longer logs its end. An undefined timeout falls back to the default of the item.
 */
function step(name: string, callbacks: Callbacks = {}, timeout?: number) {
  return new SequenceQueueItem<[name: string]>(
    (started: string) => log.push(`start ${started}`),
    [name],
    '',
    {
      onProgress(item) {
        item.complete = ended.has(name);
      },
      onComplete: ({ failed }) => log.push(`${failed ? 'fail' : 'end'} ${name}`),
      ...callbacks,
    },
    timeout,
  );
}

/**
 * Makes a single pass. A name may be marked before its step has started, but this takes effect
 * only in a pass that finds the step running.
 */
function end(...names: string[]) {
  for (const name of names) ended.add(name);
  queue.loop();
}

test('steps run one at a time, the highest priority first, else in the order given', () => {
  const urgent = { priority: () => 1 };
  queue.enqueue([step('a'), step('b'), step('c', urgent)]);
  queue.enqueue([step('d', urgent)]);
  expect(happened()).toEqual([]);

  queue.loop();
  // The second pass finds c still running and must start nothing beside it.
  queue.loop();
  expect(happened()).toEqual(['start c']);
  end('c');
  expect(happened()).toEqual(['end c', 'start d']);
  // Running steps are asked for progress before the queue moves on. This pass therefore ends d and
  // starts a, though a is marked as well; a ends in the next pass, which starts b, and b needs yet
  // another one.
  end('d', 'a');
  end('b');
  expect(happened()).toEqual(['end d', 'start a', 'end a', 'start b']);
  queue.loop();
  expect(happened()).toEqual(['end b']);
  expect(queue.empty()).toBe(true);
});

test('named queues run side by side, and the deferred queue once they are empty', () => {
  queue.enqueue([step('deferred')]);
  queue.enqueue([step('a1'), step('a2')], 'a');
  queue.enqueue([step('b1')], 'b');

  queue.loop();
  end('a1');
  expect(happened()).toEqual(['start a1', 'start b1', 'end a1', 'start a2']);
  end('a2');
  expect(happened()).toEqual(['end a2']);
  expect([queue.queueEmpty('a'), queue.queueEmpty('b'), queue.queueEmpty('never used')]).toEqual([
    true,
    false,
    true,
  ]);
  // The named queues are walked first, so the deferred step starts in the very pass that empties
  // the last of them.
  end('b1');
  expect(happened()).toEqual(['end b1', 'start deferred']);
});

test('listeners hear of every step, and of a queue that a pass has emptied', () => {
  const listener = {
    onBefore: vi.fn(),
    onExecute: vi.fn(),
    onComplete: vi.fn(),
    onQueueComplete: vi.fn(),
  };
  queue.addListener(listener);
  // Adding a listener twice must register it once, or every call below would be recorded double.
  queue.addListener(listener);
  const skipped = step('skipped', {
    onBefore(item) {
      item.shouldExecute = false;
    },
  });
  const run = step('run');
  // A pass over empty queues reports no emptied queue; the same goes for the pass after `run` has
  // ended. Hence the single `onQueueComplete` call expected for a.
  queue.loop();
  queue.enqueue([skipped, run], 'a');
  queue.loop();
  end('run');
  queue.loop();

  expect(listener.onBefore.mock.calls).toEqual([
    [skipped, 'a'],
    [run, 'a'],
  ]);
  expect(listener.onExecute.mock.calls).toEqual([[run, 'a']]);
  expect(listener.onComplete.mock.calls).toEqual([[run, 'a']]);
  expect(listener.onQueueComplete.mock.calls).toEqual([['a']]);

  // A queue also counts as emptied when its last step was skipped. The listener gets undefined as
  // the name, which stands for the deferred queue.
  queue.enqueue([skipped]);
  queue.loop();
  expect(listener.onQueueComplete).toHaveBeenLastCalledWith(undefined);
  expect(happened()).toEqual(['start run', 'end run']);
});

test('a step that does not end in time has failed, says so once, and makes way for the next', () => {
  const onComplete = vi.fn();
  queue.addListener({ onComplete });
  queue.enqueue([step('slow', {}, 50), step('endless', {}, 0), step('never')]);
  queue.loop();
  vi.advanceTimersByTime(49);
  expect(happened()).toEqual(['start slow']);
  vi.advanceTimersByTime(1);
  expect(happened()).toEqual(['fail slow']);
  // The step's own callback hears of the time-out at once, while listeners wait for the pass that
  // removes the step.
  expect(onComplete).not.toHaveBeenCalled();

  queue.loop();
  expect(onComplete).toHaveBeenCalledTimes(1);
  // A timeout of 0 sets no timer, so the endless step keeps its place and the third one never
  // starts.
  vi.advanceTimersByTime(100_000);
  queue.loop();
  expect(happened()).toEqual(['start endless']);
});

test('a step that was displaced and timed out meanwhile is not started again', () => {
  let isUrgent = false;
  queue.enqueue([
    step('displaced', {}, 50),
    step('urgent', { priority: () => (isUrgent ? 1 : 0) }),
    step('last'),
  ]);
  queue.loop();
  isUrgent = true;
  queue.loop();
  // The displaced step began 50 milliseconds ago and still has its timer, although the urgent one
  // now stands before it.
  vi.advanceTimersByTime(50);
  expect(happened()).toEqual(['start displaced', 'start urgent', 'fail displaced']);

  // The timed-out step becomes the head again, no longer executing but complete. It has to be
  // removed on that ground, or it would start a second time.
  end('urgent');
  expect(happened()).toEqual(['end urgent', 'start last']);
});

test('a step that has ended while another displaced it holds up nothing', () => {
  let isUrgent = false;
  queue.enqueue([step('displaced'), step('urgent', { priority: () => (isUrgent ? 1 : 0) }), step('last')]);
  queue.loop();
  isUrgent = true;
  // Progress is asked of all running steps, not just the head. The displaced one is thus complete
  // now, yet is reported only when it reaches the head, after the urgent one.
  end('displaced');
  end('urgent');
  expect(happened()).toEqual([
    'start displaced',
    'start urgent',
    'end urgent',
    'end displaced',
    'start last',
  ]);
});

test('a synchronous step is done when it returns, and may queue further steps', () => {
  queue.enqueue([SequenceQueueItem.fromSynchronous((name) => queue.enqueue([step(name)]), ['next'])]);
  queue.loop();
  expect(happened()).toEqual([]);
  queue.loop();
  expect(happened()).toEqual(['start next']);
});

test('a step that completes itself at once is removed without waiting for the owner', () => {
  const immediate = new SequenceQueueItem(
    function (this: { complete: boolean }) {
      // The operation is called as a method of the item, so `this` is the item. `execute` clears
      // `complete` beforehand, which is why setting it here lasts.
      this.complete = true;
    },
    [],
    '',
  );
  queue.enqueue([immediate, step('next')]);
  queue.loop();
  expect(happened()).toEqual([]);
  // The queue has set a zero-delay timer for a further pass, so no call of `loop` is needed.
  vi.advanceTimersByTime(0);
  expect(happened()).toEqual(['start next']);
});

test('an action is called in its deferred form', () => {
  const action = Object.assign(vi.fn(), { defer: vi.fn() });
  queue.enqueue([new SequenceQueueItem(action, [1, 2], '')]);
  queue.loop();
  expect(action).not.toHaveBeenCalled();
  expect(action.defer).toHaveBeenCalledWith(1, 2);
});

test('a failure ends the pass and nothing else: the step still times out', () => {
  const broken = SequenceQueueItem.fromSynchronous(() => {
    throw new Error('broken');
  });
  // Without this, the next pass would mark the step as complete, and its time-out would never be
  // put to the test.
  broken.callbacks.onProgress = undefined;
  queue.enqueue([broken, step('next')]);
  expect(() => queue.loop()).toThrow('broken');
  // This pass is not refused as a nested one, since the flag is reset even after a throw. The
  // broken step still counts as running and blocks the next.
  queue.loop();
  expect(happened()).toEqual([]);
  vi.advanceTimersByTime(broken.timeout);
  queue.loop();
  expect(happened()).toEqual(['start next']);
});

test('a step that has ended in time has not failed, however late a busy page looks', () => {
  queue.enqueue([step('a', {}, 100), step('next')]);
  queue.loop();
  ended.add('a');
  // The timer fires before any pass has seen the end. It asks for progress first, and so finds the
  // step complete instead of failing it.
  vi.advanceTimersByTime(100);
  queue.loop();
  expect(happened()).toEqual(['start a', 'end a', 'start next']);
});

test('a pass cannot lead to another one, and the log tells of the attempt', async () => {
  queue.addListener({ onBefore: queue.loop });
  queue.enqueue([step('a')]);
  queue.loop();
  expect(happened()).toEqual(['start a']);

  vi.useRealTimers(); // the records lie in a database
  const log = await Logger.getRecords();
  expect(`${log}`).toContain('SequenceProcesssingQueue.loop called while the loop was executing');
});

test('the queue makes its passes itself until it is cleaned up', () => {
  queue.init();
  // Without an interval no timer is set; with a second interval the first is replaced, which
  // leaves one.
  expect(vi.getTimerCount()).toBe(0);
  queue.init(1000);
  queue.init(10);
  expect(vi.getTimerCount()).toBe(1);

  queue.enqueue([step('a'), step('b')], 'named');
  queue.enqueue([step('c')]);
  vi.advanceTimersByTime(10);
  expect(happened()).toEqual(['start a']);
  queue.cleanup();
  // Both the interval and the time-out of the running step a must be gone.
  expect(vi.getTimerCount()).toBe(0);
  expect(queue.empty()).toBe(true);
});

test('a queue that is cleaned up and filled again during a pass begins anew', () => {
  const [before, after] = [vi.fn(), vi.fn()];
  queue.addListener({ onComplete: before, onQueueComplete: before });
  const restart = () => {
    queue.cleanup();
    queue.addListener({ onComplete: after, onQueueComplete: after });
    queue.enqueue([step('new')]);
  };
  queue.enqueue([step('old', { onComplete: restart }), step('forgotten')]);
  queue.loop();
  // The clean-up happens inside the step's own `onComplete`. The old pass must then neither start
  // the forgotten or the new step nor tell the new listeners of an end that isn't theirs.
  end('old');
  expect(happened()).toEqual(['start old']);
  queue.loop();
  expect(happened()).toEqual(['start new']);
  expect([before.mock.calls, after.mock.calls]).toEqual([[], []]);
});
