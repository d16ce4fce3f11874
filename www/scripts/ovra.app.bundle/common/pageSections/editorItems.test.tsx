/*
 * Drives the rows that open an editor through whole rounds: draw the row, open its dialog, act in
 * it, leave, and compare what the page was told. The helpers look the dialog up afresh by its
 * role, and one spy stands for the page's handler in all the tests. Leaving without a change is
 * tested as closely as a change, because the rows differ there: a choice of one tells its old key
 * again, while the others stay silent.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import { PageSectionMultiSelectItem } from './PageSectionMultiSelectItem';
import { PageSectionSelectItem } from './PageSectionSelectItem';
import { PageSectionSliderItem } from './PageSectionSliderItem';
import { PageSectionTextInputItem } from './PageSectionTextInputItem';

const onChange = vi.fn();
// `void` keeps the mock from being returned: Vitest takes a function returned by this hook for a
// cleanup and would call it after the test.
beforeEach(() => void onChange.mockClear());

const dialog = () => page.getByRole('dialog');
/**
 * Finds the row only while its button is the sole one on the page, so it is used before a dialog
 * is open.
 */
const open = () => page.getByRole('button').click();
const press = (name: string) => dialog().getByRole('button', { name }).click();

/** The row has closed its dialog and told the page all this. */
async function expectEnd(...told: unknown[]) {
  // The rows close the dialog and tell the page in the same handler, so once the dialog is gone,
  // the calls are complete. Without arguments this states that the page was told nothing.
  await expect.element(dialog()).not.toBeInTheDocument();
  expect(onChange.mock.calls.map(([value]) => value)).toEqual(told);
}

describe('one choice of several', () => {
  /** A number and the same digit as a text are two keys. */
  const options = [
    { key: 1, display: 'Never' },
    { key: '1', display: 'Always' },
  ];
  const draw = (value?: string | number) => (
    <PageSectionSelectItem
      name="Prevent Sleep"
      options={options}
      value={value}
      placeholder="Choose"
      onChange={onChange}
    />
  );
  const marks = () =>
    dialog()
      .getByRole('radio')
      .elements()
      .map((row) => row.getAttribute('aria-checked') === 'true');

  // Cancel hands back the current key, and the row passes on any but `undefined`. So 2, which is
  // not among the options, shows as unknown yet is told unchanged instead of being lost.
  test.each([
    { value: undefined, shown: 'Choose', marked: [false, false], cancelled: [] },
    { value: 1, shown: 'Never', marked: [true, false], cancelled: [1] },
    { value: '1', shown: 'Always', marked: [false, true], cancelled: ['1'] },
    { value: 2, shown: 'Unknown', marked: [false, false], cancelled: [2] },
  ])('$value shows as "$shown", and comes again on Cancel', async ({ value, shown, marked, cancelled }) => {
    render(draw(value));
    expect(page.getByRole('button', { name: 'Prevent Sleep' })).toHaveAccessibleDescription(shown);
    await open();
    expect(marks()).toEqual(marked);
    await press('Cancel');
    await expectEnd(...cancelled);
  });

  test('a tap on the mark chooses and closes', async () => {
    render(draw(1));
    await open();
    // Clicks near the row's upper left corner, where the mark is, instead of at its centre.
    await dialog()
      .getByRole('radio', { name: 'Always' })
      .click({ position: { x: 20, y: 20 } });
    await expectEnd('1');
  });

  test('the keys go on from the chosen option', async () => {
    render(draw(1));
    await open();
    // Keys go to whatever has the focus, so the test waits until the chosen option has it.
    await expect.element(dialog().getByRole('radio', { name: 'Never' })).toHaveFocus();
    await userEvent.keyboard('{ArrowDown}{Enter}');
    await expectEnd('1');
  });
});

