/*
 * Tests the cover of full screen with fingers, mouse and keys over a page that is one large
 * button. The clock stands still unless `passTime` moves it, so the moments at which the way out
 * appears and goes can be checked to the millisecond. `enter` sets the scene, and its mock tells
 * whether a tap or key got through to the page.
 */
import { StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { finger } from '../../../../test/browser/finger';
import { render } from '../../../../test/browser/render';
import { passTime, stopClock } from '../../../../test/browser/stopClock';
import UiStateActions from '../actions/UiStateActions';
import { AlertDialog } from '../common/components/AlertDialog';
import { Dialog } from '../common/components/Dialog';
import { appFlux } from '../libs/appFlux';
import UiStateStore from '../stores/UiStateStore';
import { FullScreenContainer } from './FullScreenContainer';

beforeEach(() => {
  // Some tests end in full screen, and the store outlives them.
  appFlux.recycle('UiStateStore');
  stopClock();
});

const exitButton = page.getByRole('button', { name: 'Exit Fullscreen' });
/**
 * False in two cases: without a button the chain gives undefined, which isn't null, and a button
 * that is fading out still has an ancestor with `data-leaving`.
 */
const isLayerShown = () => exitButton.query()?.closest('[data-leaving]') === null;

/** A page that is one button, with the focus on it, in full screen. */
function enter() {
  const onPageClick = vi.fn();
  render(
    <StrictMode>
      <button
        type="button"
        style={{ position: 'fixed', width: '100%', height: '100%' }}
        onClick={onPageClick}
      >
        Page
      </button>
      <FullScreenContainer />
    </StrictMode>,
  );
  const pageButton = page.getByRole('button', { name: 'Page' }).element();
  pageButton.focus();
  // Drawn at once, so the cover is there before a test sends its first tap or key.
  flushSync(() => UiStateActions.setFullScreen(true));
  return { pageButton, onPageClick };
}

function waitUntilLayerIsGone() {
  // The first 4000 ms end the call for the layer, the next 300 let it fade out and leave the
  // document.
  passTime(4000);
  passTime(300);
  expect(exitButton.query()).toBe(null);
}

test('the way out shows at first and after each tap, which reaches neither the page nor the button', async () => {
  const { pageButton, onPageClick } = enter();
  passTime(3000);
  // Comes 3000 ms after the start and gives the layer its whole 4000 ms again: it is still shown
  // after 3999 more and leaves with the next one. The click is forced because the cover lies over
  // the page button.
  await userEvent.click(pageButton, { position: { x: 20, y: 20 }, force: true });
  passTime(3999);
  expect(isLayerShown()).toBe(true);
  passTime(1);
  expect(isLayerShown()).toBe(false);
  passTime(300);

  // The exit button appears under the finger, and the same tap must not press it: full screen
  // stays on.
  await finger.tap(pageButton); // just where the button will be
  await expect.poll(isLayerShown).toBe(true);
  expect(UiStateStore.getFullScreen()).toBe(true);

  passTime(1000);
  await exitButton.click();
  expect([UiStateStore.getFullScreen(), exitButton.query()]).toEqual([false, null]);
  expect(onPageClick).not.toHaveBeenCalled();
});

// Tab goes to the exit button whichever way it is pressed, since the cover handles the key itself
// and doesn't look at Shift. In the last case Enter first brings up the layer by the button for
// showing the controls, and the space at the end presses the exit.
test.each(['{Escape}', '{Tab}{Enter}', '{Enter}{Shift>}{Tab}{/Shift}{Tab} '])(
  'the keys %s leave full screen, past the page, and the focus returns',
  async (keys) => {
    const { pageButton, onPageClick } = enter();
    waitUntilLayerIsGone();
    await userEvent.keyboard(keys);
    expect(UiStateStore.getFullScreen()).toBe(false);
    expect(pageButton).toHaveFocus();
    expect(onPageClick).not.toHaveBeenCalled();
  },
);

test('Escape closes a dialog first', async () => {
  enter();
  const onRequestClose = vi.fn();
  render(<Dialog onRequestClose={onRequestClose}>Saved.</Dialog>);
  await userEvent.keyboard('{Escape}');
  expect(onRequestClose).toHaveBeenCalledOnce();
  // The dialog is the upper layer and takes the key, so the cover doesn't hear of it.
  expect(UiStateStore.getFullScreen()).toBe(true);
});

test('a dialog can be answered, with the way out shown or not', async () => {
  enter();
  const onAnswer = vi.fn();
  render(<AlertDialog onDismiss={onAnswer}>Saved.</AlertDialog>);
  // A forced click goes to whatever is on top at that place, so the mock counts it only if neither
  // the exit layer nor the bare pane covers the dialog. The mock doesn't close the dialog, which
  // is why it can be answered twice.
  const answer = () => userEvent.click(page.getByRole('button', { name: 'OK' }), { force: true });
  await answer();
  waitUntilLayerIsGone();
  await answer();
  expect(onAnswer).toHaveBeenCalledTimes(2);
});
