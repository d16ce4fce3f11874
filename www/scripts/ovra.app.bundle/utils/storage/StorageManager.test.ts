/*
 * Checks how the stores outlive a run: `StorageManager` loads their documents from local storage,
 * writes them after changes, and makes room when there is none. The tests drive the real stores
 * through their actions and then look into local storage, or into the vault of a fake phone, where
 * passwords are kept. Stores, local storage and vault are shared by the tests, so they are emptied
 * before each one. A test puts its documents in place first and then starts a manager, since that
 * is when they are read.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import CameraActions from '../../actions/CameraActions';
import ServerActions from '../../actions/ServerActions';
import SettingsActions from '../../actions/SettingsActions';
import VideoPushActions from '../../actions/VideoPushActions';
import { appFlux } from '../../libs/appFlux';
import { credentials } from '../../libs/device/credentials';
import { OemContent } from '../../libs/OemContent';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import ServerStore from '../../stores/ServerStore';
import SettingsStore from '../../stores/SettingsStore';
import VideoPushStore from '../../stores/VideoPushStore';
import { openStorage } from './openStorage';
import { STORAGE_KEYS } from './StorageKeys';
import { StorageManager } from './StorageManager';

/**
 * Each constant is a part of one store's document: this one of `settings`, the next of
 * `videoPush`. The stores add their other members, hence the comparisons with `toMatchObject`.
 */
const QUALITY = { video: { quality: 5 } };
const DISPLAY = { name: 'Gatehouse' };

/**
 * Creating the manager loads the documents. Some tests also call `cleanup` themselves, so it must
 * bear a second call.
 */
function start() {
  const manager = new StorageManager();
  onTestFinished(() => manager.cleanup());
  return manager;
}

/**
 * Gives null for a document that doesn't exist, as `JSON.parse` would fail on an empty text.
 */
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');

beforeEach(async () => {
  ApplicationActions.resetAllData();
  localStorage.clear();
  await credentials.open();
  credentials.removeAll();
});

// The order counts here too: it is the one in which the stores are loaded.
test('the names of the documents stay as they are: they stand in every backup', () => {
  expect(STORAGE_KEYS.map(({ key }) => key).join(' ')).toBe(
    'application history panels servers services permissions uiState cameras archive searchSelection views ' +
      'tours securityIntegrations eventMonitoring pushNotifications systemAlerts videoPush settings',
  );
});

// Only an object with something in it counts as a trace of an earlier run. Valid JSON such as `[]`
// or `5` counts as little as a text that breaks off.
test.each([
  { what: 'nothing', text: undefined, isFirstRun: true },
  { what: 'an empty text', text: '', isFirstRun: true },
  { what: 'an empty object', text: '{}', isFirstRun: true },
  { what: 'an empty list', text: '[]', isFirstRun: true },
  { what: 'null', text: 'null', isFirstRun: true },
  { what: 'a number', text: '5', isFirstRun: true },
  { what: 'no JSON', text: '{"name', isFirstRun: true },
  { what: 'a document', text: JSON.stringify(DISPLAY), isFirstRun: false },
])('with $what in one place, the other documents load, and nothing is written', ({ text, isFirstRun }) => {
  // Without the condition, `setItem` would store the word "undefined", and the case of a missing
  // document would not be tested.
  if (text !== undefined) localStorage.setItem('videoPush', text);
  const before = { ...localStorage };
  start();
  expect(ApplicationStore.isFirstRun()).toBe(isFirstRun);
  expect({ ...localStorage }).toEqual(before);

  SettingsActions.loadStorageData(QUALITY);
  expect(stored('settings')).toMatchObject(QUALITY);
});

test('a store that cannot read its document does not keep the others from theirs', () => {
  localStorage.setItem('videoPush', JSON.stringify(DISPLAY));
  localStorage.setItem('settings', JSON.stringify(QUALITY));
  // The listener fails while `videoPush` is being loaded. `settings` comes after it in
  // `STORAGE_KEYS`, so it would stay at its defaults if the failure ended the loading.
  const stop = VideoPushStore.listen(() => {
    throw new Error('unreadable');
  });
  start();
  stop();
  expect(SettingsStore.toStorageData()).toMatchObject(QUALITY);
  expect(ApplicationStore.isFirstRun()).toBe(false);
});

