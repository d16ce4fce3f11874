/*
 * Drives a rendered slider with a simulated finger and with keys. Both callbacks report to one
 * spy, so the tests check the order of the calls as well as their values. The fixture fixes the
 * width, and the points to touch are computed from the same geometry.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger } from '../../../../../../test/browser/finger';
import { render } from '../../../../../../test/browser/render';
import { Slider } from './Slider';

const report = vi.fn();
// The void matters: mockClear returns the mock, and Vitest would call a function returned from
// beforeEach as a cleanup.
beforeEach(() => void report.mockClear());

/** The rail is 200 px long, so that each step is two pixels. */
const Shown = ({ value = 50, isRightToLeft = false }) => (
  <div style={{ display: 'flex', width: 248 }} dir={isRightToLeft ? 'rtl' : 'ltr'}>
    <Slider
      min={0}
      max={100}
      step={1}
      defaultValue={value}
      onUpdate={(passed) => report('passes', passed)}
      onChange={(end) => report('ends at', end)}
      showTooltip
      label="Speed"
    />
  </div>
);

const slider = () => page.getByRole('slider', { name: 'Speed' });
const expectValue = (value: number) =>
  expect.element(slider()).toHaveAttribute('aria-valuenow', String(value));

/** The place of a value on the rail, and some pixels beside it. */
function at(value: number, beside = 0) {
  // The rail starts 24 px inside the slider, (248 - 200) / 2, so value 50 lies 124 px from its
  // left edge.
  const { left, top, height } = slider().element().getBoundingClientRect();
  return { x: left + 24 + value * 2 + beside, y: top + height / 2 };
}

test('the handle follows the finger from where it was taken, and tells what it passes', async () => {
  render(<Shown />);
  // 14 px beside the centre still takes the handle. It keeps that offset: the value stays 50
  // instead of jumping to 57, and nothing is reported.
  await finger.down(at(50, 14));
  await expectValue(50);
  await finger.move(at(52, 14));
  await finger.move(at(60, 14));
  await expect.element(page.getByText('60')).toBeVisible();
  // Far beyond the rail's end, where the value stops at the maximum.
  await finger.move(at(300));
  await finger.up();
  expect(report.mock.calls).toEqual([
    ['passes', 52],
    ['passes', 60],
    ['passes', 100],
    ['ends at', 100],
  ]);
  // The tooltip is the slider's only text, and it goes when the movement ends.
  await expect.element(slider()).toHaveTextContent(/^$/);
});

// 16 px beside the handle is rail again: 8 steps of 2 px, so 58. At 8 px the handle is merely
// taken, and no callback runs.
test.each([
  { touched: 'the rail', place: 80, beside: 0, value: 80 },
  { touched: 'the track', place: 20, beside: 0, value: 20 },
  { touched: 'the rail close to the handle', place: 50, beside: 16, value: 58 },
  { touched: 'the handle itself', place: 50, beside: 8, value: 50 },
])('a tap on $touched moves the handle to $value', async ({ place, beside, value }) => {
  // Right-to-left text must not mirror the slider, as the points are still counted from the left.
  render(<Shown isRightToLeft />);
  await finger.down(at(place, beside));
  await finger.up();
  await expectValue(value);
  expect(report.mock.calls).toEqual(
    value === 50
      ? []
      : [
          ['passes', value],
          ['ends at', value],
        ],
  );
});

test('values that an owner gives back late leave the handle with the finger, others move it', async () => {
  const { redraw } = render(<Shown />);
  await finger.down(at(50));
  await finger.move(at(55));
  await finger.move(at(60));
  // The finger has already passed 55, so this is a late echo and must not pull the handle back
  // from 60.
  redraw(<Shown value={55} />);
  await expectValue(60);
  // The finger never passed 10, so this value comes from the owner and wins, until the next move.
  redraw(<Shown value={10} />);
  await expectValue(10);
  await finger.move(at(61));
  await expectValue(61);
  await finger.up();
  // With the finger up, even a value that it passed before moves the handle.
  redraw(<Shown value={55} />);
  await expectValue(55);
});

test('keys move the handle of a slider that has the focus', async () => {
  render(<Shown />);
  await userEvent.keyboard('{Tab}{ArrowRight}{PageDown}{End}{ArrowRight}');
  // PageDown takes ten steps, 51 to 41. The last ArrowRight finds the handle at the maximum and
  // ends no movement.
  expect(report.mock.calls.filter(([event]) => event === 'ends at')).toEqual([
    ['ends at', 51],
    ['ends at', 41],
    ['ends at', 100],
  ]);
});
