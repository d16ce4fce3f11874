/*
 * Raises Vite's preload error by hand and follows the offer through the message dialog: it queues
 * behind an open question, is replaced when the page changes, and stays away once declined on the
 * same page.
 */
import { expect, onTestFinished, test } from 'vitest';
import ApplicationActions from '../actions/ApplicationActions';
import { runLater } from '../libs/flux/runLater';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { offerNewPage } from './offerNewPage';

const getMessage = () => ApplicationStore.getMessageDialogData()?.message;
const OFFER = expect.stringContaining('A part of this page is missing');
const lackPart = async () => {
  window.dispatchEvent(new Event('vite:preloadError'));
  await new Promise<void>(runLater);
};

test('the offer of a new page waits until another question is answered, and comes once for all pages', async () => {
  ApplicationActions.setAcceptedEula(true);
  onTestFinished(offerNewPage());
  ApplicationActions.showMessageDialog({ message: 'Delete?', outlivesPage: true });
  await lackPart();
  expect(getMessage()).toBe('Delete?');
  ApplicationActions.changePage(PageTypes.settings);
  // On the settings page this takes back the offer made before and queues another, so a single
  // answer below leaves none waiting.
  await lackPart();
  ApplicationActions.hideMessageDialog();
  await expect.poll(getMessage).toEqual(OFFER);
  ApplicationStore.getMessageDialogData()?.onCancel?.(undefined);
  ApplicationActions.hideMessageDialog();
  // Still the settings page, for which the offer was already made, so nothing is shown.
  await lackPart();
  expect(getMessage()).toBeUndefined();
});
