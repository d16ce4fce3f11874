import { setTimeout } from 'node:timers/promises';
import type { Locator, Page } from 'playwright';
import { withFinger } from './finger';

export type Hand = {
  by: string;
  /** Presses a control, and lets it go once `meanwhile` has come to its end. */
  press(control: Locator, meanwhile?: () => Promise<unknown>): Promise<void>;
  /** A screen reader lets go at once, before `meanwhile` begins. */
  isReader?: true;
};

const nothing = async () => {};

/** Waits until the control stands still and can be pressed. Some can't for a moment, since nobody has had the time to read them. */
async function findMiddle(control: Locator) {
  const ready = control.and(control.page().locator(':not([aria-disabled="true"], :disabled)'));
  await ready.scrollIntoViewIfNeeded();
  const { x = 0, y = 0, width = 0, height = 0 } = (await ready.boundingBox()) ?? {};
  return { x: x + width / 2, y: y + height / 2 };
}

/** The options of a page on a phone or a tablet. */
export const TOUCH_SCREEN = { deviceScaleFactor: 3, hasTouch: true, isMobile: true };

/** What a browser may take for a double tap: so many milliseconds and pixels between two taps. */
const DOUBLE_TAP = { gap: 500, distance: 100 };

/** Whatever clicks on a page taps it from now on, as a finger does. Locators click by their frame. */
export function clickByTaps(page: Page): void {
  const frame = page.mainFrame();
  let last = { x: 0, y: 0, isOver: Promise.resolve() };
  frame.click = async (selector, options) => {
    const { x, y } = await findMiddle(frame.locator(selector));
    if (Math.hypot(x - last.x, y - last.y) < DOUBLE_TAP.distance) await last.isOver;
    await frame.tap(selector, options);
    last = { x, y, isOver: setTimeout(DOUBLE_TAP.gap) };
  };
}

export const pressWithFinger: Hand['press'] = (control, meanwhile = nothing) =>
  withFinger(control.page(), async (touch) => {
    await touch('touchStart', await findMiddle(control));
    await meanwhile();
    await touch('touchEnd');
  });

/** @param force 0.5 for a hand; some screen readers press as a mouse would, but without any */
const pointer = (pointerType: 'mouse' | 'pen', force: 0.5 | 0) =>
  async function press(control: Locator, meanwhile = nothing) {
    const page = control.page();
    const place = { ...(await findMiddle(control)), pointerType, force };
    const devTools = await page.context().newCDPSession(page);
    const send = (type: 'mousePressed' | 'mouseReleased') =>
      devTools.send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount: 1 });
    await send('mousePressed');
    await meanwhile();
    await send('mouseReleased');
    await devTools.detach();
  };

const key = (name: 'Space' | 'Enter') =>
  async function press(control: Locator, meanwhile = nothing) {
    const { keyboard } = control.page();
    await findMiddle(control);
    await control.focus();
    await keyboard.down(name);
    await meanwhile();
    await keyboard.up(name);
  };

export const pressEnter = key('Enter');

const pressByReader = pointer('mouse', 0);

/** All that people press with. */
export const HANDS: readonly Hand[] = [
  { by: 'a finger', press: pressWithFinger },
  { by: 'a pen', press: pointer('pen', 0.5) },
  { by: 'a mouse', press: pointer('mouse', 0.5) },
  { by: 'the space bar', press: key('Space') },
  { by: 'the enter key', press: pressEnter },
  {
    by: 'a screen reader that presses',
    isReader: true,
    async press(control, meanwhile = nothing) {
      await pressByReader(control);
      await meanwhile();
    },
  },
  {
    by: 'a screen reader that clicks',
    isReader: true,
    async press(control, meanwhile = nothing) {
      await findMiddle(control);
      await control.evaluate((element: { click(): void }) => element.click());
      await meanwhile();
    },
  },
];

/** Puts another window in front of the page's, or takes it away. */
export const setHidden = (page: Page, isHidden: boolean): Promise<void> =>
  page.evaluate(`{
    Object.defineProperty(document, 'hidden', { configurable: true, value: ${isHidden} });
    document.dispatchEvent(new Event('visibilitychange'));
  }`);
