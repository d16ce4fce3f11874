/*
 * Checks that a reset removes what this client has stored, ends its log-ins and spares what the
 * browser client keeps at the same origin. Other tabs are played by iframes, since a storage event
 * reaches the other documents of an origin but not the one that made the change. A reset stops
 * writing for the whole page, so the tests that bring one about call restoreWritingAfterwards
 * first. The last two tests are about failures: a store that throws during a reset, and a log that
 * cannot be cleared at a start without documents.
 */
import { findBrowserCredentials } from '@brinmoor/credentials';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { startUsedApplication } from '../../../../../test/browser/usedApplication';
import { urls } from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import SettingsActions from '../../actions/SettingsActions';
import { exportFiles } from '../../libs/device/FileUtils';
import { Logger } from '../../libs/Logger';
import SettingsStore from '../../stores/SettingsStore';
import { followResets } from './followResets';
import { JOURNAL_KEY } from './journal';
import { removeOwnEntries } from './ownEntries';
import { resetInstallation } from './resetInstallation';

/** A reset ends all writing of the page, and the tests that follow have to write again. */
function restoreWritingAfterwards() {
  // Each spy calls through and remembers the original, which mockRestore puts back whatever has
  // happened to the method since. Call this before the reset, or a method that no longer writes
  // would be taken for the original.
  const writers = [
    vi.spyOn(Storage.prototype, 'setItem'),
    vi.spyOn(IDBObjectStore.prototype, 'add'),
    vi.spyOn(IDBObjectStore.prototype, 'put'),
  ];
  onTestFinished(() => writers.forEach((writer) => void writer.mockRestore()));
}

const resultOf = <Result>(request: IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** What the browser client has at the same origin. */
const NEIGHBOUR = { updateLocalStorage: '[{"enabled":["1"]}]', advancedLog: '2' };

/** The names of all that any storage of the browser holds. The tests of packages have databases of their own there. */
async function listStored(): Promise<string[]> {
  const stored = [...Object.keys(localStorage), ...Object.keys(sessionStorage)];
  for (const { name = '' } of await indexedDB.databases()) {
    if (name.startsWith('test-')) continue;
    // Without a version, open takes an existing database as it is and starts no upgrade.
    const database = await resultOf(indexedDB.open(name));
    for (const store of database.objectStoreNames) {
      // The request follows its transaction at once, since a transaction without requests
      // completes by itself.
      const keys = await resultOf(database.transaction(store).objectStore(store).getAllKeys());
      stored.push(...keys.map((key) => `${name}/${store}/${key}`));
    }
    database.close();
  }
  return stored;
}

// In the second case the phone offers no bridge to a vault, so the secrets lie in a database of
// the browser, which listStored looks through as well.
test.each([
  { vault: 'the vault of the phone', bridges: {} },
  { vault: 'the database of the browser', bridges: { credentials: undefined } },
])('a reset leaves nothing in any storage, and no log-in; with $vault', async ({ bridges }) => {
  const { phone, demo } = await startUsedApplication(bridges);
  Object.assign(localStorage, NEIGHBOUR);
  sessionStorage.setItem('NVR-MOBILE-PCM-DATA-1', 'the sound of a search, as earlier versions have kept it');
  const tokens = findBrowserCredentials('systemTokens');
  await tokens?.put('1', 'of the browser client');
  await exportFiles([new File(['a picture'], 'Gate.png')]);
  restoreWritingAfterwards();

  expect(await resetInstallation()).toBe(true);
  expect([...phone.files.keys()].filter((address) => address.endsWith('.png'))).toEqual([]);
  // From here on, each step tempts something to write: the logger, the pause and the leaving of
  // the page. An entry from one of them would show up in the list below.
  Logger.info('much is written when a page is left');
  ApplicationActions.setRunState(true);
  window.dispatchEvent(new Event('pagehide'));
  document.dispatchEvent(new Event('visibilitychange'));
  // Where a web service takes its time, what ends a log-in may still be on its way.
  await expect.poll(async () => Object.values(await demo.openLogins())).toEqual([0, 0, 0, 0]);
  // Four names may remain: the two entries of the neighbour in local storage, and its token with
  // the key entry beside it.
  const left = [...Object.keys(NEIGHBOUR), 'systemTokens/keys/credentials', 'systemTokens/secrets/1'];
  expect([(await listStored()).sort(), phone.credentials.size]).toEqual([left.sort(), 0]);
});

test('a log-in that is under way leaves no session, since the reset waits for its answer', async () => {
  startFakePhone();
  restoreWritingAfterwards();
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.hold(urls.login);
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(() => demo.requests(urls.login)).toHaveLength(1);
  // Not awaited yet, because the reset waits for the answer that is held until the next line.
  // Awaiting it here would hang the test.
  const isReset = resetInstallation();
  await demo.release(urls.login);
  await isReset;
  // Its log-out is sent by now, and outlives the page.
  await expect.poll(() => demo.requests(urls.logout)).toHaveLength(1);
  expect(await demo.openLogins()).toMatchObject({ recorder: 0 });
});

test('a reset in another tab ends the log-ins of this one, which writes nothing any more and begins anew', async () => {
  startFakePhone();
  const demo = await startDemo({ recorders: ['northGate'] });
  await startApplication(withServices({ url: demo.url, serverDefaults }));
  await expect.poll(() => demo.openLogins()).toMatchObject({ recorder: 1 });
  restoreWritingAfterwards();
  const restart = vi.fn();
  onTestFinished(followResets(restart));

  const otherTab = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => otherTab.remove());
  const { localStorage: storage } = otherTab.contentWindow ?? window;
  removeOwnEntries(storage);
  await expect.poll(() => restart.mock.calls).toHaveLength(1);
  removeOwnEntries(storage); // a reset does so once more, for what was written until somebody heard
  // With writing ended, a changed setting must not bring its document back into local storage.
  SettingsActions.setInactivityTimeoutEnabled(!SettingsStore.getInactivityTimeoutEnabled());
  expect({ ...localStorage }).toEqual({});
  expect(await demo.openLogins()).toMatchObject({ recorder: 0 });
});

