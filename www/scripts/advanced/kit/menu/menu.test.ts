/*
 * Drives menus in a real browser with real pointer and key events, through `offerMenu` on a button
 * or through `showMenu` directly. Results are read from the page and from callbacks: how many
 * lists stand in the document, which element has the focus, what the entries and `onHidden` were
 * told. The code that draws menus arrives by an `import()` and entries may be promises, so a test
 * waits for an entry before it looks at places or counts.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { publish } from '../../core/bus';
import { mode } from '../../core/types';
import { onClickBesideMenu } from './clicksBeside';
import type { MenuEntries, MenuOptions } from './entries';
import { offerMenu } from './offerMenu';
import { showMenu } from './showMenu';

// The window's size matters to the places below: the point 999, 699 is its last pixel at the lower
// right.
beforeEach(() => page.viewport(1000, 700));

/** A button in the middle of the window, which offers a menu and is focused. */
function place(build: () => MenuEntries = () => [], options?: MenuOptions): HTMLElement {
  // Covers 300 to 400 across and 200 to 300 down. The tests that compare coordinates count on
  // these numbers.
  const button = document.createElement('button');
  button.textContent = 'Panel';
  button.style.cssText = 'position: fixed; left: 300px; top: 200px; width: 100px; height: 100px';
  document.body.append(button);
  const over = new AbortController();
  offerMenu(button, build, options, over.signal);
  // A menu remembers the focused element when it opens and gives the focus back on closing, so the
  // button must have it beforehand.
  button.focus();
  onTestFinished(() => {
    // Aborting also closes a menu that `offerMenu` has opened, since it listens to this signal.
    over.abort();
    button.remove();
  });
  return button;
}

/**
 * Without `exact`, "Live" would also match "Live at the mill". Entries with a check mark have
 * another role and are not found here.
 */
const entry = (name: string) => page.getByRole('menuitem', { name, exact: true });
const menus = () => document.querySelectorAll('[role=menu]').length;

test('a menu is made anew for each opening, and what is chosen finds the page as it was', async () => {
  const chosen: string[] = [];
  let isOn = false;
  const panel = place(() => [
    { text: 'Zoom', disabled: true, onChoose: () => chosen.push('zoom') },
    'separator',
    {
      text: 'Digital PTZ',
      checked: isOn,
      onChoose: () => {
        isOn = !isOn;
        chosen.push(`${isOn}, ${menus()} menus, ${document.activeElement === panel}`);
      },
    },
  ]);
  // Equal markup afterwards proves that closing has taken away the layer with all its lists.
  const before = document.body.innerHTML;
  // The first choice turns `isOn` to true, and only a list built anew can show that in the second
  // round.
  for (const checked of [false, true]) {
    await page.getByText('Panel').click({ button: 'right' });
    // `force` skips the wait for an enabled element, which `aria-disabled` would keep going. The
    // click must leave the menu open, or the next line finds no entry.
    await entry('Zoom').click({ force: true });
    await page.getByRole('menuitemcheckbox', { name: 'Digital PTZ', checked }).click();
    expect(document.body.innerHTML).toBe(before);
  }
  expect(chosen).toEqual(['true, 0 menus, true', 'false, 0 menus, true']);
});

/** A menu of three levels that notes which of its entries are pointed at. */
function createThreeLevels() {
  const pointed = new Set<string>();
  const onChoose = vi.fn();
  const note = (text: string) => ({
    text,
    // A `Set` keeps the order of insertion, so the names come out from the outermost entry to the
    // innermost.
    onPoint: (isPointed: boolean) => void (isPointed ? pointed.add(text) : pointed.delete(text)),
  });
  const times = [{ ...note('Live'), onChoose }, { ...note('Last hour') }];
  const layout = [
    { ...note('Depot'), entries: times },
    { ...note('Mill'), entries: [note('Live at the mill')] },
  ];
  const build = (): MenuEntries => [note('Zoom'), { ...note('Quick Replay'), entries: layout }];
  return { build, onChoose, pointedNow: () => [...pointed] };
}

test('the keyboard leads through three levels', async () => {
  const { build, onChoose, pointedNow } = createThreeLevels();
  const panel = place(build);
  // An event made without a `button` has 0 there, not 2, so `offerMenu` takes it for the menu key
  // and the first entry gets the focus.
  panel.dispatchEvent(
    new PointerEvent('contextmenu', { bubbles: true, cancelable: true, clientX: 310, clientY: 210 }),
  );
  await expect.element(entry('Zoom')).toHaveFocus();

  // From "Zoom", up wraps round to "Quick Replay" and right enters its list at "Depot". The letter
  // m leads to "Mill", right opens its list and left closes it again. Up then reaches "Depot", and
  // right ends on "Live".
  await userEvent.keyboard('{ArrowUp}{ArrowRight}m{ArrowRight}{ArrowLeft}{ArrowUp}{ArrowRight}');
  expect(pointedNow()).toEqual(['Quick Replay', 'Depot', 'Live']);
  await userEvent.keyboard('{Enter}');

  expect(onChoose).toHaveBeenCalledOnce();
  expect(pointedNow()).toEqual([]);
  expect(document.activeElement).toBe(panel);
});

