/*
 * Drives the inactivity section in a real browser and checks both what the user sees and what
 * SettingsStore holds. A test first puts a duration and a switch state into the store through
 * `show`, then works the switch, the row and the dialog by click and keyboard, and reads the
 * stored pair back through `timeout`.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { forgetRun } from '../../../../../../test/browser/forgetRun';
import { render } from '../../../../../../test/browser/render';
import SettingsActions from '../../../actions/SettingsActions';
import SettingsStore from '../../../stores/SettingsStore';
import { ActivityTimeoutSectionItem } from './ActivityTimeoutSectionItem';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = page.getByRole('spinbutton', { name: 'Time' });
const toggle = page.getByRole('switch', { name: 'Disconnect Live Streams' });
const dialog = page.getByRole('dialog');
/**
 * The duration comes first, then whether the timeout is on; the expected pairs below keep this
 * order.
 */
const timeout = () => [SettingsStore.getInactivityTimeout(), SettingsStore.getInactivityTimeoutEnabled()];

beforeEach(forgetRun);

function show(minutes: number, isOn: boolean) {
  SettingsActions.updateInactivityTimeout(minutes);
  SettingsActions.setInactivityTimeoutEnabled(isOn);
  render(<ActivityTimeoutSectionItem />);
}

test.each([
  { minutes: 0, text: '0 Minutes' },
  { minutes: 1, text: '1 Minute' },
  { minutes: 2, text: '2 Minutes' },
])('the duration reads "$text"', ({ minutes, text }) => {
  show(minutes, false);
  expect(button('Disconnect Time')).toHaveAccessibleDescription(text);
});

// Where `stored` is undefined, Enter must leave the 10 alone: the entry is refused, or it is the
// 10 that is there already. 7.9 is cut to 7, but 100.5 is refused and not cut to 100, because
// readMinutes checks the range before it truncates.
test.each([
  { typed: '5', problem: '', stored: 5 },
  { typed: '100', problem: '', stored: 100 },
  { typed: '7.9', problem: '', stored: 7 },
  { typed: '0', problem: '', stored: 0 },
  { typed: '10', problem: '', stored: undefined },
  { typed: '101', problem: '* Enter a number between 0 and 100.', stored: undefined },
  { typed: '100.5', problem: '* Enter a number between 0 and 100.', stored: undefined },
  { typed: '{Delete}', problem: '* Please enter a number.', stored: undefined },
])(
  '"$typed" in place of 10 minutes stores $stored and says "$problem"',
  async ({ typed, problem, stored }) => {
    show(10, true);
    await button('Disconnect Time').click();
    await expect.element(field).toHaveFocus();
    // Selecting all first makes the typed text replace the 10 instead of joining it, and lets
    // {Delete} empty the field.
    await userEvent.keyboard(`{Control>}a{/Control}${typed}`);
    expect(button('OK').element().ariaDisabled).toBe(stored === undefined ? 'true' : null);
    await expect.element(field).toHaveAccessibleDescription(`Minute(s) ${problem}`.trim());
    await userEvent.keyboard('{Enter}');
    // Storing 0 also switches the timeout off: 0 gives [0, false], 5 gives [5, true], and a
    // refused 101 leaves [10, true]. The ?? keeps a stored 0 from being taken for nothing stored.
    expect(timeout()).toEqual([stored ?? 10, stored !== 0]);

    // A refused entry must leave no trace: opened again, the dialog shows the stored number and no
    // problem.
    await userEvent.keyboard('{Escape}');
    await expect.element(dialog).not.toBeInTheDocument();
    await button('Disconnect Time').click();
    await expect.element(field).toHaveValue(stored ?? 10);
    expect(field).toHaveAccessibleDescription('Minute(s)');
  },
);

// Cancel takes the switch back, while Escape leaves the timeout on with 0 minutes.
test.each([
  { answer: 'a number', leave: () => userEvent.keyboard('5{Enter}'), end: [5, true] },
  { answer: 'Cancel', leave: () => button('Cancel').click(), end: [0, false] },
  { answer: 'nothing', leave: () => userEvent.keyboard('{Escape}'), end: [0, true] },
])(
  'who switches the timeout on without a duration is asked for one, and says $answer',
  async ({ leave, end }) => {
    show(0, false);
    await toggle.click();
    await expect.element(field).toHaveFocus();
    expect(button('OK')).toBeDisabled();
    await leave();
    await expect.element(dialog).not.toBeInTheDocument();
    expect(timeout()).toEqual(end);
  },
);

test('who switches it on with a duration is asked nothing', async () => {
  show(10, false);
  await toggle.click();
  expect(timeout()).toEqual([10, true]);
  expect(dialog).not.toBeInTheDocument();
});
