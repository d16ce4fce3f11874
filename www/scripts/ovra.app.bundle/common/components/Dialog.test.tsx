/*
 * Tests the dialog in a real browser, since focus, bubbling, scrolling and accessible names depend
 * on one. A dialog does not close by itself but calls onRequestClose, so some tests pass a mock
 * and the dialog stays open, while others use a small owner component that keeps the state and
 * really closes it. Requests come from Escape, from the back button of a fake phone and from
 * clicks on the veil around the box. The order in which dialogs open matters to several tests, as
 * the topmost one is to answer first.
 */
import { type ReactNode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import { ModalContainer } from '../../modals/ModalContainer';
import { isLayerOpen } from '../../modals/openLayers';
import { HammerTapWrapper } from '../gestures/HammerTapWrapper';
import { Dialog, type DialogProps } from './Dialog';
import { SimpleMenu } from './menus/SimpleMenu';
import { SimpleMenuItem } from './menus/SimpleMenuItem';

/** Opens by its button, and closes when the dialog asks for it. */
function Opener({ children, ...dialog }: DialogProps & { children?: ReactNode }) {
  // The dialog's own props are spread first, so this state and this close function win over
  // whatever a test passes.
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Open {dialog.title}
      </button>
      <Dialog {...dialog} isOpen={isOpen} onRequestClose={close}>
        {children}
      </Dialog>
    </>
  );
}

const open = (name: string) => page.getByRole('button', { name: `Open ${name}` }).click();
const dialog = (name: string) => page.getByRole('dialog', { name });

test('the back button and Escape ask only the topmost dialog to close', async () => {
  const phone = startFakePhone();
  const [first, second, hidden] = [vi.fn(), vi.fn(), vi.fn()];
  const { redraw } = render(
    <>
      <Dialog onRequestClose={first} />
      <Dialog onRequestClose={hidden} isOpen={false} />
    </>,
  );
  // The second dialog is added in a later drawing, so it opens after the first and lies on top.
  // The hidden one draws nothing and must not count as a layer, wherever it stands.
  redraw(
    <>
      <Dialog onRequestClose={first} />
      <Dialog onRequestClose={hidden} isOpen={false} />
      <Dialog onRequestClose={second} />
    </>,
  );

  await userEvent.keyboard('{Escape}');
  expect([first, second, hidden].map(({ mock }) => mock.calls.length)).toEqual([0, 1, 0]);
  phone.pressBack();
  // The mock does not remove the dialog, so the second one is still on top and is asked again: one
  // call from Escape, one from the back button.
  expect([first, second, hidden].map(({ mock }) => mock.calls.length)).toEqual([0, 2, 0]);

  redraw(null);
  phone.pressBack();
  expect(first).not.toHaveBeenCalled();
});

test('who listens to the back button first still learns of the dialog that the press closes', async () => {
  const phone = startFakePhone();
  const heard: boolean[] = [];
  const listen = () => heard.push(isLayerOpen());
  // Listeners on the same target run in the order they were added, and this one is there before
  // the dialog opens. It must still find the layer open during the press that closes it, hence
  // false, true, false for the presses before, during and after.
  document.addEventListener('backbutton', listen);
  render(<Opener title="System" />);

  phone.pressBack();
  await open('System');
  phone.pressBack();
  // The third press has to wait until the dialog is gone, or it would be heard as a second one
  // with a layer open.
  await expect.poll(() => dialog('System').query()).toBe(null);
  phone.pressBack();
  document.removeEventListener('backbutton', listen);
  expect(heard).toEqual([false, true, false]);
});

test('a tap outside asks to close, one inside does not, nor a press that only ends outside', async () => {
  const onRequestClose = vi.fn();
  render(
    <Dialog title="System" onRequestClose={onRequestClose}>
      Text
    </Dialog>,
  );
  const box = dialog('System').element();
  const veil = box.parentElement as HTMLElement;
  // A point near the corner of the veil, clear of the box. A click without a position goes to the
  // middle, where the box lies.
  const corner = { position: { x: 4, y: 4 } };

  await page.getByText('Text').click();
  // The press starts on the text and ends on the veil. The browser sends such a click to their
  // common ancestor, the veil itself, so its target looks like a tap outside. What tells them
  // apart is where the pointer went down.
  await userEvent.dragAndDrop(page.getByText('Text'), veil, { targetPosition: corner.position });
  expect(onRequestClose).not.toHaveBeenCalled();
  await userEvent.click(veil, corner);
  expect(onRequestClose).toHaveBeenCalledTimes(1);
});

test('what is done in a dialog does not reach the row that has opened it', async () => {
  const [onRow, onLine] = [vi.fn(), vi.fn()];
  render(
    <HammerTapWrapper onTap={onRow} onTapHold={onRow} onSwipeRight={onRow}>
      {/* biome-ignore lint/a11y: a row as plain as can be */}
      <div onClick={onRow} onPointerDown={onRow} onKeyDown={onRow} onFocus={onRow}>
        <Dialog title="System">
          <button type="button" onClick={onLine}>
            Line
          </button>
          <p>Text</p>
        </Dialog>
      </div>
    </HammerTapWrapper>,
  );
  const line = page.getByRole('button', { name: 'Line' });

  await line.click();
  await finger.tap(line.element());
  await finger.tap(page.getByText('Text').element());
  await finger.drag(page.getByText('Text').element(), { x: 80, y: 0 });
  await userEvent.keyboard('{Tab}{Enter}');
  // The line is clicked, tapped and pressed with Enter. Waiting for more than one call shows that
  // the input does arrive in the dialog, so the silence of the row means something.
  await expect.poll(() => onLine.mock.calls.length).toBeGreaterThan(1);
  expect(onRow).not.toHaveBeenCalled();
});

