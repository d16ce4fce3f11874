import { expect, test } from 'vitest';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { forgetRun } from '../../../../test/browser/forgetRun';
import ApplicationActions from '../actions/ApplicationActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { tellInTurn } from './tellInTurn';

const getMessage = () => ApplicationStore.getMessageDialogData()?.message;

const answer = async () => {
  ApplicationStore.getMessageDialogData()?.onOK?.(undefined);
  ApplicationActions.hideMessageDialog();
  await nextTurn();
};

test('each message waits for its turn and stays until it is answered, whatever else is shown', async () => {
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.showMessageDialog({ message: 'Delete?' });
  tellInTurn('No answer about the gate.');
  tellInTurn('No answer about the door.');
  await nextTurn();
  expect(getMessage()).toBe('Delete?');

  await answer();
  expect(getMessage()).toBe('No answer about the gate.');
  ApplicationActions.changePage(PageTypes.settings);
  expect(getMessage()).toBe('No answer about the gate.');
  ApplicationActions.showMessageDialog({ message: 'Deleted.' });
  await answer();
  expect(getMessage()).toBe('No answer about the gate.');

  await answer();
  expect(getMessage()).toBe('No answer about the door.');
  forgetRun();
  await nextTurn();
  expect(getMessage()).toBeUndefined();
});
