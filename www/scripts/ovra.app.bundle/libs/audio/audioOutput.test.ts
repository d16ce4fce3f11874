/*
 * Plays the phone and the user to an `AudioOutput` that is new in each test, and watches its
 * state, its contexts and the type of the audio session. A fake context puts itself into `context`
 * when it is opened, so that a test can take it away or give it back, and it refuses to run before
 * `touch`. The fake clock and globals must be in place before anything is held.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { stopTimers } from '../../../../../test/browser/stopTimers';
import { AudioOutput } from './audioOutput';

/** How an iPhone's browser gives its output to a page. */
class FakeContext {
  state = 'suspended';
  onstatechange: (() => void) | undefined;
  constructor() {
    context = this;
    opened += 1;
  }
  /**
   * Seconds since the speakers woke: 0 until `startsAt`, 1 a thousand milliseconds later, and 0
   * for ever without speakers.
   */
  get currentTime() {
    return hasSpeakers ? Math.max(0, performance.now() - startsAt) / 1000 : 0;
  }
  change(state: string) {
    this.state = state;
    this.onstatechange?.();
  }
  /**
   * There is nothing to await in it, so the state has changed before it returns, and tests can
   * read it right after a touch.
   */
  async resume() {
    if (!wasTouched) throw new DOMException('', 'NotAllowedError');
    this.change('running');
  }
  async suspend() {
    this.change('suspended');
  }
  async close() {
    this.state = 'closed';
  }
}

let context: FakeContext;
let opened: number;
let hasSpeakers: boolean;
/** When the speakers are awake, by the clock of the page. */
let startsAt: number;
let wasTouched: boolean;
let output: AudioOutput;
const session = { type: 'auto' };

const touch = () => {
  wasTouched = true;
  window.dispatchEvent(new Event('pointerup'));
};

beforeEach(() => {
  stopTimers();
  wasTouched = false;
  opened = 0;
  hasSpeakers = true;
  startsAt = 0;
  session.type = 'auto';
  vi.stubGlobal('AudioContext', FakeContext);
  Object.defineProperty(navigator, 'audioSession', { value: session, configurable: true });
  onTestFinished(() => {
    vi.unstubAllGlobals();
    Reflect.deleteProperty(navigator, 'audioSession');
  });
  output = new AudioOutput();
});

test('the output is locked until the first touch, and runs from then on whenever something is to be heard', () => {
  const states = [output.getState()];
  output.listen(() => states.push(output.getState()));
  const letGo = output.hold();
  letGo();
  vi.advanceTimersByTime(60_000);
  expect(states).toEqual(['stopped', 'locked']);
  // It still resumes the locked context, which wins the permission; with no hold left, `#follow`
  // suspends it again at once.
  touch(); // nothing is to be heard any more
  expect(output.getState()).toBe('stopped');

  const letGoAgain = output.hold();
  expect(output.getState()).toBe('running');
  letGoAgain();
  // Must not count: a second decrease would bring the holds from 2 to 0 after ten seconds, and the
  // next one would lose its output.
  letGoAgain();
  output.hold();
  vi.advanceTimersByTime(60_000);
  expect(output.getState()).toBe('running');
});

test.each([
  { how: 'the phone leaves it suspended', end: () => context.change('suspended') },
  { how: 'the user touches the page', end: touch },
  {
    how: 'the user comes back to the page',
    end: () => document.dispatchEvent(new Event('visibilitychange')),
  },
])('a call of any length keeps its sound until $how', ({ end }) => {
  touch();
  output.hold();
  expect(output.getState()).toBe('running');
  context.change('interrupted');
  output.hold(); // an alarm
  vi.advanceTimersByTime(60_000);
  expect(output.getState()).toBe('interrupted');
  end();
  expect(output.getState()).toBe('running');
});

test.each([
  { where: 'with speakers', speakers: true, most: 1 },
  { where: 'without any, where its time stands for ever', speakers: false, most: 12 },
])('a machine $where opens no more than $most contexts in an hour', ({ speakers, most }) => {
  hasSpeakers = speakers;
  touch();
  output.hold();
  vi.advanceTimersByTime(3_600_000);
  expect(output.getState()).toBe('running');
  expect(opened).toBeLessThanOrEqual(most);
});

test('speakers that take two seconds to wake up keep their context, since the next one might want a touch', () => {
  touch();
  output.hold();
  // From here on, a replacement would be refused and read `locked`.
  wasTouched = false;
  startsAt = performance.now() + 2000;
  vi.advanceTimersByTime(60_000);
  expect(output.getState()).toBe('running');
  expect(opened).toBe(1);
});

test('after a call during which nothing was to be heard, nobody is asked for what the phone permits', () => {
  touch();
  output.hold()();
  vi.advanceTimersByTime(60_000);
  context.change('interrupted');
  // The call has cost the permission, so the output is locked for an instant and tries to resume
  // without a touch. That succeeds, and it is suspended again, as nothing is held.
  context.change('suspended');
  expect(output.getState()).toBe('stopped');
});

test('what is played is heard on a silent phone, and closes no microphone', () => {
  touch();
  const types = [session.type];
  const steps = [() => output.hold(), () => output.letTalk(), () => output.hold()].map((act) => {
    const end = act();
    types.push(session.type);
    return end;
  });
  for (const end of steps.slice(1)) end();
  types.push(session.type);
  steps[0]?.();
  vi.advanceTimersByTime(10_000);
  types.push(session.type);
  // In turn: at first, with a hold, while talking, with another hold during the talk, after the
  // talk, and ten seconds after the last hold was let go.
  expect(types).toEqual(['auto', 'playback', 'auto', 'auto', 'playback', 'auto']);
});