test('a store that cannot write its document disturbs nobody, and keeps the old one', () => {
  localStorage.setItem('videoPush', JSON.stringify(DISPLAY));
  start();
  const toStorageData = vi.spyOn(VideoPushStore, 'toStorageData').mockImplementation(() => {
    throw new Error('unreadable');
  });
  onTestFinished(() => toStorageData.mockRestore());
  // Both documents change in one action, and only `settings` can be written. The old `videoPush`
  // must neither vanish nor be emptied.
  ApplicationActions.applyRestoreData({ videoPush: {}, settings: QUALITY });
  expect([stored('videoPush'), stored('settings')]).toMatchObject([DISPLAY, QUALITY]);
});

test('every change is written until the cleanup, and a reset brings back the defaults', () => {
  const manager = start();
  VideoPushActions.loadStorageData(DISPLAY);
  // A restore touches only the documents it names: `videoPush` keeps its name here, and loses it
  // below, where an empty document stands for the defaults.
  ApplicationActions.applyRestoreData({ settings: QUALITY });
  expect([stored('videoPush'), stored('settings')]).toMatchObject([DISPLAY, QUALITY]);

  ApplicationActions.applyRestoreData({ videoPush: {} });
  expect(stored('videoPush')).toMatchObject({ name: '' });

  ApplicationActions.resetAllData();
  const initial = stored('settings');
  expect(initial).not.toMatchObject(QUALITY);

  manager.cleanup();
  SettingsActions.loadStorageData(QUALITY);
  expect(stored('settings')).toEqual(initial);
});

/** Leaves room for nothing. */
function fillStorage() {
  // Adds pieces of halved sizes, from 8,388,608 characters down to one, and keeps those that fit.
  // With room for five characters, 4 fits, 2 more do not, and 1 more does, which makes exactly
  // five.
  let ballast = '';
  for (let size = 2 ** 23; size >= 1; size /= 2) {
    try {
      // When this throws, the former value stays in place, so `ballast` and the stored text remain
      // the same.
      localStorage.setItem('ballast', ballast + 'x'.repeat(size));
      ballast += 'x'.repeat(size);
    } catch {
      // Half of that may fit.
    }
  }
}

// Each of the two lists takes up about 1,000 characters. A name of 500 fits once `osd` is gone;
// one of 1,500 needs the place of `archiveCameras` too; one of 3,000 is more than both give, so
// the document with 1,500 stays.
test('what recorders send again gives way to what the user sets up, and where that is not enough, the user is told', async () => {
  const [osd, archiveCameras] = [['a'.repeat(1000)], ['b'.repeat(1000)]];
  localStorage.setItem('cameras', JSON.stringify({ cameras: [], osd, archiveCameras }));
  start();
  fillStorage();
  const setName = (length: number) => VideoPushActions.loadStorageData({ name: 'x'.repeat(length) });
  const getKept = () => [stored('videoPush').name.length, stored('cameras')];

  setName(500);
  expect(getKept()).toEqual([500, { cameras: [], archiveCameras }]);
  setName(1500);
  expect(getKept()).toEqual([1500, { cameras: [] }]);
  expect(ApplicationStore.getState().snackbars).toEqual([]);
  setName(3000);
  // A second loss in a row is not told again, which is why one message is expected after two
  // failures.
  setName(4000);
  await expect.poll(() => ApplicationStore.getState().snackbars).toHaveLength(1);
  expect(getKept()).toEqual([1500, { cameras: [] }]);
  setName(1500); // takes the loss back, so that the next one is told, too
  setName(3000);
  await expect.poll(() => ApplicationStore.getState().snackbars).toHaveLength(2);
});

