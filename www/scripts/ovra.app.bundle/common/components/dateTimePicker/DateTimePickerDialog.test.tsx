/*
 * Drives the whole dialog in a browser, by taps and typed keys, and checks what reaches the two
 * callbacks. Controls are found by their accessible names, so the tests also fix those names and
 * the English date formats. Apart from the recorder's case, each dialog starts at the same moment,
 * 3:07:42 PM on December 4, 2025. The callbacks are mocks that remove nothing, so the dialog stays
 * open after it has been confirmed or dismissed.
 */
import { Clock, Moment } from '@brinmoor/recordings';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { enlargeText } from '../../../../../../test/browser/enlargeText';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { render } from '../../../../../../test/browser/render';
import { setTimeZone } from '../../../../../../test/browser/setTimeZone';
import { DateTimePickerDialog, type DateTimePickerDialogProps } from './DateTimePickerDialog';

const onPick = vi.fn();
/**
 * Reduces the picked Moment to its instant, so that most expectations can be written as plain
 * dates.
 */
const onChange = ({ instant }: Moment) => onPick(instant);
const onDismiss = vi.fn();
// The mocks are shared by the tests, and their calls would otherwise add up from one test to the
// next.
beforeEach(() => void vi.clearAllMocks());

/** A Thursday. */
const start = new Date(2025, 11, 4, 15, 7, 42);
const show = (limits?: Partial<DateTimePickerDialogProps>) =>
  render(
    <DateTimePickerDialog moment={new Moment(start)} {...limits} onChange={onChange} onDismiss={onDismiss} />,
  );

/**
 * Without `exact`, a name also matches as part of a longer one: "1" would find the header's
 * "12/04/2025" too.
 */
const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();
const openTimeTab = () => page.getByRole('tab', { name: 'Time' }).click();

test('"OK" hands over what was picked, and at once what was there', async () => {
  show();
  await tap('OK');
  // The 42 seconds are still there because nothing was changed. Once a day or a time has been
  // picked, the expected dates below end at the full minute.
  expect(onPick.mock.calls).toEqual([[start]]);
  expect(onDismiss).toHaveBeenCalledOnce();
});

test('a day and a time are picked by taps', async () => {
  show();
  // The calendar opens at December and also shows the neighbouring days of November, so no change
  // of month is needed.
  await tap('November 30, 2025');
  await openTimeTab();
  for (const key of ['1', '0', '4', '5', 'Done']) await tap(key);
  await expect.element(page.getByRole('tab', { name: 'Date' })).toHaveAttribute('aria-selected', 'true');
  // Typing digits leaves the half of the day alone: 10:45 is still PM here, and this tap makes it
  // the morning.
  await tap('AM');
  await tap('OK');
  expect(onPick.mock.calls).toEqual([[new Date(2025, 10, 30, 10, 45)]]);
});

test('a day can still be read while the mouse that has picked it rests on it', async () => {
  show();
  const day = page.getByRole('button', { name: 'December 2, 2025' });
  await day.click();
  // Makes sure that the mouse still rests on the day, or the colours below would say nothing about
  // the hover style.
  expect(day.element().matches(':hover')).toBe(true);
  expect(day).toHaveStyle({ color: 'rgb(255, 255, 255)', backgroundColor: 'rgb(0, 122, 194)' });
});

test('a keyboard types the time and confirms it, but leaves a focused button its Enter', async () => {
  show();
  await tap('Hours: 03');
  // The 9 moves the entry on to the minutes, so Backspace doesn't take it away, and the 5 makes it
  // 9:05.
  await userEvent.keyboard('9{Backspace}5');
  page.getByRole('button', { name: 'AM' }).element().focus();
  await userEvent.keyboard('{Enter}');
  // Enter pressed the AM button and went no further: the minutes are still being edited.
  await expect
    .element(page.getByRole('button', { name: 'Minutes: 5' }))
    .toHaveAttribute('aria-pressed', 'true');

  page.getByRole('tab', { name: 'Time' }).element().focus();
  // The first Enter only completes the time, and the second confirms it.
  await userEvent.keyboard('{Enter}{Enter}');
  expect(onPick.mock.calls).toEqual([[new Date(2025, 11, 4, 9, 5)]]);
  expect(onDismiss).toHaveBeenCalledOnce();
});

test('Enter confirms what was typed while a field had the focus, unless that is refused', async () => {
  show({ maxDateTime: start });
  await tap('Hours: 03');
  // The second digit of the minutes completes the time, so a single Enter is enough. 3:08 PM is
  // one minute past the limit and is refused.
  await userEvent.keyboard('308{Enter}');
  expect(onPick).not.toHaveBeenCalled();
  await tap('Hours: 03');
  await userEvent.keyboard('305{Enter}');
  expect(onPick.mock.calls).toEqual([[new Date(2025, 11, 4, 15, 5)]]);
});