test('the focus goes into the dialog, stays there, and returns to where it was', async () => {
  render(
    <>
      <Opener title="First" buttons={() => <button type="button">Cancel</button>}>
        <Opener title="Second" />
      </Opener>
      <button type="button">Beneath</button>
    </>,
  );
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(dialog('First')).toHaveFocus();

  const openSecond = page.getByRole('button', { name: 'Open Second' });
  // Puts the focus behind the open dialog by force. The next Tab must bring it back inside, to the
  // first element there that can take it.
  page.getByRole('button', { name: 'Beneath' }).element().focus();
  await userEvent.keyboard('{Tab}');
  await expect.element(openSecond).toHaveFocus();

  await userEvent.keyboard('{Enter}');
  await expect.element(dialog('Second')).toHaveFocus();
  // Each Escape closes one dialog, and the focus goes back one step: first to the button inside
  // the first dialog, then to the one on the page.
  await userEvent.keyboard('{Escape}');
  await expect.element(openSecond).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Open First' })).toHaveFocus();
});

/** A menu with a row that opens a dialog. */
function Renaming() {
  // One value for both, so choosing the row takes the menu away in the same drawing that brings
  // the dialog.
  const [shown, setShown] = useState<'menu' | 'dialog'>();
  return (
    <>
      <button type="button" onClick={() => setShown('menu')}>
        More
      </button>
      {shown === 'menu' && (
        <SimpleMenu>
          <SimpleMenuItem onTap={() => setShown('dialog')}>Rename</SimpleMenuItem>
        </SimpleMenu>
      )}
      {shown === 'dialog' && <Dialog title="Rename" onRequestClose={() => setShown(undefined)} />}
      <ModalContainer />
    </>
  );
}

test('the focus returns to what has opened the menu that has opened the dialog', async () => {
  render(<Renaming />);
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(page.getByRole('menuitem')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog('Rename')).toHaveFocus();
  await expect.poll(() => page.getByRole('menu').query()).toBe(null);
  // The menu row that had the focus before the dialog is gone by now, so the focus has to go
  // further back, to the button that opened the menu.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'More' })).toHaveFocus();
});

test('a message is read out when it opens, a calendar or a list is not', () => {
  const { redraw } = render(<Dialog title="Views">The view is deleted.</Dialog>);
  expect(dialog('Views')).toHaveAccessibleDescription('The view is deleted.');
  // Without a title the text becomes the name of the dialog instead of its description, so it is
  // not read twice.
  redraw(<Dialog>The view is deleted.</Dialog>);
  expect(page.getByRole('dialog')).toHaveAccessibleName('The view is deleted.');
  redraw(
    <Dialog>
      <button type="button">1</button>
    </Dialog>,
  );
  expect(page.getByRole('dialog')).not.toHaveAccessibleDescription();
});

test('only the body scrolls, and a soft keyboard hides neither the buttons nor the field', async () => {
  await page.viewport(390, 700);
  render(
    <Dialog title="System" buttons={() => <button type="button">OK</button>}>
      <p style={{ height: 2000 }}>Text</p>
      <input type="text" aria-label="Name" />
    </Dialog>,
  );
  // True if the element lies wholly between the top of the window and the given height.
  const isWithin = (element: Element, height: number) => {
    const { top, bottom } = element.getBoundingClientRect();
    return top >= 0 && bottom <= height;
  };
  const heading = page.getByRole('heading', { name: 'System' }).element();
  const ok = page.getByRole('button', { name: 'OK' }).element();
  const field = page.getByRole('textbox', { name: 'Name' }).element() as HTMLElement;
  // The field stands below a paragraph of 2000 pixels, so it is out of sight in a window of 700,
  // while the heading and the button do not scroll away.
  expect([heading, ok, field].map((element) => isWithin(element, 700))).toEqual([true, true, false]);

  field.focus();
  // Imitates a keyboard that leaves 300 pixels visible. Replacing the getter tells nobody, so the
  // resize event has to be sent by hand, here and when the height is restored.
  const keyboard = vi.spyOn(VisualViewport.prototype, 'height', 'get').mockReturnValue(300);
  window.visualViewport?.dispatchEvent(new Event('resize'));
  expect([heading, ok, field].map((element) => isWithin(element, 300))).toEqual([true, true, true]);

  keyboard.mockRestore();
  window.visualViewport?.dispatchEvent(new Event('resize'));
  // With the keyboard gone the dialog must use the full height again, which puts the button lower
  // than 400 pixels.
  expect(isWithin(ok, 400)).toBe(false);
});