// No camera document exists that could give way, so `videoPush` is not written at first. Halving
// the list of servers frees the room, and the waiting document must follow without another change
// of its own.
test('what has found no room is written as soon as another document makes some', () => {
  start();
  const servers = Array.from({ length: 100 }, (_, id) => ({ serverKey: `k3/${id}/`, enabled: false }));
  ServerActions.loadStorageData({ servers });
  fillStorage();
  VideoPushActions.loadStorageData(DISPLAY);
  expect(stored('videoPush')).toBeNull();
  ServerActions.loadStorageData({ servers: servers.slice(50) });
  expect(stored('videoPush')).toMatchObject(DISPLAY);
});

test('what recorders tell of their cameras is written once a minute, and at a pause, and a speed at once', () => {
  stopClock();
  onTestFinished(forgetRun);
  const manager = start();
  const toStorageData = vi.spyOn(CameraStore, 'toStorageData');
  onTestFinished(() => toStorageData.mockRestore());
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1', false);
  const list = (...ids: string[]) =>
    ServerActions.fetchCamerasSuccess(
      server,
      ids.map((id) => new KZWEB2.Camera(server, id)),
    );
  // Undefined as long as there is no document of the cameras.
  const known = () => stored('cameras')?.osd.length;

  list('1');
  list('1', '2');
  passTime(59_999);
  // One millisecond before the minute is over, the store has not even been asked for its document.
  // At the full minute it is asked once, and that one document holds the outcome of both lists.
  expect([known(), toStorageData.mock.calls.length]).toEqual([undefined, 0]);
  passTime(1);
  expect([known(), toStorageData.mock.calls.length]).toEqual([2, 1]);

  // The new list names only camera 3, yet three entries are expected, since those of 1 and 2 are
  // kept. `setRunState` and `setPtzSpeed` stand in `writeAtOnceAfter`, so neither waits for the
  // minute.
  list('3');
  ApplicationActions.setRunState(true);
  expect(known()).toBe(3);
  CameraActions.setPtzSpeed({ camera: new KZWEB2.Camera(server, '1'), speed: 30 });
  expect(stored('cameras').cameras).toMatchObject([{ ptz: { speed: 30 } }]);
  list('4');
  // The cleanup must write what still waits for its minute, or the fourth camera would be lost.
  manager.cleanup();
  expect(known()).toBe(4);
});

test.each([
  { version: 'this', document: QUALITY },
  { version: 'an earlier', document: JSON.stringify(QUALITY) },
])('a start finishes the restore that $version version has begun', async ({ document }) => {
  // A journal that is still there means that a restore was not finished. Its documents may be
  // objects or JSON texts; either way they are applied, and the journal is then removed, so that a
  // later start doesn't apply them again.
  localStorage.setItem('journal', JSON.stringify({ settings: document }));
  onTestFinished(await openStorage());
  expect(SettingsStore.toStorageData()).toMatchObject(QUALITY);
  expect(localStorage.getItem('journal')).toBeNull();
});

test('a full storage keeps the old document, and the change goes on', () => {
  start();
  VideoPushActions.loadStorageData(DISPLAY);
  // Too long for local storage. The short document that follows must be written again, so one
  // failure may not end the writing.
  VideoPushActions.loadStorageData({ name: 'x'.repeat(6_000_000) });
  expect(stored('videoPush')).toMatchObject(DISPLAY);
  VideoPushActions.loadStorageData({});
  expect(stored('videoPush')).toMatchObject({ name: '' });
});

test('without local storage the application runs on its defaults, and asks for the agreement all the same', async () => {
  startFakePhone();
  OemContent.eula = 'Do no harm.';
  onTestFinished(() => {
    OemContent.eula = '';
  });
  // Reading the property itself throws, as in a browser that forbids storage, so even a look
  // whether it exists must be guarded.
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Forbidden', 'SecurityError');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  onTestFinished(await openStorage());
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('eula');
  SettingsActions.loadStorageData(QUALITY);
  expect(SettingsStore.toStorageData()).toMatchObject(QUALITY);
});

