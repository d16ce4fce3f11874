/*
 * Plays scripted pointer events to a card that uses `useSidewaysDrag` and compares everything its
 * reactions log. Each script gives positions and times, so distances and speeds come out the same
 * on any machine. Moves log a number, a drop logs an object and a cancelled drag logs a word,
 * which lets one array show the order of all three.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { useSidewaysDrag } from './useSidewaysDrag';

type Step = readonly [type: string, x: number, y: number, time: number];

function Card({ log }: { log: unknown[] }) {
  const onPointerDown = useSidewaysDrag(() => ({
    onMove: (distance) => log.push(distance),
    onDrop: (distance, speed) => log.push({ distance, speed }),
    onCancel: () => log.push('cancelled'),
  }));
  return <p onPointerDown={onPointerDown}>Card</p>;
}

/** Sends what a finger does, as quick as the clock of its events says, however busy the machine is. */
function send(element: Element, steps: readonly Step[]) {
  for (const [type, clientX, clientY, time] of steps) {
    const isPrimary = type !== 'second finger';
    // React listens at the root of its tree, so an event that did not bubble would never reach the
    // card.
    const event = new PointerEvent(isPrimary ? type : 'pointerdown', {
      bubbles: true,
      pointerType: 'touch',
      pointerId: isPrimary ? 1 : 2,
      isPrimary,
      buttons: 1,
      clientX,
      clientY,
    });
    // `timeStamp` can only be read, so a property of the event's own hides it.
    Object.defineProperty(event, 'timeStamp', { value: 1000 + time });
    element.dispatchEvent(event);
  }
}

/**
 * Leaves a drag at -40 that last went 20 pixels left in 10 milliseconds, which is the speed of -2
 * in the first row.
 */
const start: readonly Step[] = [
  ['pointerdown', 100, 100, 0],
  ['pointermove', 92, 100, 10], // may still be a tap
  ['pointermove', 80, 102, 20],
  ['pointermove', 60, 104, 30],
];

// Turning back from 60 to 70 within 10 milliseconds gives 1, and resting for 50 gives 0. The
// finger that first goes down moves 4 across and 12 down, which ends the following, so its later
// 80 pixels sideways log nothing.
test.each<{ what: string; steps: readonly Step[]; seen: unknown[] }>([
  {
    what: 'is thrown',
    steps: [...start, ['pointerup', 60, 104, 40]],
    seen: [-20, -40, { distance: -40, speed: -2 }],
  },
  {
    what: 'turns back',
    steps: [...start, ['pointermove', 70, 104, 40], ['pointerup', 70, 104, 50]],
    seen: [-20, -40, -30, { distance: -30, speed: 1 }],
  },
  {
    what: 'rests before it is let go',
    steps: [...start, ['pointerup', 60, 104, 80]],
    seen: [-20, -40, { distance: -40, speed: 0 }],
  },
  {
    what: 'is joined by a second finger',
    steps: [
      ...start,
      ['second finger', 200, 100, 40],
      ['pointermove', 0, 104, 50],
      ['pointerup', 0, 104, 60],
    ],
    seen: [-20, -40, 'cancelled'],
  },
  {
    what: 'is taken over by the phone',
    steps: [...start, ['pointercancel', 0, 0, 40]],
    seen: [-20, -40, 'cancelled'],
  },
  {
    what: 'first goes down',
    steps: [
      ['pointerdown', 100, 100, 0],
      ['pointermove', 104, 112, 10],
      ['pointermove', 180, 112, 20],
      ['pointerup', 180, 112, 30],
    ],
    seen: [],
  },
])('a drag that $what: $seen', ({ steps, seen }) => {
  const log: unknown[] = [];
  render(<Card log={log} />);
  send(page.getByText('Card').element(), steps);
  expect(log).toEqual(seen);
});
