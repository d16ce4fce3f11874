/*
 * Runs the display registry on fake timers, so that its time limits pass without waiting. Each
 * test makes its own registry, registers displays on recorder 1 and moves the clock past a limit.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Displays } from './Displays';

const event = { type: 0, sender: 'Desk', content: [0] };
const wall = { name: 'Wall', capabilities: [0], maxPanels: 4 };

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a message is handed out once, and not after fifteen seconds', () => {
  const displays = new Displays();
  const display = displays.register(null, [1], wall);
  const stateOf = (id: string) => displays.findMessage(id)?.status;

  const early = displays.send(display, event, [1]);
  vi.advanceTimersByTime(14_000);
  expect(stateOf(early)).toBe('Pending');
  expect([displays.fetch(display), displays.fetch(display)]).toEqual([[event], []]);
  expect(stateOf(early)).toBe('Sent');

  const late = displays.send(display, event, [1]);
  vi.advanceTimersByTime(16_000);
  expect(displays.fetch(display)).toEqual([]);
  // Expiry is no status of its own: fetching passes over a message that is 16 seconds old and
  // leaves it pending.
  expect(stateOf(late)).toBe('Pending');
});

test('only a display that asks for messages stays listed, and its id is never given to another', () => {
  const displays = new Displays();
  const { id, guid } = displays.register(null, [1], wall);
  displays.addStandIn({ ...wall, name: 'Tower' }, [1]);
  const getNames = () => displays.present().map(({ names }) => names[1]);
  expect(getNames()).toEqual(['Wall', 'Tower']);
  vi.advanceTimersByTime(91_000);
  expect(getNames()).toEqual(['Tower']);

  displays.forgetAll();
  // Forgetting doesn't reset the counter, so after T1 and T2 these two get T3 and T4, even the one
  // that returns with its old GUID.
  const others = [null, guid].map((known) => displays.register(known, [1], wall).id);
  expect(others).not.toContain(id);
});
