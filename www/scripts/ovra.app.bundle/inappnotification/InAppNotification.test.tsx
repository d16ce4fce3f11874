/*
 * Renders the card area in a browser and posts cards to it through the application's actions, with
 * a clock that moves only when a test moves it. What is shown is read back from the page, while
 * the tests of the queue's limits look into the store without rendering. They cover how long a
 * card stays, which ones may wait, what its buttons do and how a swipe ends it.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { finger } from '../../../../test/browser/finger';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import ApplicationActions from '../actions/ApplicationActions';
import { appFlux } from '../libs/appFlux';
import ApplicationStore from '../stores/ApplicationStore';
import type { InAppNotification as Notification } from '../types/InAppNotification';
import { InAppNotification } from './InAppNotification';

// Cards that an earlier test has left in the store would otherwise be shown first, and real time
// would blur limits such as 4999 against 5000.
beforeEach(() => {
  appFlux.recycle('ApplicationStore');
  stopClock();
});

/**
 * The id is also the header, so that the header tells which card is shown. The page is up to date
 * on return, and running animations are brought to their end.
 */
function post(id: string, others: Partial<Notification> = {}) {
  flushSync(() => ApplicationActions.setInAppNotification({ id, header: id, content: 'Motion', ...others }));
  for (const animation of document.getAnimations()) animation.finish();
}

/**
 * Gives undefined when no card is in the live region.
 */
const getHeader = () => document.querySelector('[aria-live] h2')?.textContent;
const isLeaving = () => document.querySelector('[data-leaving]') !== null;

/** Throws the card sideways, and waits until it slides out. */
async function swipeOut(x: number) {
  // The sign of `x` chooses the side: -150 goes left, 150 right.
  await finger.drag(page.getByRole('article').element(), { x, y: 0 });
  await expect.poll(() => document.querySelector('[data-out]'), { interval: 1 }).not.toBe(null);
}

test('a card with a time-out goes by itself, one without stays', () => {
  render(<InAppNotification />);
  post('Gate', { timeout: 5000 });
  passTime(4999);
  post('Yard');
  expect(getHeader()).toBe('Gate');
  passTime(1);
  // No timer is left, since Yard has no time-out. It takes Gate's place directly, without the
  // empty area sliding out in between.
  expect([getHeader(), isLeaving(), vi.getTimerCount()]).toEqual(['Yard', false, 0]);
});

test('a card that is renewed stays as long again, but not while another one waits', () => {
  render(<InAppNotification />);
  post('Gate', { timeout: 5000 });
  passTime(3000);
  // Renewed at 3000 ms, Gate now ends at 8000 instead of 5000, so it must still be there at 6000.
  post('Gate', { timeout: 5000 });
  passTime(3000);
  expect(getHeader()).toBe('Gate');
  post('Yard');
  passTime(3000);
  // This comes at 9000 ms. Were Gate to count anew here, it would last until 14000, but at 11000
  // Yard has to be shown.
  post('Gate', { timeout: 5000 });
  passTime(2000);
  expect(getHeader()).toBe('Yard');
});

// The 100 posts share 20 ids. Id 0 is shown from the start and is renewed in place up to content
// 80; of the others, the last five posted are left, 95 to 99.
test('of many cards, five wait behind the one that is shown: the latest of each kind', () => {
  for (let number = 0; number < 100; number++) post(`${number % 20}`, { content: `${number}` });
  const { inAppNotifications } = ApplicationStore.getState();
  expect(inAppNotifications.map(({ content }) => content)).toEqual(['80', '95', '96', '97', '98', '99']);
});

test('many cards of one topic push out none of another that waits', () => {
  post('Gate');
  post('Siren', { topic: 'siren' });
  // With Siren waiting, four places remain for 16 cameras, so the older ones of their own topic
  // give way: 12 to 15 stay.
  for (let camera = 0; camera < 16; camera++) post(`Camera ${camera}`, { topic: 'motion' });
  const { inAppNotifications } = ApplicationStore.getState();
  expect(inAppNotifications.map(({ id }) => id)).toEqual([
    'Gate',
    'Siren',
    ...[12, 13, 14, 15].map((camera) => `Camera ${camera}`),
  ]);
});

// Yard waits behind Gate, so a button that both closes and dismisses would show nothing at all if
// its second call took the next card as well.
test.each([
  { kind: 'that closes', button: { closeOnTap: true }, dismisses: false, taps: 1, shown: 'Yard' },
  { kind: 'that dismisses', button: {}, dismisses: true, taps: 1, shown: 'Yard' },
  { kind: 'that does both', button: { closeOnTap: true }, dismisses: true, taps: 1, shown: 'Yard' },
  { kind: 'that only acts', button: {}, dismisses: false, taps: 1, shown: 'Gate' },
  {
    kind: 'that is disabled',
    button: { closeOnTap: true, disabled: true },
    dismisses: true,
    taps: 0,
    shown: 'Gate',
  },
])('after a tap on a button $kind, $shown is shown', ({ button, dismisses, taps, shown }) => {
  render(<InAppNotification />);
  const onTap = vi.fn((dismiss: () => void) => dismisses && dismiss());
  post('Gate', { buttons: [{ content: 'View', onTap, ...button }] });
  post('Yard');
  flushSync(() => document.querySelector('button')?.click());
  expect(onTap).toHaveBeenCalledTimes(taps);
  expect(getHeader()).toBe(shown);
});

test('a card that is swiped away is gone at once; the next one slides up again when it ends', async () => {
  render(<InAppNotification />);
  post('Gate');
  await swipeOut(-150);
  passTime(300);
  expect(getHeader()).toBe(undefined);

  // The area has to work again after a swipe: Yard is still on the page while it leaves, and gone
  // 200 ms later.
  post('Yard', { timeout: 1000 });
  passTime(1000);
  expect([getHeader(), isLeaving()]).toEqual(['Yard', true]);
  passTime(200);
  expect(getHeader()).toBe(undefined);
});

test('a swipe does not take the next card along when its own ends meanwhile', async () => {
  render(<InAppNotification />);
  post('Gate');
  post('Yard');
  await swipeOut(150);
  // Gate is deleted while its card is still sliding out, so Yard is already the active one when
  // the swipe finishes.
  flushSync(() => ApplicationActions.deleteInAppNotification('Gate'));
  passTime(300);
  expect(getHeader()).toBe('Yard');
});
