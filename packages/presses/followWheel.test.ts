/*
 * Sends rows of wheel events through followWheel and compares the steps they make. The follower
 * remembers the last turn and the pixels since the last step, so each row gets a new one, and the
 * times in a row matter as much as the sizes.
 */
import { expect, test } from 'vitest';
import { swipeTouchpad, turnWheel } from '../../test/inside/habits/touchpad';
import { followWheel } from './followWheel';

type Turn = Parameters<typeof turnWheel>;

const turns = (...given: Turn[]) => given.map((turn) => turnWheel(...turn));

/** Fingers that go apart on a touchpad, as evenly as anybody's. */
const pinch = [1, 3, 4, 4, 3, 4, 3, 3, 2, 3, 2, 1].map(
  (size, index): Turn => [index * 16, -size, { ctrlKey: true }],
);

// Three turns of 4 pixels make 12, past the 10 of a step. The brushes reach 7, and the rest of
// nearly three seconds sets them back to 0 before the 6.
test.each<{ what: string; events: WheelEvent[]; steps: number[] }>([
  { what: 'a notch', events: turns([0, 100]), steps: [1] },
  {
    what: 'a notch that is told in lines',
    events: turns([0, -3, { deltaMode: WheelEvent.DOM_DELTA_LINE }]),
    steps: [-1],
  },
  { what: 'quick notches', events: turns([0, -120], [30, -120], [60, -120]), steps: [-1, -1, -1] },
  { what: 'quick notches in an enlarged page', events: turns([0, 53], [30, 53]), steps: [1, 1] },
  { what: 'small turns of a fine wheel', events: turns([0, 4], [300, 4], [600, 4]), steps: [1] },
  { what: 'brushes, with a rest between', events: turns([0, 4], [16, 3], [3000, 6]), steps: [] },
  { what: 'fingers that turn back', events: turns([0, -9], [16, 2], [32, -9]), steps: [] },
  { what: 'a swipe that goes on by itself', events: swipeTouchpad(40), steps: [1, 1, 1] },
  { what: 'a pinch, which ends with the fingers', events: turns(...pinch), steps: [-1, -1, -1] },
  { what: 'two swipes', events: [...swipeTouchpad(12, 0), ...swipeTouchpad(12, 900)], steps: [1, 1] },
])('$what: the steps are $steps', ({ events, steps }) => {
  const readStep = followWheel();
  // Zeros are dropped, so a row fixes the number and direction of steps, not the event that makes
  // each.
  expect(events.map(readStep).filter((step) => step !== 0)).toEqual(steps);
});
