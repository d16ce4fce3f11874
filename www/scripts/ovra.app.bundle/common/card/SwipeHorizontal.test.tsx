/*
 * Drags a card with a simulated finger or mouse and judges the outcome by two things: where the
 * left edge of the content is, compared with its place at rest, and whether the callback has been
 * called. The callback is a mock shared by several tests, so it has to be cleared before a test
 * counts its calls. Later tests put the card inside a scrolling list and inside other gesture
 * handlers, to see which of them gets the movement.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger, middleOf, mouse } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { UxConstants } from '../../libs/UxConstants';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import { SwipeHorizontal, type SwipeHorizontalProps } from './SwipeHorizontal';

const onThreshold = vi.fn();

/**
 * The given props come after the shared callback and can replace it. The button fills the card and
 * moves with it, so its left edge tells how far the card has slid.
 */
function renderCard(props: Partial<SwipeHorizontalProps> = {}) {
  onThreshold.mockClear();
  render(
    <SwipeHorizontal onThreshold={onThreshold} {...props}>
      <button type="button" style={{ width: '100%', height: 120 }}>
        Main Gate: alarm
      </button>
    </SwipeHorizontal>,
  );
  return page.getByRole('button').element();
}

const leftEdge = (element: Element) => element.getBoundingClientRect().left;

// The first two rows pin the default threshold: 100 pixels dismiss, 99 do not. A throw in a
// direction that is not allowed counts as 0 pixels, so 120 to the right stays under the threshold
// while only the left is allowed, as does any throw with an empty list.
test.each([
  { x: -100, props: {}, isDismissed: true },
  { x: -99, props: {}, isDismissed: false },
  { x: 120, props: {}, isDismissed: false },
  { x: 120, props: { direction: ['left', 'right'] }, isDismissed: true },
  { x: -40, props: { swipeThreshold: 40 }, isDismissed: true },
  { x: -120, props: { direction: [] }, isDismissed: false },
] as const)(
  'a card with $props that is thrown by $x pixels goes: $isDismissed',
  async ({ x, props, isDismissed }) => {
    // With the timeouts faked, the wait between the release and the callback stands still until
    // the test moves it on, so the state in between can be checked.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    const card = renderCard(props);
    const rest = leftEdge(card);
    await finger.drag(card, { x, y: 0 });
    if (isDismissed) {
      expect(onThreshold).not.toHaveBeenCalled();
      expect(Math.sign(leftEdge(card) - rest)).toBe(Math.sign(x));
      vi.advanceTimersByTime(UxConstants.animation.slow);
      expect(onThreshold.mock.calls).toEqual([[]]);
    }
    // Nobody removes the card here, so it comes back to rest even after it was dismissed.
    await expect.poll(() => leftEdge(card)).toBe(rest);
    expect(onThreshold).toHaveBeenCalledTimes(isDismissed ? 1 : 0);
  },
);

test('a card stays when the phone takes the finger over', async () => {
  const card = renderCard();
  const rest = leftEdge(card);
  const { x, y } = middleOf(card);
  await finger.down({ x, y });
  await finger.move({ x: x - 60, y });
  // This is 120 pixels out, past the threshold: a release here would dismiss the card. Losing the
  // finger has to count as a cancel, not as a release.
  await finger.move({ x: x - 120, y });
  await expect.poll(() => leftEdge(card)).toBeLessThan(rest);
  await finger.lose();
  await expect.poll(() => leftEdge(card)).toBe(rest);
  expect(card.closest('[data-out]')).toBe(null);
});

test('a list of cards still scrolls, and its cards stay where they are', async () => {
  const { container } = render(
    <div style={{ height: 200, overflow: 'auto' }}>
      <SwipeHorizontal onThreshold={onThreshold}>
        <div style={{ height: 1000 }}>Main Gate: alarm</div>
      </SwipeHorizontal>
    </div>,
  );
  const list = container.firstElementChild as HTMLElement;
  const card = page.getByText('Main Gate').element();
  const rest = leftEdge(card);
  // The finger goes 80 pixels up and 30 to the left. The larger part is vertical, so the list
  // takes the movement and the card must not follow the sideways part at all.
  await finger.drag(list, { x: -30, y: -80 });
  await expect.poll(() => list.scrollTop).toBeGreaterThan(0);
  expect(leftEdge(card)).toBe(rest);
});

test('what moves the card neither taps what is on it, nor reaches what lies around it', async () => {
  const log: string[] = [];
  render(
    <div onPointerDown={() => log.push('drag')}>
      <HammerTapWrapper onSwipeRight={() => log.push('swipe')}>
        <div>
          <SwipeHorizontal direction={['right']} onThreshold={() => log.push('dismissed')}>
            <button type="button" style={{ width: '100%', height: 120 }} onClick={() => log.push('click')}>
              Main Gate: alarm
            </button>
          </SwipeHorizontal>
        </div>
      </HammerTapWrapper>
    </div>,
  );
  const card = page.getByRole('button');
  await finger.drag(card.element(), { x: 160, y: 0 });
  await expect.poll(() => log.length).toBeGreaterThan(0);
  // Each handler around or on the card would leave its own word in the log. A press that reached
  // the outer element would add "drag", the outer swipe "swipe", and the button "click".
  expect(log).toEqual(['dismissed']);
  // A plain click afterwards must get through: the drag may swallow its own click, but not the
  // next one.
  await userEvent.click(card);
  expect(log).toEqual(['dismissed', 'click']);
});

test('a mouse marks the text, and throws nothing', async () => {
  onThreshold.mockClear();
  render(
    <SwipeHorizontal onThreshold={onThreshold}>
      <p style={{ width: 300 }}>The gate was forced open at night, and nobody has closed it since then.</p>
    </SwipeHorizontal>,
  );
  const text = page.getByText('The gate').element();
  const rest = leftEdge(text);
  const { x, y } = text.getBoundingClientRect();
  // The mouse goes 250 pixels to the left, the allowed direction and far past the threshold, so
  // nothing but the kind of pointer keeps the card in place. It ends at the start of the text,
  // which is why the selection begins there.
  await mouse.down({ x: x + 250, y: y + 5 });
  await mouse.move({ x: x + 100, y: y + 5 });
  await mouse.move({ x, y: y + 5 });
  expect(leftEdge(text)).toBe(rest);
  await mouse.up({ x, y: y + 5 });
  expect(String(getSelection())).toMatch(/^The gate/);
  expect(text.closest('[data-out]')).toBe(null);
});