test('the mouse opens what lies beside an entry, and leaves the menu to close it where that is wanted', async () => {
  const { build, pointedNow } = createThreeLevels();
  const onHidden = vi.fn();
  place(build, { hidesOnLeave: true, onHidden });
  await page.getByText('Panel').click({ button: 'right' });
  // The list beside an entry opens only after the pointer has rested there. The next `hover` waits
  // until its entry exists, so no pause is written here.
  await entry('Quick Replay').hover();
  await entry('Mill').hover();
  await entry('Live at the mill').hover();
  expect(pointedNow()).toEqual(['Quick Replay', 'Mill', 'Live at the mill']);
  await entry('Depot').hover();
  await entry('Last hour').hover();
  // The first list, that of "Quick Replay" and that of "Depot". A fourth would mean that the one
  // beside "Mill" had stayed.
  expect(menus()).toBe(3);

  // This is the point 301, 201, while the menu was asked for at 350, 250: 49 pixels away both
  // ways, beyond the reach of 16. `force` is needed because the menu's layer covers the button.
  await page.getByText('Panel').hover({ position: { x: 1, y: 1 }, force: true });
  expect([menus(), onHidden.mock.calls.length, pointedNow()]).toEqual([0, 1, []]);
});

test('a click beside a menu closes it, tells its place and does nothing else', async () => {
  const panel = place(() => [{ text: 'Zoom' }]);
  const onClick = vi.fn();
  panel.addEventListener('click', onClick);
  const clicks: number[][] = [];
  // Counting the menus inside the listener shows that it hears of the click while the menu is
  // still open.
  onClickBesideMenu(({ clientX, clientY }) => clicks.push([clientX, clientY, menus()]));

  showMenu([{ text: 'Log out' }], panel);
  await expect.element(entry('Log out')).toBeVisible();
  const { left, top } =
    document.querySelector('[role=menu]')?.getBoundingClientRect() ?? panel.getBoundingClientRect();
  // Directly below the button: its left edge at 300, and its top at 200 plus its height of 100.
  expect([left, top]).toEqual([300, 300]);
  // 20 and 30 pixels into the button give the 320, 230 expected below.
  await page.getByText('Panel').click({ position: { x: 20, y: 30 }, force: true });

  expect(clicks).toEqual([[320, 230, 1]]);
  expect(menus()).toBe(0);
  expect(onClick).not.toHaveBeenCalled();
});

test('Escape, another menu or its owner closes a menu, and each is told once', async () => {
  const onHidden = vi.fn();
  const panel = place();
  showMenu([{ text: 'One' }], panel, { onHidden });
  await expect.element(entry('One')).toBeVisible();
  const close = showMenu([{ text: 'Two' }], { x: 999, y: 699 }, { onHidden });
  await expect.element(entry('Two')).toBeVisible();
  expect(onHidden).toHaveBeenCalledTimes(1);
  expect(document.querySelector('[role=menu]')?.getBoundingClientRect().right).toBeLessThanOrEqual(999);
  close();
  // The second call must not tell `onHidden` again: the count stays at one for "One" and one for
  // "Two".
  close();
  expect(onHidden).toHaveBeenCalledTimes(2);

  showMenu([{ text: 'Three' }], panel, { onHidden });
  await expect.element(entry('Three')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  // Closed in the same breath, before it could be drawn, and yet told as hidden. That makes four
  // with "Three", which Escape has ended.
  showMenu([{ text: 'Four' }], panel, { onHidden })();
  expect([menus(), onHidden.mock.calls.length]).toEqual([0, 4]);
});

test('of several menus that are still to come, the last one opens, and none over another mode', async () => {
  const hidden: string[] = [];
  const ask = (text: string, options?: MenuOptions) => {
    let build = () => {};
    const entries = new Promise<MenuEntries>((resolve) => {
      // The promise runs its function at once, so `build` is already the real one when `ask`
      // returns it.
      build = () => resolve([{ text }]);
    });
    showMenu(entries, { x: 300, y: 200 }, { ...options, onHidden: () => hidden.push(text) });
    return build;
  };
  const [one, two] = [ask('One'), ask('Two')];
  two();
  await expect.element(entry('Two')).toBeVisible();
  // "One" was withdrawn when "Two" was asked for, so its late entries must open nothing.
  one();
  // Asking for this one closes "Two", although its own entries are still to come.
  const lasting = ask('Logout', { outlivesMode: true });
  publish('modeChange', mode.live);
  lasting();
  await expect.element(entry('Logout')).toBeVisible();
  expect(hidden).toEqual(['One', 'Two']);

  const three = ask('Three');
  publish('modeChange', mode.configuration);
  // The change of mode has already withdrawn "Three", which is told as hidden without ever having
  // been seen.
  three();
  expect(hidden).toEqual(['One', 'Two', 'Logout', 'Three']);
  showMenu([{ text: 'Four' }], { x: 300, y: 200 });
  await expect.element(entry('Four')).toBeVisible();
  publish('modeChange', mode.live);
  expect(menus()).toBe(0);
});
