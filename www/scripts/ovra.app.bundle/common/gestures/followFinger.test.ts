/*
 * Checks that `hasHeld` goes by the first coalesced step that went too far, not by the late event
 * that tells of it.
 */
import { expect, test } from 'vitest';
import { hasHeld } from './followFinger';

/** What the browser tells of a finger that was there at that time, in milliseconds. */
function tell(clientX: number, time: number, coalescedEvents: PointerEvent[] = []): PointerEvent {
  const event = new PointerEvent('pointermove', { clientX, coalescedEvents });
  return Object.defineProperty(event, 'timeStamp', { value: time });
}

// The step to 20 pixels is the departure: at 100 ms in the first row, at 600 in the second.
// Without steps, the event's own 700 counts.
test.each([
  { finger: 'has left at once', steps: [tell(3, 50), tell(20, 100), tell(90, 700)], isHold: false },
  { finger: 'has rested before', steps: [tell(3, 100), tell(20, 600), tell(90, 700)], isHold: true },
  { finger: 'was seen only once', steps: [], isHold: true },
])('a busy page hears late of a finger that $finger: a hold is $isHold', ({ steps, isHold }) => {
  expect(hasHeld(tell(0, 0), tell(90, 700, steps))).toBe(isHold);
});
