/*
 * Draws an AppBar with a main button and one item, then checks the button's place for each
 * position and that both buttons take taps only while enabled.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from '../../../../../test/browser/render';
import { Icons } from '../icons/Icons';
import { AppBar } from './AppBar';
import { AppBarItem } from './AppBarItem';

test('the main button lies within the bar, at its place, and takes taps unless it is disabled', async () => {
  const [onApply, onRevert] = [vi.fn(), vi.fn()];
  const draw = (primaryPosition?: 'left' | 'center', isDisabled = false) => (
    <AppBar
      primaryIcon={Icons.checkmark}
      primaryLabel="Apply"
      primaryPosition={primaryPosition}
      primaryDisabled={isDisabled}
      onPrimaryTap={onApply}
    >
      <AppBarItem icon={Icons.restore} label="Revert" disabled={isDisabled} onTap={onRevert} />
    </AppBar>
  );
  await page.viewport(390, 600);
  const { container, redraw } = render(draw());
  const [apply, revert] = [
    page.getByRole('button', { name: 'Apply' }),
    page.getByRole('button', { name: 'Revert' }),
  ];
  // Gives the button's left edge plus 28, counted from the bar's left edge, so 44 means that the
  // button begins 16 pixels in. It also checks that the button doesn't stick out above the bar.
  const placeOf = () => {
    const [button, bar] = [apply, page.elementLocator(container)].map((it) =>
      it.element().getBoundingClientRect(),
    );
    expect(button?.top).toBeGreaterThanOrEqual(bar?.top ?? 0);
    return Math.round((button?.left ?? 0) + 28 - (bar?.left ?? 0));
  };
  const width = container.clientWidth;
  // No position was given, so this is the default, right.
  expect(placeOf()).toBe(width - 44);
  redraw(draw('left'));
  expect(placeOf()).toBe(44);
  redraw(draw('center'));
  expect(placeOf()).toBe(Math.round(width / 2));

  await apply.click();
  await revert.click();
  redraw(draw(undefined, true));
  // With force the click doesn't wait for the button to be enabled. The counts stay at the one tap
  // each from before.
  await apply.click({ force: true });
  await revert.click({ force: true });
  expect([onApply, onRevert].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});
