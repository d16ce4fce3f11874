/*
 * Types into a `NumberInput` whose owner keeps a number, and sends it single key events to see
 * which of them it holds back.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { NumberInput } from './NumberInput';

/** Keeps numbers, as most pages do. */
function Owner() {
  const [number, setNumber] = useState(0);
  return (
    <NumberInput
      label="Factor"
      min={0}
      max={10}
      units="x"
      value={number}
      onChange={(text) => setNumber(Number.parseFloat(text))}
    />
  );
}

test('digits after zeros can be typed though the owner keeps a number', async () => {
  render(<Owner />);
  const field = page.getByRole('spinbutton', { name: 'Factor' });
  await userEvent.click(field);
  // At "1.0" the owner answers with 1. Writing that back as "1" would lose the zero before the 5
  // comes.
  await userEvent.keyboard('{Control>}a{/Control}1.05');
  expect(field).toHaveValue(1.05);
});

test.each([
  ...['5', '.', ',', 'Backspace', 'ArrowUp', 'Home', 'Tab', 'Escape', 'Unidentified'].map((key) => ({
    key,
    passes: true,
  })),
  ...['-', 'e', 'Enter'].map((key) => ({ key, passes: false })),
  { key: 'c', ctrlKey: true, passes: true },
  { key: 'v', metaKey: true, passes: true },
])('the key $key passes: $passes', ({ passes, ...key }) => {
  const { container } = render(<NumberInput min={0} max={10} units="minutes" />);
  // It has to bubble to reach React's listener at the root, and to be cancelable, or
  // `preventDefault` would leave no trace in `defaultPrevented`.
  const event = new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true });
  container.querySelector('input')?.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(!passes);
});
