/*
 * Takes two password inputs through typing, leaving the page and coming back, in a real browser.
 * Each test builds its own page with `showFields`, fills the fields as a form would, then hides
 * and shows the page, which is what makes `PasswordFields` drop typed text. The checks tell apart
 * what was typed, what the device came with and what is stored already.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ConfigPage } from './ConfigPage';
import { DOTS, PasswordFields } from './PasswordFields';

/** Two password fields and a name on a page that is shown. */
function showFields() {
  const container = document.createElement('div');
  container.innerHTML = `
    <label>Name<input /></label>
    <label>Password<input class="password" type="password" /></label>
    <label>Again<input class="passwordConfirm" type="password" /></label>
    <p class="passwordNotice" role="status"></p>
  `;
  document.body.append(container);
  const shown = new ConfigPage('pageUsers', container);
  onTestFinished(() => shown.end());
  shown.show();
  const onInput = vi.fn();
  return { shown, onInput, fields: new PasswordFields(shown, container, onInput) };
}

const name = page.getByLabelText('Name');
const password = page.getByLabelText('Password');
const again = page.getByLabelText('Again');
const notice = page.getByRole('status');

test.each([
  { kept: 'none yet', filled: '', hasStored: false, isConfirmed: false },
  { kept: 'the usual one', filled: 'factory', hasStored: false, isConfirmed: false },
  { kept: 'a stored one', filled: '', hasStored: true, isConfirmed: true },
])(
  'a typed password is gone from a hidden page, and missing unless there is another: $kept',
  async (known) => {
    const { shown, onInput, fields } = showFields();
    fields.fill(known.filled, known.hasStored);
    await name.fill('ines');
    await password.fill('lantern');
    await again.fill('lan');
    expect(fields.isConfirmed).toBe(false);
    // Typing has called `onInput` already. Cleared here, it can only count the call that comes
    // from emptying the fields.
    onInput.mockClear();

    shown.hide();
    shown.show();
    await expect.element(name).toHaveValue('ines');
    for (const field of [password, again]) {
      await expect.element(field).toHaveValue('');
      await expect.element(field).toHaveAttribute('placeholder', ''); // dots would stand for what was typed
    }
    expect(onInput).toHaveBeenCalled();
    await expect.element(notice).toHaveTextContent('Please type it again.');
    // Both fields are empty and so agree. With a stored password that is enough, as it simply
    // stays; without one, the form would send an empty password in place of "lantern".
    expect(fields.isConfirmed).toBe(known.isConfirmed);
    for (const field of [password, again]) await field.fill('lantern');
    await expect.element(notice).toHaveTextContent('');
    expect(fields.isConfirmed).toBe(true);
    for (const field of [password, again]) await field.fill('');
    await expect.element(password).toHaveAttribute('placeholder', known.hasStored ? DOTS : '');
  },
);

test('the usual password of a device stays in a hidden page, since nobody has typed it', () => {
  const { shown, fields } = showFields();
  fields.fill('factory', false);
  shown.hide();
  shown.show();
  // `fill` makes "factory" the default value too, so `isTyped` is false and `drop` returns before
  // it empties anything.
  expect(fields).toMatchObject({ value: 'factory', isTyped: false, isConfirmed: true });
  expect(notice.element().textContent).toBe('');
});
