/*
 * Opens the slider dialog under an owner that keeps the value in state, and follows a change from
 * key to callback to the label drawn anew, then closes the dialog from outside.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../../../test/browser/render';
import { PageSectionSliderDialog } from './PageSectionSliderDialog';

const onChange = vi.fn();
const onDismiss = vi.fn();
beforeEach(() => void vi.clearAllMocks());

function Owner() {
  const [speed, setSpeed] = useState(50);
  return (
    <PageSectionSliderDialog
      header="Speed"
      label={`${speed}%`}
      value={speed}
      onChange={(next) => {
        onChange(next);
        setSpeed(next);
      }}
      onDismiss={onDismiss}
    />
  );
}

test('the dialog offers 0 to 100 and sets each value at once, until a tap beside it', async () => {
  render(<Owner />);
  // The slider has the focus as soon as the dialog opens, so the keys below need no Tab first.
  await expect.element(page.getByRole('slider', { name: 'Speed' })).toHaveFocus();
  await userEvent.keyboard('{ArrowLeft}');
  await expect.element(page.getByText('49%')).toBeVisible();
  await userEvent.keyboard('{End}');
  await expect.element(page.getByText('100%')).toBeVisible();
  // Each key reports twice, because the dialog passes the same callback for values passed and for
  // the value at the end.
  expect(onChange.mock.calls).toEqual([[49], [49], [100], [100]]);

  // Changing the value must not close the dialog.
  expect(onDismiss).not.toHaveBeenCalled();
  await userEvent.click(document.body, { position: { x: 5, y: 5 } });
  expect(onDismiss).toHaveBeenCalledOnce();
});