test('the browser client at the same origin forgets its own things without a word here', async () => {
  const restart = vi.fn();
  onTestFinished(followResets(restart));
  Object.assign(localStorage, NEIGHBOUR, { container: '{}' });
  const otherTab = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => otherTab.remove());
  const { localStorage: storage } = otherTab.contentWindow ?? window;
  // That nothing restarts proves little until the events have arrived. This listener counts them,
  // one for each of the two entries removed, before the test looks at the restart.
  const heard = vi.fn();
  addEventListener('storage', heard);
  for (const key of Object.keys(NEIGHBOUR)) storage.removeItem(key);
  await expect.poll(() => heard.mock.calls).toHaveLength(2);
  expect(restart).not.toHaveBeenCalled();
  expect(() => localStorage.setItem('settings', '{}')).not.toThrow();
});

test('a backup that another tab has restored is what this one begins anew with', async () => {
  restoreWritingAfterwards();
  const restart = vi.fn();
  onTestFinished(followResets(restart));
  const otherTab = document.body.appendChild(document.createElement('iframe'));
  onTestFinished(() => otherTab.remove());
  const { localStorage: storage } = otherTab.contentWindow ?? window;
  // Another tab cannot reach the session storage of this one, so this one has to drop its old
  // arrangement itself when it hears of the backup.
  sessionStorage.setItem('arrangement.panels', 'those of before');
  storage.setItem(JOURNAL_KEY, '   '); // as it measures the room
  storage.setItem(JOURNAL_KEY, '{"settings":{}}');
  await expect.poll(() => restart.mock.calls).toContainEqual([]); // also where it still hears of an earlier reset
  // Local storage belongs to the backup now, and a late write from here would put an old document
  // over a restored one.
  expect(() => localStorage.setItem('settings', 'as they were here')).toThrow();
  expect(sessionStorage.getItem('arrangement.panels')).toBeNull();
  storage.clear();
});

test('a store that fails keeps nobody from a fresh start', async () => {
  startFakePhone();
  onTestFinished(forgetRun);
  // Changed before the failing listener is there, which would otherwise hear of it already.
  SettingsActions.setInactivityTimeoutEnabled(!SettingsStore.getInactivityTimeoutEnabled());
  const stop = SettingsStore.listen(() => {
    throw new Error('unreadable');
  });
  onTestFinished(stop);
  restoreWritingAfterwards();
  expect(await resetInstallation()).toBe(true);
});

test('a start that finds no document forgets the passwords and the log of the owner before, or a later one does', async () => {
  const phone = startFakePhone();
  phone.credentials.set('servers.k3x9', 'open sesame');
  Logger.info('a line of the owner before');
  await Logger.getRecords(); // now it is written
  // Clearing the log fails at the first start, which must still go through and forget the
  // passwords.
  const clear = vi.spyOn(IDBObjectStore.prototype, 'clear').mockImplementation(() => {
    throw new Error('The database is in use.');
  });
  const { restart } = await startApplication();
  expect(phone.credentials.size).toBe(0);
  expect(String(await Logger.getRecords())).toContain('the owner before');

  clear.mockRestore();
  // This start finds documents, so it is no longer a first one. The log goes all the same, since
  // its clearing is still owed.
  await restart(); // with documents by now
  expect(String(await Logger.getRecords())).not.toContain('the owner before');
});
