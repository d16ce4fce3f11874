/*
 * Draws dialogs, menus, full screen and the drawer above a small page in a browser, and checks
 * that what lies beneath is inert and that the focus moves in and comes back. `mount` draws the
 * page with the focus on its button and gives the function that redraws the same tree with other
 * layers, so a test opens, swaps and closes them by what it passes. Keys keep a layer the same
 * from one redraw to the next.
 */
import { type ReactNode, StrictMode } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import { Dialog } from '../common/components/Dialog';
import { Menu } from '../common/components/menus/Menu';
import { SimpleMenu } from '../common/components/menus/SimpleMenu';
import { Input } from '../common/inputs/Input';
import { FullScreen } from '../fullscreen/FullScreen';
import { InAppNotification } from '../inappnotification/InAppNotification';
import { NavigationDrawer } from '../navigationdrawer/NavigationDrawer';
import { Snackbar } from '../Snackbar';
import { ModalContainer } from './ModalContainer';

afterEach(() => void ApplicationActions.resetAllData());

const opener = page.getByRole('button', { name: 'Opener' });
const field = (name: string) => page.getByLabelText(name);
const isInert = (element: Element) => element.closest('[inert]') !== null;

/** A page with the focus on its button. Gives a function that draws more into it. */
function mount() {
  // In development, StrictMode runs the effects of what is newly drawn, undoes them and runs them
  // again, so a layer must also bear being opened, closed and opened at once.
  const frame = (more: ReactNode) => (
    <StrictMode>
      <button type="button">Opener</button>
      {more}
      <ModalContainer />
      <NavigationDrawer />
      <InAppNotification />
      <Snackbar />
    </StrictMode>
  );
  const { redraw } = render(frame(null));
  opener.element().focus();
  return (more: ReactNode, isDrawerShown = false) => {
    redraw(frame(more));
    // Set on each call, so that a later `show(null)` closes the drawer too.
    flushSync(() => ApplicationActions.showNavigationDrawer(isDrawerShown));
  };
}

test.each([
  { what: 'a dialog', layer: <Dialog /> },
  { what: 'a menu', layer: <Menu /> },
  { what: 'a pop-up menu', layer: <SimpleMenu /> },
  { what: 'full screen', layer: <FullScreen display /> },
  { what: 'the drawer', isDrawerShown: true },
])(
  'beneath $what the page is inert but messages are not, and the focus comes back',
  async ({ layer, isDrawerShown }) => {
    const show = mount();
    show(layer, isDrawerShown);
    await expect.poll(() => isInert(opener.element())).toBe(true);
    expect(document.activeElement).not.toBe(document.body);
    // Without a focused element the inert button stands in, and the check fails instead of passing
    // unnoticed.
    expect(isInert(document.activeElement ?? opener.element())).toBe(false);
    expect([...document.querySelectorAll('[aria-live]')].map(isInert)).toEqual([false, false]);

    show(null);
    await expect.element(opener).toHaveFocus();
  },
);

test('a field that is drawn beneath a question takes no key until that is answered', async () => {
  const show = mount();
  const onFocus = vi.fn();
  const address = <Input key="field" type="text" label="Address" autoFocus onFocus={onFocus} />;
  show([<Dialog key="question" />]);
  show([<Dialog key="question" />, address]);
  await userEvent.keyboard('a');
  expect(isInert(field('Address').element())).toBe(true);

  // With another key, one dialog closes and the next opens in a single redraw. The field must not
  // get its turn in between.
  show([<Dialog key="next question" />, address]);
  await userEvent.keyboard('b');
  expect(onFocus).not.toHaveBeenCalled();

  show([address]);
  await userEvent.keyboard('c');
  // `c` alone shows that `a` and `b` have gone elsewhere.
  expect(field('Address')).toHaveValue('c');
  expect(onFocus).toHaveBeenCalledOnce();
});

test('of stacked layers only the topmost is in reach, in whatever order they close', async () => {
  const show = mount();
  const [lower, middle, upper] = ['Lower', 'Middle', 'Upper'].map((name) => (
    <Dialog key={name}>
      <Input type="text" label={name} autoFocus />
    </Dialog>
  ));
  show([lower]);
  show([lower, middle]);
  // Full screen opens last, yet its level is the lowest: it must take neither the focus nor the
  // reach from the upper dialog.
  show([lower, middle, upper, <FullScreen key="beneath" display />]);
  expect(['Lower', 'Middle', 'Upper'].map((name) => isInert(field(name).element()))).toEqual([
    true,
    true,
    false,
  ]);

  show([lower, upper]);
  await expect.element(field('Upper')).toHaveFocus();
  // The middle dialog, where the focus was before the upper one opened, is gone, so the focus goes
  // to the layer that is now topmost.
  show([lower]);
  await expect.element(field('Lower')).toHaveFocus();
  show(null);
  await expect.element(opener).toHaveFocus();
});
