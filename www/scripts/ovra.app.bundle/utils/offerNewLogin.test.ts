/*
 * Runs offerNewLogin against a demo web service behind a redirecting proxy, and reads the outcome
 * from the message dialog in ApplicationStore. loseLogin sets this up and hands back two levers:
 * miss reports a failed search for the web service, find a successful one. The offer appears only
 * after an asynchronous check, so the tests poll for it.
 */
import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { startDemo } from '../../../../test/browser/demo';
import { playHabit } from '../../../../test/browser/playHabit';
import { replace } from '../../../../test/inside/habits/replace';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { AddressType } from '../types/AddressType';
import { offerNewLogin } from './offerNewLogin';

const getMessage = () => ApplicationStore.getMessageDialogData()?.message;
const OFFER = expect.stringContaining('Your log-in has ended.');

/** Serves the application through a proxy that wants a new log-in. */
async function loseLogin() {
  onTestFinished(offerNewLogin());
  const demo = await startDemo({ anyOrigin: true });
  await demo.setRoad({ proxy: 'redirects' });
  // Taken before the replacement below, since askProxy would otherwise call itself without end.
  const { fetch } = window;
  let answers = 0;
  // Whatever page is asked for, the demo's is fetched. Failed requests count as answers too.
  const askProxy = (_page: string, options: RequestInit) =>
    fetch(`${demo.url}page`, options).finally(() => answers++);
  playHabit(() => replace(window, 'fetch', { value: askProxy }));
  const service = addService(demo.url);
  return {
    /** Nobody has found the web service, and the proxy has told why. */
    async miss() {
      // Read before the action, which sets off the request. A further answer doesn't yet mean that
      // the dialog is shown.
      const before = answers;
      ServiceActions.performAddressSelectionError(service, 'silent');
      await expect.poll(() => answers).toBeGreaterThan(before);
    },
    find: () =>
      ServiceActions.performAddressSelectionSuccess(service, {
        address: demo.url,
        type: AddressType.internal,
      }),
  };
}

test('the offer of a new log-in goes once another window has got one, and comes each time that one has ended', async () => {
  const { miss, find } = await loseLogin();
  // The second round fails unless finding the service clears the earlier offer, as a pending one
  // makes the next miss return early.
  for (const _time of ['first', 'second']) {
    await miss();
    await expect.poll(getMessage).toEqual(OFFER);
    find();
    await expect.poll(getMessage).toBeUndefined();
  }
});

test('the offer waits until another question is answered, and comes back after one that has taken its place', async () => {
  const { miss } = await loseLogin();
  ApplicationActions.showMessageDialog({ message: 'Delete?' });
  await miss();
  // Polling for 'Delete?' would succeed at once and prove nothing, so the offer gets time to
  // appear wrongly.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(getMessage()).toBe('Delete?');
  ApplicationActions.hideMessageDialog();
  await expect.poll(getMessage).toEqual(OFFER);
  ApplicationActions.showMessageDialog({ message: 'Deleted.' });
  ApplicationActions.hideMessageDialog();
  await expect.poll(getMessage).toEqual(OFFER);
});

test('whoever declines the offer is asked again on another page', async () => {
  ApplicationActions.setAcceptedEula(true);
  const { miss } = await loseLogin();
  await miss();
  await expect.poll(getMessage).toEqual(OFFER);
  // Hiding the dialog doesn't call onCancel. Without this call the offer would still count as
  // pending, and the second miss would ask nothing.
  ApplicationStore.getMessageDialogData()?.onCancel?.(undefined);
  ApplicationActions.hideMessageDialog();
  ApplicationActions.changePage(PageTypes.settings);
  await miss();
  await expect.poll(getMessage).toEqual(OFFER);
});
