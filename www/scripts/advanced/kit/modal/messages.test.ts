/*
 * Opens alerts and questions in a real browser, answers them by button or key, and checks which
 * callbacks ran and which dialogs are left. The dialogs are read from the whole document, so each
 * test has to close what it opens.
 */
import { html } from 'lit-html';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { askToConfirm } from './askToConfirm';
import { showAlert } from './showAlert';

/**
 * Lists the text of each dialog in the document, so one item also proves that no second dialog is
 * there. Markup in a plain string shows up as its own characters.
 */
const shown = () =>
  [...document.querySelectorAll('dialog')].map((dialog) => dialog.querySelector('p')?.textContent);
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

test('alerts come one after another, each once, as text with its lines, and call back on "OK" alone', async () => {
  // One function serves several alerts, so its count tells how many of the calls were answered.
  const onOk = vi.fn();
  const notAvailable = (name: string) => html`<b>${name}</b> is gone.`;
  showAlert('<i>One</i>\nTwo', undefined, onOk);
  showAlert(notAvailable('Yard'), 'Camera', onOk);
  showAlert('<i>One</i>\nTwo', undefined, onOk);
  showAlert(notAvailable('Yard'), 'Camera');
  showAlert(notAvailable('Gate'), 'Camera', onOk);

  expect(shown()).toEqual(['<i>One</i>\nTwo']);
  await press('OK');
  // The first and third alert are the same and share one dialog, but a single press answers both
  // callers.
  expect(onOk).toHaveBeenCalledTimes(2);

  expect(shown()).toEqual(['Yard is gone.']);
  // Escape and "Close" end an alert without a call, so the count is still 2 at the end.
  await userEvent.keyboard('{Escape}');
  expect(shown()).toEqual(['Gate is gone.']);
  await press('Close');
  expect(shown()).toEqual([]);
  expect(onOk).toHaveBeenCalledTimes(2);
});

test('a question tells its answer, and nothing when it is closed', async () => {
  const onConfirm = vi.fn();
  const onCancel = vi.fn();
  const ask = () => askToConfirm('Stop <b>now</b>?', onConfirm, onCancel, { confirmText: 'Yes' });

  ask();
  expect(shown()).toEqual(['Stop <b>now</b>?']);
  await press('Yes');
  ask();
  await press('Cancel');
  ask();
  await press('Close');

  // Three questions, but one call each: "Close" counts neither as yes nor as no.
  expect([onConfirm, onCancel].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  expect(shown()).toEqual([]);
});

test.each([
  { what: 'alert', open: (onOk: () => void) => showAlert('Gate is gone.', undefined, onOk) },
  { what: 'question', open: (onOk: () => void) => askToConfirm('Log in again now?', onOk) },
])('no key of somebody who is typing answers a new $what', async ({ open }) => {
  const field = document.createElement('textarea');
  document.body.append(field);
  onTestFinished(() => field.remove());
  field.focus();
  const onOk = vi.fn();

  open(onOk);
  // Both the space and Enter would press a focused button, so a new dialog must not put the focus
  // on one.
  await userEvent.keyboard('e gate{Enter}');
  expect(onOk).not.toHaveBeenCalled();
  expect(shown()).toHaveLength(1);

  // One Tab is enough to reach "OK", so the keyboard can still answer, but only on purpose.
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('button', { name: 'OK' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  expect(onOk).toHaveBeenCalledOnce();
  await expect.element(field).toHaveFocus();
});
