/*
 * Checks when the monitor takes the device for offline or online, and what it tells the user, on a
 * fake phone whose connection type a test can change. `start` comes first in each test and
 * `announce` sends the browser's events. Much of what the monitor does is deferred, so both wait a
 * turn before the stores are read.
 */
import { expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import ServiceActions from '../actions/ServiceActions';
import ApplicationStore from '../stores/ApplicationStore';
import { ConnectionStateMonitor } from './ConnectionStateMonitor';

async function start(type: string) {
  // The phone has to be there before the monitor is drawn, which looks at the network as soon as
  // its effect runs.
  const phone = startFakePhone({ connection: { type } });
  onTestFinished(forgetRun);
  render(<ConnectionStateMonitor />);
  await nextTurn();
  return phone;
}

async function announce(event: 'online' | 'offline') {
  // The monitor listens on the window, which an event sent to the document reaches only by
  // bubbling.
  document.dispatchEvent(new Event(event, { bubbles: true }));
  await nextTurn();
}

const getMessages = () => ApplicationStore.getState().snackbars.map(({ message }) => message);

// The event itself decides that the device is online; the type only gives the name. So even `none`
// ends the dead spot, told as an unknown network.
test.each([
  { type: 'wifi', name: 'Wi-Fi' },
  { type: 'cellular', name: 'a mobile network' },
  { type: '3g', name: 'a mobile network' },
  { type: 'none', name: 'an unknown network' },
])('a dead spot is told and recorded, and so is its end on "$type"', async ({ type, name }) => {
  const phone = await start('wifi');
  await announce('offline');
  expect(ApplicationStore.isAppOffline()).toBe(true);

  phone.shell.connection = { type };
  // Not awaited yet: the event is sent before `announce` first waits, so its listeners have run by
  // the next line. Waiting here would let a deferred change pass as well.
  const told = announce('online');
  expect(ApplicationStore.isAppOffline()).toBe(false); // at once, for a start-up that is about to end
  await told;
  expect(getMessages()).toEqual([
    'No network connection available.',
    `Network connection has changed to ${name}.`,
  ]);
});

test('of many dead spots in a row, what waits to be read is the latest alone, and it holds up nothing else', async () => {
  await start('wifi');
  await announce('offline');
  await announce('online');
  ApplicationActions.setSnackbar({ message: 'Saved.' });
  // Eight more messages of the same topic: each takes the place of the one that waits, so the list
  // stays at three.
  for (let spot = 0; spot < 4; spot++) {
    await announce('offline');
    await announce('online');
  }
  const shown = ['No network connection available.', 'Saved.'];
  expect(getMessages()).toEqual([...shown, 'Network connection has changed to Wi-Fi.']);
  // The message on show says this already, so the waiting one goes and none is added.
  await announce('offline');
  expect(getMessages()).toEqual(shown);
});

test.each([
  { type: 'none', isOffline: true },
  { type: 'unknown', isOffline: false },
])('a device that starts on "$type" is offline: $isOffline', async ({ type, isOffline }) => {
  await start(type);
  expect(ApplicationStore.isAppOffline()).toBe(isOffline);
});

test.each([
  { before: 'wifi', after: 'none', isOffline: true },
  { before: 'none', after: 'wifi', isOffline: false },
])('a phone that comes back on "$after" instead of "$before" is offline: $isOffline', async (expected) => {
  const { before, after, isOffline } = expected;
  const phone = await start(before);
  // The type changes during the pause and without an event, so only the look on coming back can
  // notice it.
  ApplicationActions.setRunState(true);
  phone.shell.connection = { type: after };
  ApplicationActions.setRunState(false);
  await nextTurn();
  expect(ApplicationStore.isAppOffline()).toBe(isOffline);
});

test.each([
  { title: 'names no network', type: 'none', isOffline: true },
  { title: 'names one by now', type: 'wifi', isOffline: false },
  { title: 'names none, and reaches a web service', type: 'none', isFound: true, isOffline: false },
])('a phone that announces nothing and $title is offline: $isOffline', async (expected) => {
  const { type, isFound, isOffline } = expected;
  const phone = await start('none');
  const service = addService('https://gate.example/');
  phone.shell.connection = { type };
  // No event is sent here: the search for an address makes the monitor look again. A found address
  // counts as being online, whatever type the phone names.
  ServiceActions.performAddressSelection(service);
  if (isFound) {
    ServiceActions.performAddressSelectionSuccess(service, { address: service.url(), type: 'internal' });
  }
  await nextTurn();
  expect(ApplicationStore.isAppOffline()).toBe(isOffline);
});
