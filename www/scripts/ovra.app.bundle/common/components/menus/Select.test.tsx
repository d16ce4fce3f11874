/*
 * Tests Select inside a Dialog, through a small owner that holds the chosen value as a form would.
 * The tests tap and type, then compare the key that was reported, where the focus went and whether
 * the field is still marked with data-focused.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../../../test/browser/render';
import { Dialog } from '../Dialog';
import { Select, type SelectProps } from './Select';

/**
 * Shared by the tests, which therefore look at its last call and not at the number of calls.
 */
const onChange = vi.fn();
/**
 * The keys 1 and '1' differ in type alone, so a Select that compared or reported them as text
 * would be caught.
 */
const selections = [
  { key: 1, display: 'Start' },
  { key: '1', display: 'End' },
  { key: 2, display: 'Duration' },
];

/**
 * Props from a test replace the defaults, but not onChange, which comes last. A test that passes a
 * value pins it: the choice is reported, yet the field goes on showing the given value.
 */
function Sort(props: Partial<SelectProps<string | number>>) {
  const [value, setValue] = useState<string | number>(1);
  return (
    <Dialog>
      <input />
      <Select
        label="Sort"
        formKey="order"
        {...{ selections, value }}
        {...props}
        onChange={(key, formKey) => {
          onChange(key, formKey);
          setValue(key);
        }}
      />
    </Dialog>
  );
}

const field = page.getByRole('button', { name: 'Sort' });
const option = (name: string) => page.getByRole('option', { name });
const isClosed = () => expect.poll(() => page.getByRole('listbox').query()).toBe(null);

test('a tap on an option reports its key, and the field keeps the focus', async () => {
  render(<Sort />);
  await field.click();
  await expect.element(option('Start')).toHaveAttribute('aria-selected', 'true');
  await option('End').click();
  await isClosed();
  expect(onChange.mock.lastCall).toEqual(['1', 'order']);
  await expect.element(field).toHaveTextContent('End');
  await expect.element(field).toHaveAttribute('data-focused');
});

test('a tap outside closes the list and does nothing else, also on a field or beside the dialog', async () => {
  render(<Sort />);
  const dialog = page.getByRole('dialog');
  const veil = dialog.element().parentElement as HTMLElement;
  // The input and the field lie beneath the open list, hence force. The veil is tapped 4 pixels
  // from its corner, beside the dialog, which has to survive this for the field to have the focus
  // afterwards.
  const tapsOutside = [
    () => page.getByRole('textbox').click({ force: true }),
    () => field.click({ force: true }),
    () => userEvent.click(veil, { position: { x: 4, y: 4 } }),
  ];
  for (const tap of tapsOutside) {
    await field.click();
    await expect.element(option('Start')).toBeVisible();
    await tap();
    await isClosed();
    await expect.element(field).toHaveFocus();
    // Unlike after a choice, the field has the focus here without the mark.
    await expect.element(field).not.toHaveAttribute('data-focused');
  }
});

test('keys reach the field, walk through the options from the chosen one, and choose', async () => {
  render(<Sort value={'1'} />);
  // The first Tab reaches the plain input, the second the field, and Enter opens the list.
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  await expect.element(option('End')).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await isClosed();
  expect(onChange.mock.lastCall).toEqual([2, 'order']);
  await expect.element(field).toHaveFocus();
});

test('a list of hundreds opens at the chosen option, and has the last one a moment later', async () => {
  // Names are matched by substring, so the full stop keeps "Camera 2." from also finding Camera
  // 20.
  const cameras = Array.from({ length: 300 }, (_, key) => ({ key, display: `Camera ${key}.` }));
  render(<Sort selections={cameras} value={200} />);
  await field.click();
  await expect.element(option('Camera 200.')).toHaveFocus();
  await expect.element(option('Camera 200.')).toBeInViewport();
  // End goes to the last option there is at that moment, so the test waits for 299 before pressing
  // it.
  await expect.element(option('Camera 299.')).toBeInTheDocument();
  await userEvent.keyboard('{End}');
  await expect.element(option('Camera 299.')).toHaveFocus();
  await expect.element(option('Camera 299.')).toBeInViewport();
});

test('a disabled select refuses to open, and one without a fitting option shows none', async () => {
  render(<Sort disabled value="none" />);
  await field.click({ force: true });
  expect(page.getByRole('listbox').query()).toBe(null);
  // The whole text is the label and a single private-use character, which leaves no room for the
  // name of an option.
  await expect.element(field).toHaveTextContent(/^Sort\p{Co}$/u);
});
