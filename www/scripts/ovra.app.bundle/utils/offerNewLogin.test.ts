import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { startDemo } from '../../../../test/browser/demo';
import { playHabit } from '../../../../test/browser/playHabit';
import { replace } from '../../../../test/inside/habits/replace';
import ServiceActions from '../actions/ServiceActions';
import ApplicationStore from '../stores/ApplicationStore';
import { AddressType } from '../types/AddressType';
import { offerNewLogin } from './offerNewLogin';

test('the offer of a new log-in goes once another window has got one, and comes each time that one has ended', async () => {
  onTestFinished(offerNewLogin());
  const demo = await startDemo({ anyOrigin: true });
  await demo.setRoad({ proxy: 'redirects' });
  const { fetch } = window;
  const askProxy = (_page: string, options: RequestInit) => fetch(`${demo.url}page`, options);
  playHabit(() => replace(window, 'fetch', { value: askProxy }));

  const service = addService(demo.url);
  const question = () => ApplicationStore.getMessageDialogData()?.message;
  for (const _time of ['first', 'second']) {
    ServiceActions.performAddressSelectionError(service, 'silent');
    await expect.poll(question).toContain('Your log-in has ended.');
    ServiceActions.performAddressSelectionSuccess(service, { address: demo.url, type: AddressType.internal });
    await expect.poll(question).toBeUndefined();
  }
});
