/*
 * Posts messages through `ApplicationActions.setSnackbar` and watches the one bar that shows them.
 * The tests of order and timing stop the clock and move it to just before and just after a limit;
 * those of size and place measure the laid-out elements in a real viewport. The store is recycled
 * before each test, since a message left over would hold up the next test's first one.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { middleOf } from '../../../test/browser/finger';
import { render } from '../../../test/browser/render';
import { passTime, stopClock } from '../../../test/browser/stopClock';
import { awkwardTexts } from '../kit/awkwardTexts';
import ApplicationActions from './actions/ApplicationActions';
import { FloatingActionButton } from './common/buttons/FloatingActionButton';
import { Icons } from './common/icons/Icons';
import { appFlux } from './libs/appFlux';
import { Snackbar } from './Snackbar';
import type { SnackbarData } from './types/Snackbar';

beforeEach(() => appFlux.recycle('ApplicationStore'));

const post = (data: SnackbarData) => flushSync(() => ApplicationActions.setSnackbar(data));

/**
 * The live region has to exist before any message is posted, so it is looked up while still empty.
 */
function renderRegion(): Element {
  const region = render(<Snackbar />).container.querySelector('[aria-live]');
  if (!region) throw new Error('Screen readers would miss the first message.');
  return region;
}

test('messages follow one another in one bar, each for its own time, and then the bar leaves', () => {
  stopClock();
  const region = renderRegion();
  const timeoutCallback = vi.fn();
  post({ message: 'First' });
  const bar = region.firstElementChild;
  passTime(3999);
  // Posted 1 ms before the first message ends, it waits for its turn, and its 10 s count from when
  // it is shown. An empty button text gives no button.
  post({ message: 'Second', timeout: 10_000, timeoutCallback, button: { text: '', callback: vi.fn() } });
  expect(region.textContent).toBe('First');

  passTime(1);
  expect(region.textContent).toBe('Second');
  // The same element stays for the next message, so the bar doesn't leave and enter in between.
  expect(region.firstElementChild).toBe(bar);
  expect(region.querySelector('button')).toBe(null);
  passTime(9999);
  expect(timeoutCallback).not.toHaveBeenCalled();

  passTime(1);
  expect(timeoutCallback).toHaveBeenCalledOnce();
  expect(bar).toHaveAttribute('data-leaving');
  passTime(200);
  expect(region).toBeEmptyDOMElement();
  expect(vi.getTimerCount()).toBe(0);
});

test('the button ends its message once and in place of the time-out; the next message stops the bar leaving', () => {
  stopClock();
  const region = renderRegion();
  const [callback, timeoutCallback] = [vi.fn(), vi.fn()];
  post({ message: 'Permission required', timeoutCallback, button: { text: 'Enable Audio', callback } });
  // The second tap comes when the message has already ended, and must not call the callback again.
  for (const _tap of [1, 2]) flushSync(() => region.querySelector('button')?.click());

  post({ message: 'Next', timeout: 10_000 });
  // Well past the time of the first message, so a time-out that was still running would have
  // fired.
  passTime(9000);
  expect(callback).toHaveBeenCalledOnce();
  expect(timeoutCallback).not.toHaveBeenCalled();
  expect(region.textContent).toBe('Next');
  expect(region.firstElementChild).not.toHaveAttribute('data-leaving');
});

// The error comes out of the timer, yet the message is removed all the same and the next one takes
// its place.
test('a callback that fails holds up no later message', () => {
  stopClock();
  const region = renderRegion();
  post({ message: 'First', timeoutCallback: () => expect.unreachable('broken') });
  post({ message: 'Second' });
  expect(() => passTime(4000)).toThrow('broken');
  expect(region.textContent).toBe('Second');
});

test.each([
  { screen: 400, message: 'Saved.', button: 'Undo', width: 400 },
  { screen: 800, message: 'Saved.', button: 'Undo', width: 288 },
  { screen: 800, message: awkwardTexts.endless, button: awkwardTexts.long, width: 568 },
])('on $screen px the bar is $width px wide, and only its button takes taps', async (given) => {
  stopClock();
  await page.viewport(given.screen, 600);
  const region = renderRegion();
  post({ message: given.message, button: { text: given.button, callback: vi.fn() } });
  // Brings the bar to its final place, or it would be measured on its way in.
  for (const animation of document.getAnimations()) animation.finish();

  const { left, width, height = 0, bottom } = region.firstElementChild?.getBoundingClientRect() ?? {};
  // The bar is centred at the lower edge: 288 px on a screen of 800 leave (800 - 288) / 2 = 256 on
  // the left.
  expect([left, width, bottom]).toEqual([(given.screen - given.width) / 2, given.width, 600]);
  expect(height).toBeLessThan(200);
  const isHit = (element: Element) => {
    const { x, y } = middleOf(element);
    return region.contains(document.elementFromPoint(x, y));
  };
  // The text comes first and isn't hit, so a tap on it reaches the page beneath.
  expect([...region.querySelectorAll('p, button')].map(isHit)).toEqual([false, true]);
});

test('the main action of a page makes room for a message', async () => {
  renderRegion();
  render(<FloatingActionButton icon={Icons.search} label="Search" />);
  const getRoom = () => {
    const { bottom } = page.getByRole('button').element().getBoundingClientRect();
    return page.getByText('long').element().getBoundingClientRect().top - bottom;
  };
  post({ message: 'A long message. '.repeat(20) });
  // Polled, since the height of the bar is reported by a `ResizeObserver`, which runs after
  // layout.
  await expect.poll(getRoom).toBeGreaterThan(0);
});
