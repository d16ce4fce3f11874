/*
 * Taps, swipes, clicks and presses a key on a `Toggle`, and counts how often it asks its owner to
 * flip the flag. Each gesture is made on a switch that is off and on one that is on.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { dragWithMouse, finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { Toggle } from './Toggle';

const toggle = () => page.getByRole('switch', { name: 'Connection' }).element();
/** So far that it is still a swipe where the test is slow. */
const drag = (x: number) => finger.drag(toggle(), { x, y: 0 });

test.each([
  { gesture: 'a tap', make: () => finger.tap(toggle()), whenOff: 1, whenOn: 1 },
  { gesture: 'a click', make: () => userEvent.click(toggle()), whenOff: 1, whenOn: 1 },
  { gesture: 'a swipe to the right', make: () => drag(180), whenOff: 1, whenOn: 0 },
  { gesture: 'a swipe to the left', make: () => drag(-180), whenOff: 0, whenOn: 1 },
  {
    gesture: 'a swipe of the mouse, which ends in a click',
    // The click that follows must not count as well: it would make two calls when the switch is
    // off, and one when it is on.
    make: () => dragWithMouse(toggle(), { x: 20, y: 0 }),
    whenOff: 1,
    whenOn: 0,
  },
  {
    gesture: 'a key',
    make: async () => {
      await userEvent.tab();
      await userEvent.keyboard(' ');
    },
    whenOff: 1,
    whenOn: 1,
  },
])('$gesture flips the switch where it can go', async ({ make, whenOff, whenOn }) => {
  for (const [checked, times] of [
    [false, whenOff],
    [true, whenOn],
  ] as const) {
    const onToggle = vi.fn();
    // The padding is as wide as the longest swipe, so that a finger going left stays on the page.
    const { unmount } = render(
      <div style={{ paddingLeft: 180 }}>
        <Toggle label="Connection" checked={checked} onToggle={onToggle} />
      </div>,
    );
    await make();
    await expect.poll(() => onToggle.mock.calls.length).toBe(times);
    // `onToggle` only asks. Nobody changes `checked` here, so the switch has to stay as it was.
    expect(toggle()).toHaveAttribute('aria-checked', String(checked));
    // Otherwise the next round would find two switches of the same name.
    unmount();
  }
});

test('a disabled switch does nothing', async () => {
  const onToggle = vi.fn();
  render(<Toggle label="Connection" disabled onToggle={onToggle} />);
  await finger.tap(toggle());
  // The switch is off, so right is the direction that it would follow if it were enabled.
  await drag(180);
  toggle().dispatchEvent(new MouseEvent('click', { bubbles: true }));
  expect(onToggle).not.toHaveBeenCalled();
});
