/*
 * Draws one MessageDialog before each test and then feeds it through the application actions, as
 * the rest of the program would. The message is not a prop, so it would outlast the component: it
 * is hidden after each test to give the next one an empty start. The tests check which buttons a
 * message gets, which callback an answer reaches, and what happens when one message follows
 * another.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import { type MessageDialogData, MessageDialogTypes } from '../../types/MessageDialog';
import { MessageDialog } from './MessageDialog';

const { OK, OK_CANCEL, YES_NO, CUSTOM } = MessageDialogTypes;
const show = (message: Omit<MessageDialogData, 'message'>, text = 'Delete the view?') =>
  ApplicationActions.showMessageDialog({ message: text, ...message });
const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();

beforeEach(() => void render(<MessageDialog />));
afterEach(() => void ApplicationActions.hideMessageDialog());

// The button that cancels comes first. A custom message needs both texts: with only the one for OK
// it falls back to a plain OK, as the last row shows.
test.each([
  { type: undefined, buttons: ['OK'] },
  { type: OK, buttons: ['OK'] },
  { type: OK_CANCEL, buttons: ['Cancel', 'OK'] },
  { type: YES_NO, buttons: ['No', 'Yes'] },
  {
    type: CUSTOM,
    customOkButtonText: 'Replace',
    customCancelButtonText: 'Keep',
    buttons: ['Keep', 'Replace'],
  },
  { type: CUSTOM, customOkButtonText: 'Replace', buttons: ['OK'] },
])('a message of type $type has the buttons $buttons', async ({ buttons, ...message }) => {
  show(message);
  await expect.element(page.getByText('Delete the view?')).toBeVisible();
  expect(
    page
      .getByRole('button')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(buttons);
});

test('an answer calls back with the data of the message, and closes it', async () => {
  const [onOK, onCancel] = [vi.fn(), vi.fn()];
  const phone = startFakePhone();
  const answers = [
    () => tap('Yes'),
    () => tap('No'),
    () => userEvent.keyboard('{Escape}'),
    () => phone.pressBack(),
  ];
  // The index of the answer is also the data of its message, so the calls tell which answer led
  // where: 0 (Yes) goes to onOK, while 1 (No), 2 (Escape) and 3 (the back button) go to onCancel.
  // The 0 also shows that falsy data is passed on.
  for (const [data, answer] of answers.entries()) {
    show({ type: YES_NO, onOK, onCancel, data });
    await expect.element(page.getByRole('dialog')).toBeVisible();
    await answer();
    await expect.poll(() => page.getByRole('dialog').query()).toBe(null);
  }
  expect([onOK.mock.calls, onCancel.mock.calls]).toEqual([[[0]], [[1], [2], [3]]]);
});

test('a message that an answer brings up stays, and one that is replaced is never answered', async () => {
  const onCancel = vi.fn();
  show({ onCancel });
  // Replaces the first message before it is answered, and its own answer shows a third one.
  // Closing the answered message must not take that new one away with it.
  show({ onOK: () => show({}, 'It is in use.') }, 'Delete it all the same?');
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByText('It is in use.')).toBeVisible();
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  await tap('OK');
  await expect.poll(() => page.getByRole('dialog').query()).toBe(null);
  expect(onCancel).not.toHaveBeenCalled();
});

test('of two choices, however long, the end can be read that tells them apart', async () => {
  const name = 'Harbour Logistics and Cold Storage Company, Northern Distribution Centre';
  const onChoose = vi.fn();
  show({ choices: [1, 2].map((site) => ({ text: `${name} ${site}`, onChoose: () => onChoose(site) })) });
  const second = page.getByRole('button', { name: `${name} 2` });
  await expect.element(second).toBeVisible();
  const { scrollWidth, clientWidth } = second.element();
  // Equal widths mean that no part of the text runs out of the button sideways. The two names
  // differ in their last character alone.
  expect(scrollWidth).toBe(clientWidth);
  await second.click();
  expect(onChoose.mock.calls).toEqual([[2]]);
});
