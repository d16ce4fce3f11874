/*
 * Opens real dialogs in the browser, acts on them with the mouse and the keyboard, and then looks
 * at the page: which reason came with the closing, what markup is left, and where the focus is.
 * What `show` adds goes away after the test, while dialogs are closed by the tests themselves.
 */
import { html } from 'lit-html';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { openModal } from './openModal';

/** Puts elements onto the page for the running test. */
function show(markup: string): HTMLElement {
  const place = document.createElement('div');
  place.innerHTML = markup;
  document.body.append(place);
  onTestFinished(() => place.remove());
  return place;
}

const button = (name: string) => page.getByRole('button', { name, exact: true });

test('a dialog tells how it was closed, and leaves nothing but the focus where it was', async () => {
  // The paragraph begins hidden and between two siblings, so comparing the markup notices a wrong
  // place, a lost `hidden` or a marker left behind.
  const place = show('<button>Open</button><p id="borrowed" hidden>Ours</p><i></i>');
  const opener = place.querySelector('button');
  const content = place.querySelector('p') ?? place;
  const before = document.body.innerHTML;
  // For "cancel", the focus begins on OK and Tab takes it to Cancel. Enter there is the browser's
  // own press, since the dialog answers Enter only in an input.
  const closings = [
    { by: 'ok', close: () => button('OK').click() },
    { by: 'cancel', close: () => userEvent.keyboard('{Tab}{Enter}') },
    { by: 'dismissed', close: () => button('Close').click() },
    { by: 'dismissed', close: () => userEvent.keyboard('{Escape}') },
  ];
  for (const { by, close } of closings) {
    opener?.focus();
    const onClosed = vi.fn();
    openModal({ title: 'T', content, buttons: { ok: { text: 'OK' }, cancel: { text: 'Cancel' } }, onClosed });
    expect(content.checkVisibility()).toBe(true);

    await close();

    expect(onClosed.mock.calls).toEqual([[by]]);
    expect(document.body.innerHTML).toBe(before);
    expect(document.activeElement).toBe(opener);
  }
});

test('buttons change while the dialog is open, and the focus stays inside', async () => {
  const start = vi.fn(() => dialog.changeButton('start', { disabled: true }));
  const dialog = openModal({
    title: 'Export Video',
    content: html`<label>Name <input></label>`,
    buttons: { start: { text: 'Export', onPress: start }, end: { text: 'Cancel' } },
  });
  // The first Enter presses the first button, whose handler disables it. The second finds it
  // disabled and does nothing, hence one call.
  await userEvent.type(page.getByLabelText('Name'), 'Yard{Enter}{Enter}');
  expect(start).toHaveBeenCalledOnce();

  dialog.changeButton('start', { disabled: false });
  await button('Export').click();
  // The click had focused the button that its handler then disabled, so the dialog itself takes
  // the focus.
  expect(document.activeElement).toBe(dialog.element);

  dialog.changeButton('start', { hidden: true });
  dialog.changeButton('end', { text: 'Close it' });
  await expect.element(button('Export')).not.toBeInTheDocument();
  await button('Close it').click();
  expect(dialog.element.isConnected).toBe(false);
});

test('keys that end the composing of letters leave a dialog open, also where the browser tells of them late', async () => {
  const onClosed = vi.fn();
  openModal({ title: 'Name', content: html`<input>`, buttons: { ok: { text: 'OK' } }, onClosed });
  for (const key of ['Enter', 'Escape']) {
    // `isComposing` is false already, so only the key code still tells of the composing.
    const late = { key, keyCode: 229, isComposing: false };
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { ...late, bubbles: true }));
  }
  expect(onClosed).not.toHaveBeenCalled();
  await userEvent.keyboard('{Enter}');
  expect(onClosed.mock.calls).toEqual([['ok']]);
});

test('Escape closes the upper of two dialogs, and the focus finds its way when the lower one goes first', async () => {
  const place = show('<button>Open</button>');
  place.querySelector('button')?.focus();
  const lower = openModal({ title: 'Lower', content: html`<input>` });
  openModal({ title: 'Upper', content: html`Text`, isMessage: true });
  await userEvent.keyboard('{Escape}');
  expect(document.activeElement).toBe(lower.element.querySelector('input'));

  const upper = openModal({ title: 'Upper', content: html`Text`, buttons: { ok: { text: 'OK' } } });
  lower.close();
  // Closing the lower dialog tries the page's button, which can't take the focus beneath an open
  // modal dialog.
  expect(upper.element.contains(document.activeElement)).toBe(true);
  await button('OK').click();
  // Noted for the upper dialog were the input, the lower dialog and this button. The first two are
  // gone, so the third gets the focus.
  expect(document.activeElement).toBe(place.querySelector('button'));
});

test.each([
  { size: { width: 275, height: 360 }, expected: { width: 275, height: 360 } },
  { size: { minWidth: 500 }, expected: { width: 500 } },
  { size: { width: 610, maxHeight: 200 }, expected: { width: 610, height: 200 } },
  { size: {}, expected: { width: 400 } },
])('a dialog has the size $size', async ({ size, expected }) => {
  // Large enough to cut none of the sizes. The paragraph of 300 pixels would outgrow a `maxHeight`
  // of 200, so that case shows the limit at work.
  await page.viewport(1000, 700);
  const { element, close } = openModal({
    title: 'T',
    content: html`<p style="height: 300px">Text</p>`,
    size,
  });
  expect(element.getBoundingClientRect()).toMatchObject(expected);
  close();
});
