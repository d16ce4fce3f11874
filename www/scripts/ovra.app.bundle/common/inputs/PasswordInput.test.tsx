/*
 * Enters, fills and leaves a `PasswordInput`, and compares what the field shows with what its
 * owner is told. `enter` makes one such visit for each row of the table; the last test fills the
 * field without any key.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { PasswordInput } from './PasswordInput';

const field = () => page.getByLabelText('Password').element() as HTMLInputElement;

/** Enters the field, types and leaves it, and gives all that the owner was told. */
async function enter(stored: string, typed: string) {
  const told: string[][] = [];
  const tell = (event: string) => (text: string) => void told.push([event, text]);
  render(
    <PasswordInput
      label="Password"
      value={stored}
      onFocus={tell('focus')}
      onChange={tell('change')}
      onBlur={tell('blur')}
    />,
  );
  // Read before the click, since entering the field takes the mask away.
  const shownAtFirst = field().value;
  await userEvent.click(field());
  const shownInFocus = field().value;
  if (typed) await userEvent.keyboard(typed);
  await userEvent.tab();
  return { shown: [shownAtFirst, shownInFocus, field().value], told };
}

// `shown` is the field before, during and after the visit. With nothing typed, `typed || value`
// gives "secret" on leaving, so the owner is told the stored password and not an empty text.
test.each([
  {
    name: 'a stored password comes back when nothing is typed',
    stored: 'secret',
    typed: '',
    shown: ['******', '', 'secret'],
    told: [
      ['focus', ''],
      ['blur', 'secret'],
    ],
  },
  {
    name: 'a new password takes the place of the stored one',
    stored: 'secret',
    typed: 'new',
    shown: ['******', '', 'new'],
    told: [
      ['focus', ''],
      ['change', 'n'],
      ['change', 'ne'],
      ['change', 'new'],
      ['blur', 'new'],
    ],
  },
  {
    name: 'where none is stored, there is none to come back',
    stored: '',
    typed: '',
    shown: ['', '', ''],
    told: [
      ['focus', ''],
      ['blur', ''],
    ],
  },
])('$name', async ({ stored, typed, shown, told }) => {
  expect(await enter(stored, typed)).toEqual({ shown, told });
});

test('a password manager can fill the field without a key', () => {
  const onChange = vi.fn();
  render(<PasswordInput label="Password" value="old" formKey="password" onChange={onChange} />);
  // React keeps track of what is assigned to the element's own `value`, and would take the event
  // below for no change. The setter of the prototype goes past that, so `onChange` is called.
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  field().focus();
  setValue?.call(field(), 'filled in');
  field().dispatchEvent(new Event('input', { bubbles: true }));
  field().blur();
  expect(onChange.mock.calls).toEqual([['filled in', 'password']]);
  expect(field().value).toBe('filled in');
});
