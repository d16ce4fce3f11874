/*
 * Sends pointer events by hand to check that the promise holds until no id is pressed, and for two
 * frames more.
 */
import { expect, test } from 'vitest';
import { untilReleased } from './untilReleased';

test('a list waits for the last finger, and for the click that its release makes', async () => {
  const events: string[] = [];
  const send = (type: string, pointerId: number) => dispatchEvent(new PointerEvent(type, { pointerId }));
  expect(untilReleased()).toBe(undefined);
  send('pointerdown', 1);
  send('pointerdown', 2);
  const isReleased = untilReleased()?.then(() => events.push('goes on'));
  send('pointerup', 1);
  await new Promise(requestAnimationFrame);
  // This empties the set and asks for two frames, so the click pushed right after comes first.
  send('pointercancel', 2);
  events.push('click');
  await isReleased;
  expect(events).toEqual(['click', 'goes on']);
  expect(untilReleased()).toBe(undefined);
});