describe('several choices', () => {
  const options = ['A', 'B', 'C'].map((display, key) => ({ key, display }));
  const flip = (name: string) => dialog().getByRole('checkbox', { name }).click();

  // Keys keep the order in which they were chosen: A, B, A, A gives [0], [0, 1], [1] and at last
  // [1, 0]. Unchecking the only choice still tells the page, with an empty list.
  test.each([
    { chosen: [2, 0], flipped: [], told: [2, 0] },
    { chosen: [], flipped: ['A', 'B', 'A', 'A'], told: [1, 0] },
    { chosen: [1], flipped: ['B'], told: [] },
  ])('$chosen with taps on $flipped becomes $told', async ({ chosen, flipped, told }) => {
    render(
      <PageSectionMultiSelectItem
        name="Template"
        options={options}
        selectedOptions={chosen}
        onChange={onChange}
      />,
    );
    await open();
    for (const name of flipped) await flip(name);
    await press('OK');
    // The list is one argument here, not spread: the page gets a single call that holds all the
    // keys.
    await expectEnd(told);
  });

  test('Cancel and the back button change nothing, and the next opening begins anew', async () => {
    const phone = startFakePhone();
    render(<PageSectionMultiSelectItem name="Template" options={options} onChange={onChange} />);
    // The second round also proves that the first left nothing behind: A was checked then, and has
    // to be unchecked when the dialog opens again.
    for (const leave of [() => press('Cancel'), () => phone.pressBack()]) {
      await open();
      expect(dialog().getByRole('checkbox', { name: 'A' })).not.toBeChecked();
      await flip('A');
      await leave();
      await expectEnd();
    }
  });
});

describe('a line of text', () => {
  const draw = (value: string) => (
    <PageSectionTextInputItem name="Name" type="text" value={value} placeholder="None" onChange={onChange} />
  );

  test.each([
    { typed: '{End}!', leave: () => press('OK'), told: ['Dock!'] },
    { typed: '{End}!{Enter}', leave: () => {}, told: ['Dock!'] },
    { typed: '{Control>}a{/Control}{Delete}', leave: () => press('OK'), told: [''] },
    { typed: '{End}!', leave: () => press('Cancel'), told: [] },
  ])('$typed is told as $told', async ({ typed, leave, told }) => {
    render(draw('Dock'));
    // Tab reaches the row and Enter opens it; the rest goes into the field, which takes the focus
    // by itself.
    await userEvent.keyboard(`{Tab}{Enter}${typed}`);
    await leave();
    await expectEnd(...told);
  });

  test('Cancel keeps the text that has come while the dialog was open', async () => {
    const { redraw } = render(draw('Dock'));
    await open();
    // The value becomes "Gate" behind the open dialog. Cancel has to hand back "Gate", which the
    // row finds unchanged; handing back "Dock" would count as an edit and undo the new name.
    redraw(draw('Gate'));
    await press('Cancel');
    await expectEnd();
  });

  test('there is nothing to confirm while the text is the old one', async () => {
    render(draw('Dock'));
    await open();
    const ok = dialog().getByRole('button', { name: 'OK' });
    await userEvent.keyboard('{End}!');
    expect(ok).toBeEnabled();
    // Removing the "!" brings back "Dock", so Enter has nothing to confirm and the dialog stays
    // open.
    await userEvent.keyboard('{Backspace}{Enter}');
    expect(ok).toBeDisabled();
    expect(onChange).not.toHaveBeenCalled();
  });

  test('a name that has to be there does not become blank', async () => {
    render(<PageSectionTextInputItem name="Name" type="text" value="Dock" isRequired onChange={onChange} />);
    await open();
    // Replaces the text with a single space. It differs from "Dock", so only the rule against
    // blank text holds it back.
    await userEvent.keyboard('{Control>}a{/Control} {Enter}');
    expect(dialog().getByRole('button', { name: 'OK' })).toBeDisabled();
    expect(onChange).not.toHaveBeenCalled();
  });
});

test('a number is told when it is another whole one', async () => {
  render(<PageSectionSliderItem name="Speed" value={50} step={0.5} onChange={onChange} />);
  await open();
  const slider = dialog().getByRole('slider');
  expect(slider).toHaveAttribute('aria-valuemin', '0');
  expect(slider).toHaveAttribute('aria-valuemax', '100');
  (slider.element() as HTMLElement).focus();
  // Half a step down is 49.5, which rounds to 50, the value the row already has, so nothing is
  // told.
  await userEvent.keyboard('{ArrowLeft}');
  expect(onChange).not.toHaveBeenCalled();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');
  // The steps up end at 50.5, which rounds to 51. A set is compared because the row is not redrawn
  // with the new number, so 51 may be told more than once.
  expect(new Set(onChange.mock.calls.flat())).toEqual(new Set([51]));
});
