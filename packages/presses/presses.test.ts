/*
 * Presses one button in a browser page and checks what is told of it: which hand made a click,
 * whether a tap completes a double tap, and when a press is over. Input comes from helpers of the
 * test folder or from events built here. The map of presses lives as long as the module, so a
 * press left behind would be met by the next test.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { finger, middleOf, mouse, pressByReader, pressWithoutSize } from '../../test/browser/finger';
import { playHabit } from '../../test/browser/playHabit';
import { pressAsInSafari } from '../../test/inside/habits/safari';
import { followPress, type Hand, handOf, isSecondTap, untilReleased } from './index';

const button = () => page.getByRole('button').element() as HTMLElement;

beforeEach(() => {
  document.body.innerHTML = '<button style="width: 100px; height: 100px">Gate</button><p>Beside it</p>';
  return () => finger.up().catch(() => {}); // where it has been lifted already
});

test.each<{ by: string; press: () => unknown; hand: Hand | undefined; isSafari?: true }>([
  { by: 'a finger', press: () => finger.tap(button()), hand: 'finger' },
  { by: 'a finger that has no size', press: () => pressWithoutSize(button(), 'touch'), hand: 'finger' },
  { by: 'a mouse', press: () => page.getByRole('button').click(), hand: 'mouse' },
  { by: 'a screen reader that presses', press: () => pressByReader(button()), hand: undefined },
  { by: 'a screen reader that clicks', press: () => button().click(), hand: undefined },
  { by: 'a finger in Safari', press: () => finger.tap(button()), hand: 'finger', isSafari: true },
  { by: 'a mouse in Safari', press: () => page.getByRole('button').click(), hand: 'mouse', isSafari: true },
  { by: 'a pen in Safari', press: () => pressWithoutSize(button(), 'pen'), hand: 'pen', isSafari: true },
  { by: 'VoiceOver', press: () => pressWithoutSize(button(), 'touch'), hand: undefined, isSafari: true },
])(
  'a click tells that it was made by $by, also in browsers that don’t',
  async ({ press, hand, isSafari }) => {
    if (isSafari) playHabit(pressAsInSafari);
    const hands: (Hand | undefined)[] = [];
    // The copy takes only what a MouseEvent knows, so a `pointerType` that the browser gave the
    // click is lost and `handOf` has to do without it.
    button().addEventListener('click', (click) => hands.push(handOf(new MouseEvent('click', click))));
    await press();
    // A click without a hand still leaves one entry, so the empty list before the click doesn't
    // pass for `[undefined]`.
    await expect.poll(() => hands).toEqual([hand]);
  },
);

const releaseAt = (time: number, pointerType: string) =>
  Object.defineProperty(new PointerEvent('pointerup', { pointerType }), 'timeStamp', { value: time });

test.each([
  { pointerType: 'touch', later: 300, isSecond: true },
  { pointerType: 'touch', later: 450, isSecond: false },
  { pointerType: 'mouse', later: 450, isSecond: true },
  { pointerType: 'mouse', later: 550, isSecond: false },
])('$pointerType: a tap $later ms after another one is its second half: $isSecond', (given) => {
  // Both events lie at 0, 0 and have a `detail` of 0, so the gap alone decides: 450 ms is too long
  // for a finger with its 350, but not for a mouse with its 500.
  const [first, second] = [0, given.later].map((time) => releaseAt(time, given.pointerType));
  expect(first && second && isSecondTap(first, second)).toBe(given.isSecond);
});

test.each<{ end: string; act: () => unknown; isReleased?: true }>([
  { end: 'the finger is lifted', act: () => finger.up(), isReleased: true },
  { end: 'the phone takes the finger over', act: () => finger.lose() },
  { end: 'what was pressed leaves the page', act: () => button().remove() },
  { end: 'the window loses the focus', act: () => dispatchEvent(new Event('blur')) },
  { end: 'the window is hidden', act: () => document.dispatchEvent(new Event('visibilitychange')) },
  { end: 'another finger comes down as the first one', act: () => dispatchEvent(firstFinger()) },
])('a press is over once $end, and nothing waits for it any more', async ({ act, isReleased }) => {
  const ends: unknown[] = [];
  const onDown = (down: PointerEvent) => followPress(down, { onEnd: (release) => ends.push(release?.type) });
  button().addEventListener('pointerdown', onDown);
  await finger.down(middleOf(button()));
  // Has to be asked while the finger is down, since it looks at what is held at that moment.
  const isOver = untilReleased();
  expect(isOver).toBeInstanceOf(Promise);
  await act();
  await expect.poll(() => ends).toEqual([isReleased && 'pointerup']);
  // In the last case the wait starts anew for the finger with this id, and would never end without
  // its release. In the others no press has the id, and the event does nothing.
  dispatchEvent(new PointerEvent('pointerup', { pointerId: LATER })); // the one that has come later
  await isOver;
  expect(untilReleased()).toBe(undefined);
});

const LATER = 77;
/**
 * Its id differs from that of the finger held, so it is being a primary touch that ends the
 * earlier press.
 */
const firstFinger = () =>
  new PointerEvent('pointerdown', { pointerId: LATER, pointerType: 'touch', isPrimary: true });

test('what comes by itself waits for the last finger, and for the click that its release makes', async () => {
  const events: string[] = [];
  button().addEventListener('click', () => events.push('click'));
  const { x, y } = middleOf(button());
  await mouse.down({ x, y });
  const isOver = untilReleased()?.then(() => events.push('goes on'));
  await mouse.up({ x, y });
  await isOver;
  // The wait hears the click on the window before the button does, but goes on only in a timeout,
  // when the button's listener has run.
  expect(events).toEqual(['click', 'goes on']);
});

test('two fingers that pinch are both gone once both are lifted', async () => {
  button().style.touchAction = 'none'; // whatever is pinched does so by itself
  const { x, y } = middleOf(button());
  await finger.down({ x: x - 10, y }, { x: x + 10, y });
  expect(untilReleased()).toBeInstanceOf(Promise);
  await finger.up();
  await expect.poll(() => untilReleased() === undefined).toBe(true);
});

test('a finger that scrolls presses nothing, and is still there', async () => {
  const ends: string[] = [];
  document.body.style.height = '3000px';
  button().addEventListener('pointerdown', (down) => {
    followPress(down, { onEnd: (release) => ends.push(release ? 'pressed' : 'lost') });
    followPress(down, { lastsInScroll: true, onEnd: () => ends.push('lifted') });
  });
  const { x, y } = middleOf(button());
  await finger.down({ x, y });
  await finger.move({ x, y: y - 40 });
  await finger.move({ x, y: y - 45 });
  await expect.poll(() => ends).toEqual(['lost']);
  // The browser has cancelled the pointer in order to scroll. The press stays known for the
  // follower that lasts, but no longer counts as held.
  expect(untilReleased()).toBe(undefined);
  await finger.up();
  // After the cancel no `pointerup` comes; the `touchend` that leaves no touches ends the press,
  // without a release.
  await expect.poll(() => ends).toEqual(['lost', 'lifted']);
  document.body.removeAttribute('style');
});
