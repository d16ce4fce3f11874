/*
 * Operates a DropdownMenu in a real browser by mouse, finger, keyboard and the back button of a
 * fake phone. Spies on the elements around the menu show which taps get past it, isLayerOpen shows
 * whether its layer comes and goes with it, and the last test measures where the panel lies in a
 * small window.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../../test/browser/fakePhone';
import { finger } from '../../../../../../test/browser/finger';
import { render } from '../../../../../../test/browser/render';
import { isLayerOpen } from '../../../modals/openLayers';
import { TextButton } from '../../buttons/TextButton';
import { HammerTapWrapper } from '../../gestures/HammerTapWrapper';
import { Dialog } from '../Dialog';
import { DropdownMenu } from './DropdownMenu';
import { MenuItem } from './MenuItem';

/**
 * Locators look the element up at each use, so they can stand here before anything is rendered.
 */
const trigger = page.getByRole('button', { name: 'Bypass' });
const menu = page.getByRole('menu');
/**
 * Polls, because the menu may leave the page a moment after the tap or key that closes it.
 */
const isClosed = () => expect.poll(() => menu.query()).toBe(null);

test('a tap opens the menu and the next one closes it, wherever it lands, and reaches nothing else', async () => {
  const [onRow, onOther] = [vi.fn(), vi.fn()];
  render(
    <>
      <HammerTapWrapper onTap={onRow}>
        {/* biome-ignore lint/a11y: a row as plain as can be */}
        <div onClick={onRow}>
          <DropdownMenu button={<TextButton>Bypass</TextButton>}>
            <MenuItem>1 hour</MenuItem>
          </DropdownMenu>
        </div>
      </HammerTapWrapper>
      <HammerTapWrapper onTap={onOther}>
        <p>Other</p>
      </HammerTapWrapper>
    </>,
  );
  const other = page.getByText('Other');
  const taps = [() => trigger.click(), () => finger.tap(trigger.element())];
  // Four ways to close: mouse and finger, on the other text and on the trigger. A tap on the
  // trigger must not close the menu and open it again. With force, the click goes to the element's
  // place even though something lies over it.
  const tapsOutside = [other, trigger].flatMap((covered) => [
    () => covered.click({ force: true }),
    () => finger.tap(covered.element()),
  ]);
  for (const openMenu of taps) {
    for (const close of tapsOutside) {
      await openMenu();
      await expect.element(menu).toBeVisible();
      await close();
      await isClosed();
    }
  }
  // Counted after all eight rounds, so the taps that open the menu must not reach the row either.
  expect([onRow, onOther].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
});

test('a row does its work, then the menu closes; the back button and Escape close it too', async () => {
  const phone = startFakePhone();
  const onTap = vi.fn();
  render(
    <DropdownMenu button={<TextButton>Bypass</TextButton>}>
      <MenuItem onTap={onTap}>10 minutes</MenuItem>
      <MenuItem onTap={onTap}>1 hour</MenuItem>
    </DropdownMenu>,
  );
  // Enter opens the menu with the focus on its first row, so one ArrowDown leads to the second, "1
  // hour".
  await userEvent.keyboard('{Tab}{Enter}{ArrowDown}{Enter}');
  await isClosed();
  expect(onTap.mock.calls[0]?.[0].target.textContent).toBe('1 hour');
  await expect.element(trigger).toHaveFocus();

  for (const close of [() => phone.pressBack(), () => userEvent.keyboard('{Escape}')]) {
    await trigger.click();
    expect(isLayerOpen()).toBe(true);
    await close();
    await isClosed();
    expect(isLayerOpen()).toBe(false);
  }
  // The one call is from the keyboard round above: closing by the back button or Escape chooses
  // nothing.
  expect(onTap).toHaveBeenCalledTimes(1);
});

test('a disabled menu stays closed, and leaves the tap to what is around it', async () => {
  const onRow = vi.fn();
  render(
    // biome-ignore lint/a11y: a row as plain as can be
    <div onClick={onRow}>
      <DropdownMenu disabled button={<TextButton>Bypass</TextButton>}>
        <MenuItem>1 hour</MenuItem>
      </DropdownMenu>
    </div>,
  );
  // The component marks its button aria-disabled, and force keeps the click from waiting for it to
  // be enabled. The click handler returns before stopPropagation, so the row hears the click.
  await trigger.click({ force: true });
  expect(onRow).toHaveBeenCalledTimes(1);
  expect(menu.query()).toBe(null);
});

test.each([
  { place: 'the upper left corner', style: { top: 0, left: 0 } },
  { place: 'the lower right corner', style: { bottom: 0, right: 0 } },
  { place: 'the lower left corner of a dialog', style: { bottom: 0, left: 0 }, Around: Dialog },
])('a menu in $place stays inside the window, and above all else', async ({ style, Around = 'div' }) => {
  await page.viewport(320, 480);
  // Twenty rows this long can't fit into a height of 480, so the panel has to shrink and scroll in
  // each of the places.
  const texts = Array.from({ length: 20 }, (_, hours) => `For ${hours} hours, or until the door is closed`);
  render(
    <Around>
      <div style={{ position: 'fixed', ...style }}>
        <DropdownMenu button={<TextButton>Bypass</TextButton>}>
          {texts.map((text) => (
            <MenuItem key={text}>{text}</MenuItem>
          ))}
        </DropdownMenu>
      </div>
    </Around>,
  );
  await trigger.click();
  // Climbs three elements from the rows to the panel, which depends on how Menu and Scrollbars
  // nest their elements.
  const panel = menu.element().parentElement?.parentElement?.parentElement as HTMLElement;
  await expect.poll(() => panel.getBoundingClientRect().height).toBeLessThan(480);
  const { left, top, right, bottom } = panel.getBoundingClientRect();
  // The smallest of the distances to the four edges of the window; below 0, the panel would stick
  // out.
  expect(Math.min(left, top, 320 - right, 480 - bottom)).toBeGreaterThanOrEqual(0);
  // Without force, this click succeeds only if the last row can be scrolled into view and nothing
  // covers it.
  await page.getByRole('menuitem').last().click();
});