test('a day and a time are picked by the clock of a recorder', async () => {
  await setTimeZone('America/New_York');
  // This clock runs 5 hours and 45 minutes ahead of UTC. 20:07 UTC on December 4 is 1:52 AM on
  // December 5 by it, but 3:07 PM on December 4 in New York, so the two clocks disagree about the
  // day.
  const clock = new Clock(5.75);
  // Takes the place of the shared callback, because here the clock of the picked Moment counts as
  // well.
  const onChange = vi.fn();
  const moment = new Moment(new Date('2025-12-04T20:07:42Z'), clock);
  render(<DateTimePickerDialog moment={moment} onChange={onChange} onDismiss={onDismiss} />);
  await tap('12/05/2025');
  await tap('December 4, 2025');
  await openTimeTab();
  for (const key of ['3', '0', '5']) await tap(key);
  await tap('OK');
  // 3:05 AM on December 4 by the recorder's clock, less 5:45, is 21:20 UTC on December 3.
  expect(onChange.mock.calls).toEqual([[new Moment(new Date('2025-12-03T21:20Z'), clock, true)]]);
});

test('what lies beyond the limits is explained and cannot be confirmed', async () => {
  show({ minDateTime: new Date(2025, 11, 3, 12), maxDateTime: start });
  expect(page.getByRole('button', { name: 'December 2, 2025' }).element()).toBeDisabled();
  expect(page.getByRole('button', { name: 'December 5, 2025' }).element()).toBeDisabled();

  await tap('December 3, 2025');
  // Turns 3:07 PM into 3:07 AM, which is before noon on a day that can itself be chosen.
  await tap('AM');
  await expect.element(page.getByRole('status')).toHaveTextContent('Earliest: 12/03/2025 12:00 PM');
  // An ordinary click would wait for the button to become enabled; `force` sends it regardless.
  await page.getByRole('button', { name: 'OK' }).click({ force: true });
  expect(onPick).not.toHaveBeenCalled();
  await tap('PM');
  await tap('OK');
  expect(onPick.mock.calls).toEqual([[new Date(2025, 11, 3, 15, 7)]]);
});

test('"Cancel", a tap beside the dialog and the back button hand over nothing', async () => {
  const phone = startFakePhone();
  show();
  await tap('AM');
  await tap('Cancel');
  await userEvent.click(document.body, { position: { x: 5, y: 5 } });
  phone.pressBack();
  // One call for each of the three ways out.
  expect(onDismiss).toHaveBeenCalledTimes(3);
  expect(onPick).not.toHaveBeenCalled();
});

test.each([
  { width: 320, height: 568 },
  { width: 568, height: 320 },
  { width: 640, height: 360 },
])('nothing is cut at $width × $height', async ({ width, height }) => {
  await page.viewport(width, height);
  show();
  for (const tab of ['Date', 'Time']) {
    await page.getByRole('tab', { name: tab }).click();
    const dialog = page.getByRole('dialog').element().getBoundingClientRect();
    for (const button of page.getByRole('button').elements()) {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      const isInside =
        left >= dialog.left && right <= dialog.right && top >= dialog.top && bottom <= dialog.bottom;
      // The message names the button that sticks out.
      expect(isInside, button.ariaLabel ?? button.textContent).toBe(true);
    }
  }
});

test.each([
  { width: 320, height: 568 },
  { width: 640, height: 360 },
])('each day can be told from the others in large text at $width × $height', async ({ width, height }) => {
  await page.viewport(width, height);
  enlargeText(2);
  show();
  // Matches "December 4, 2025" but not the header's "12/04/2025", which has no comma.
  for (const day of page.getByRole('button', { name: /, 202\d$/ }).elements()) {
    const number = document.createRange();
    number.selectNodeContents(day);
    // Text that wraps yields rectangles with different lower edges, so the number of distinct
    // edges is the number of lines.
    const lines = new Set([...number.getClientRects()].map(({ bottom }) => bottom));
    const isWhole = day.scrollWidth <= day.clientWidth && day.scrollHeight <= day.clientHeight;
    expect({ lines: lines.size, isWhole }, day.textContent).toEqual({ lines: 1, isWhole: true });
  }
  const earlier = page.getByRole('button', { name: 'Earlier', exact: true }).element();
  expect(earlier.clientWidth).toBeGreaterThanOrEqual(24);
});

test('arrow keys lead from day to day', async () => {
  show();
  page.getByRole('button', { name: 'December 4, 2025' }).element().focus();
  // Up and down move by a week: from 4 to 11, 18, 17 and then 10, which Enter picks.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowLeft}{ArrowUp}{Enter}');
  await tap('OK');
  expect(onPick.mock.calls).toEqual([[new Date(2025, 11, 10, 15, 7)]]);
});