/**
 * Serves both as what is stored and as what `toExportData(true)` must give back.
 */
const login = (serverKey: string, password: string) => ({
  serverKey,
  enabled: true,
  loginType: 3,
  credentials: { username: 'operator', password },
});

test('a password stands in the vault, and the document says where', async () => {
  const phone = startFakePhone();
  await credentials.open();
  // As an earlier version has written it.
  localStorage.setItem(
    'servers',
    JSON.stringify({ servers: [login('k3/1/', 'open'), login('k3/2/', 'sesame')] }),
  );
  start().cleanup();
  const document = localStorage.getItem('servers');
  expect(document).toMatch(/"password":\{"credential":"[^"]+"\}/);
  expect(document).not.toMatch(/open|sesame/);

  // Empties the store in memory, so that the passwords found after the next start can only come
  // from the document and the vault together.
  appFlux.recycle('ServerStore');
  await credentials.open();
  expect([...phone.credentials.values()]).toEqual(['open', 'sesame']);
  start();
  expect(ServerStore.toExportData(true).servers[1]).toEqual(login('k3/2/', 'sesame'));
  // A password that is in the vault already keeps its reference: loading it again must not change
  // the document.
  expect(localStorage.getItem('servers')).toBe(document);

  // The restored document no longer names the first recorder, so its password has to leave the
  // vault.
  ApplicationActions.applyRestoreData({ servers: { servers: [login('k3/2/', 'sesame')] } });
  await credentials.open();
  expect([...phone.credentials.values()]).toEqual(['sesame']);
});

test('a password that no document names any more goes at the next start', async () => {
  const phone = startFakePhone();
  phone.credentials.set('servers.left-behind', 'sesame');
  localStorage.setItem('servers', JSON.stringify({ servers: [] }));
  await credentials.open();
  start();
  await credentials.open();
  expect(phone.credentials.size).toBe(0);
});

/** A phone that had a password to keep in an earlier run, and cannot read it in this one. */
async function startLockedPhone() {
  // The first run moves the password into the vault. In the second one `readAll` fails, while the
  // other functions of the vault still work. A test has to call `restart`, since nothing else
  // closes the storage of that second run.
  const phone = startFakePhone();
  await credentials.open();
  localStorage.setItem('servers', JSON.stringify({ servers: [login('k3/1/', 'sesame')] }));
  start().cleanup();

  const working = phone.shell.credentials;
  phone.shell.credentials = working && { ...working, readAll: () => Promise.reject(new Error('locked')) };
  const close = await openStorage();
  return {
    phone,
    async restart() {
      close();
      phone.shell.credentials = working;
      await credentials.open();
      start();
    },
  };
}

test.each([
  { what: 'nothing', typed: {} },
  { what: 'another one', typed: { credentials: { username: 'guard', password: 'typed' } } },
])(
  'with $what typed for it, a password that cannot be read is there again at the next start, with what was changed beside it',
  async ({ typed }) => {
    const { restart } = await startLockedPhone();
    // Two changes, so that the reference to the unread password has to survive more than one
    // writing. The last one leaves `enabled` false, and that is what the next start must show,
    // beside the old user name and password.
    for (const enabled of [true, false])
      ServerActions.loadStorageData({ servers: [{ serverKey: 'k3/1/', enabled, loginType: 3, ...typed }] });
    await restart();
    expect(ServerStore.toExportData(true).servers).toEqual([{ ...login('k3/1/', 'sesame'), enabled: false }]);
  },
);

// Unlike a change to the recorder, a reset must drop the reference as well. The password that it
// named is then gone from the vault after the next start.
test('a reset forgets also the passwords that cannot be read', async () => {
  const { phone, restart } = await startLockedPhone();
  ApplicationActions.resetAllData();
  await restart();
  expect(ServerStore.toExportData(true).servers).toEqual([]);
  await credentials.open();
  expect(phone.credentials.size).toBe(0);
});
