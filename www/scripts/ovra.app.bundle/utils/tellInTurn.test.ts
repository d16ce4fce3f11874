/*
 * Checks the queue of messages about recorders through the dialog data in the store, with no
 * dialog drawn. Messages are queued while another dialog is open, replaced, answered or made
 * pointless by a deletion, and the store then tells which one is up. Showing is put off to a later
 * turn, so the tests let one pass before they look for a queued message.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { tellInTurn } from './tellInTurn';

const getMessage = () => ApplicationStore.getMessageDialogData()?.message;

/**
 * Hiding alone would leave a queued message in the list, and it would come back: its `onOK` is
 * what takes it out.
 */
const answer = async () => {
  ApplicationStore.getMessageDialogData()?.onOK?.(undefined);
  ApplicationActions.hideMessageDialog();
  await nextTurn();
};

test('each message waits for its turn and stays until it is answered, whatever else is shown', async () => {
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.showMessageDialog({ message: 'Delete?' });
  const { server } = listRecorder(addService('http://one.test/'));
  tellInTurn('No answer about the gate.', server);
  tellInTurn('No answer about the door.', server);
  await nextTurn();
  expect(getMessage()).toBe('Delete?');

  await answer();
  expect(getMessage()).toBe('No answer about the gate.');
  ApplicationActions.changePage(PageTypes.settings);
  expect(getMessage()).toBe('No answer about the gate.');
  // This replaces the gate's message without calling its `onOK`, so that one is still the eldest
  // and returns before the door's.
  ApplicationActions.showMessageDialog({ message: 'Deleted.' });
  await answer();
  expect(getMessage()).toBe('No answer about the gate.');

  await answer();
  expect(getMessage()).toBe('No answer about the door.');
  forgetRun();
  await nextTurn();
  expect(getMessage()).toBeUndefined();
});

test('nobody hears of a web service that they have just deleted', async () => {
  const [gone, kept] = ['http://one.test/', 'http://two.test/'].map(
    (url) => listRecorder(addService(url)).server,
  );
  if (!gone || !kept) throw new Error('Two recorders were expected.');
  tellInTurn('The siren is no longer held on.', gone);
  // The message is queued but not yet shown: the list is filtered by deleted services just before
  // showing.
  ServiceActions.deleteService(gone.service);
  await nextTurn();
  expect(getMessage()).toBeUndefined();
  tellInTurn('No answer about the door.', kept);
  await nextTurn();
  expect(getMessage()).toBe('No answer about the door.');
  forgetRun();
});
