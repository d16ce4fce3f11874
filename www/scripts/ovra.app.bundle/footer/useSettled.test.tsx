/*
 * Checks both ways in which `useSettled` takes a value: after a rest of 100 ms, or after 1000 ms
 * of unrest.
 */
import { expect, test } from 'vitest';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import { useSettled } from './useSettled';

const Settled = ({ value }: { value: number }) => useSettled(value, 100, 1000);

test('what changes is taken once it rests, and its latest state also when it never does', () => {
  stopClock();
  const { container, redraw } = render(<Settled value={0} />);
  passTime(100);
  const seen = new Set<string | null>();
  // A change every 50 ms never rests for 100. Value 20 is drawn 950 ms after value 1, so its timer
  // gets the 50 ms that are left and fires; 40 follows likewise.
  for (let value = 1; value <= 45; value++) {
    redraw(<Settled value={value} />);
    passTime(50);
    seen.add(container.textContent);
  }
  expect([...seen]).toEqual(['0', '20', '40']);
  passTime(50);
  expect(container.textContent).toBe('45');
});
