/*
 * Runs the section in a real browser against a demo web service, and compares what a row says,
 * what the store holds and how many log-ins the service still counts. `open` sets the scene, and
 * `logIn` calls the log-in action directly and waits until the device counts as logged in. Where
 * timing matters, a test holds the service's answer, changes something in between, and then
 * releases it. What a test changes globally, such as the locale or the clock, it undoes in
 * `onTestFinished`.
 */
import { Locale } from '@brinmoor/localization';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { render } from '../../../../../test/browser/render';
import { getDevice, getSensor, startSecurityDevices } from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import { farewellsHeard } from '../../actions/farewells';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import { MessageDialog } from '../../common/components/MessageDialog';
import { stateContainer } from '../../stores/container';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { DeviceLoginManager } from '../../utils/managers/DeviceLoginManager';
import { importStorageData } from '../../utils/storage/importStorageData';
import { saveLogin } from '../servers/login/saveLogin';
import { SecurityIntegrationsSection } from './SecurityIntegrationsSection';

/**
 * Log-in and log-out go to this one path and differ in their method, so `demo.requests(path)`
 * counts both: a log-in that is ended again gives 2.
 */
const path = KZWEB2.urls.securityIntegrationsDeviceLogin;
/**
 * The name must match in full. How a device stands is in the row's description, not in its name.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });
const clearAll = row('Clear All Credentials');
/**
 * Looks inside the dialog only, so a button of the page behind it is never pressed.
 */
const answer = (name: string) => page.getByRole('dialog').getByRole('button', { name }).click();

/**
 * With neither flag a log-in lapses some minutes after its last use. One for the session outlasts
 * such idle minutes but not a pause, and one for 30 days outlasts a pause as well.
 */
const NOT_KEPT = { saveCredentials: false, sessionOnly: false };
const FOR_SESSION = { saveCredentials: false, sessionOnly: true };
const FOR_30_DAYS = { saveCredentials: true, sessionOnly: false };

async function open({ isInBrowser = false } = {}) {
  if (!isInBrowser) startFakePhone();
  const devices = await startSecurityDevices();
  const { demo } = devices;
  // The manager lives beside the section, so it is created here, and cleaned up with the test so
  // that it does not outlive it.
  const manager = new DeviceLoginManager();
  onTestFinished(() => manager.cleanup());
  // The dialog for messages is rendered too, because `answer` presses its buttons.
  render(
    <>
      <SecurityIntegrationsSection />
      <MessageDialog />
    </>,
  );
  // Counts on the side of the service, so a log-in that the app has merely forgotten, without
  // ending it, still shows.
  const countLogins = async () => (await demo.openLogins()).device;
  return { ...devices, countLogins };
}

/**
 * One device for each way to log in: a name with a password, or an access code alone.
 */
const credentials = {
  doors: new KZWEB2.SecurityIntegrationsDeviceCredsTraditional('admin', 'harbour'),
  burglarAlarm: new KZWEB2.SecurityIntegrationsDeviceCredsAccessCode('2468'),
};

/**
 * Returns without waiting for the answer, which tests need that hold the answer back.
 */
function sendLogin(name: keyof typeof credentials, keptFor = NOT_KEPT) {
  // One hour ahead. The clock is moved by 10 minutes at most in these tests, so no log-in expires
  // by accident.
  const expiration = new Date(Date.now() + 3_600_000);
  SecurityIntegrationsActions.performDeviceLogin({
    device: getDevice(name),
    credentials: credentials[name],
    expiration,
    ...keptFor,
  });
}

/**
 * Takes what `sendLogin` takes. It must not be used while answers are held, as it would wait in
 * vain for the device to be logged in.
 */
async function logIn(...login: Parameters<typeof sendLogin>) {
  sendLogin(...login);
  await expect.poll(() => getDevice(login[0]).isLoggedIn()).toBe(true);
}

test('a device keeps its name in a language that has that word, too', async () => {
  // This dictionary would turn "Doors" into "Türen". If the row translated the device's name, the
  // button "Doors" would not be found.
  KZ.setLocale(new Locale('de', [{ texts: new Map([['Doors', 'Türen']]) }]));
  onTestFinished(() => KZ.setLocale(undefined));
  await open();
  await expect.element(row('Doors')).toBeVisible();
});

test('each device tells how it stands, the last first, and only what can be logged in to takes a tap', async () => {
  const { demo, depot } = await open();
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Status: Connected *Login: Not Logged In/);
  await expect.element(row('Yard Gates')).toHaveAccessibleDescription(/Login: N\/A/);
  // The order comes from `compareDevices`, and the button that clears all follows after the
  // devices.
  expect(
    page
      .getByRole('button')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(['Old Barrier', 'Yard Gates', 'Burglar Alarm', 'Doors', 'Clear All Credentials']);
  // Nobody is logged in yet, so there is nothing to clear either.
  for (const name of ['Old Barrier', 'Yard Gates', 'Clear All Credentials']) expect(row(name)).toBeDisabled();

  // The tap only leaves a request in the store, which is the device object itself. The log-in then
  // comes from `logIn`.
  await row('Doors').click();
  expect(SecurityIntegrationsStore.getCurrentLoginRequest()).toBe(getDevice('doors'));
  await logIn('doors');
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Login: Logged In \(recorder\)/);

  // This changes the service alone, so the devices have to be fetched again before the row can
  // follow. The log-in then reads "N/A" although nobody logged out.
  await demo.setDevice(2, 1, { connection: 'lastCommandFailed' });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Status: Last command Failed/);
  await expect.element(row('Doors')).toBeDisabled();
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Login: N\/A/);
});

test('a connection says how old it is once its recorder tells no more, unless nobody knew what it was', async () => {
  const { demo, depot } = await open();
  getDevice('doors').connectionStatus = 99; // as of a recorder of a later version
  // The list now fails with 500, so the rows go on with the last known state and add its age.
  await demo.answer(KZWEB2.urls.securityIntegrationDevices, { status: 500 });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.element(row('Burglar Alarm')).toHaveAccessibleDescription(/Status: Connected \(as of /);
  // "Login" has to follow right after "Unknown", which leaves no room for an "as of".
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Status: Unknown *Login/);
});

test.each([
  { what: 'kept', keptFor: FOR_30_DAYS },
  { what: 'not kept', keptFor: NOT_KEPT },
])('a log-in that was $what counts no longer once it has expired', async ({ keptFor }) => {
  await open();
  await logIn('doors', keptFor);
  // Waits for the row to show the log-in first, so that "Not Logged In" below is a real change.
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Login: Logged In/);
  const login = { device: getDevice('doors'), username: 'admin', token: '1', sensorIds: [] };
  // The success is reported a second time, now with an end 100 ms ahead, which spares the test the
  // hour that `sendLogin` sets.
  const tokenExpiration = new Date(Date.now() + 100);
  SecurityIntegrationsActions.performDeviceLoginSuccess({ ...login, tokenExpiration, ...keptFor });
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Not Logged In/);
  // For the kept log-in this also shows that nothing kept is left behind to be cleared.
  await expect.element(clearAll).toBeDisabled();
});

test('a log-in that is not kept ends a few minutes after its last use, also on the web service', async () => {
  const { demo, countLogins } = await open();
  // Without a value of its own the spy passes on the real time, which `started` reads below. Only
  // `Date.now` is replaced, so timers and polling go on as usual.
  const now = vi.spyOn(Date, 'now');
  onTestFinished(() => void now.mockRestore());
  const started = Date.now();
  // Counts from the start and not from the last call: `pass(8)` after `pass(4)` is minute 8, not
  // 12.
  const pass = (minutes: number) => now.mockReturnValue(started + minutes * 60_000);
  // Uses the log-in to the doors by unlocking one, and resolves once the sensor is no longer busy,
  // whether or not the action was carried out.
  const act = () => {
    const { unlock } = KZWEB2.securityIntegrationsSensorAction;
    SecurityIntegrationsActions.performSensorAction({ sensor: getSensor('frontDoorLock'), action: unlock });
    return expect.poll(() => SecurityIntegrationsStore.isSensorBusy(getSensor('frontDoorLock'))).toBe(false);
  };
  now.mockReturnValue(started);
  await logIn('doors');
  await logIn('burglarAlarm', FOR_SESSION);
  // The use at minute 4 starts the wait anew. Minute 8 is 4 minutes after it and still counts,
  // minute 10 is 6 minutes after it and does not.
  pass(4);
  await act();
  pass(8);
  expect(getDevice('doors').isLoggedIn()).toBe(true);
  pass(10);
  expect(getDevice('doors').isLoggedIn()).toBe(false);
  await act();
  await expect.element(row('Doors')).toHaveAccessibleDescription(/Not Logged In/);
  // Not used for 10 minutes, but kept for the session, so idle time does not end it. It is the one
  // log-in that the service counts below.
  await expect.element(row('Burglar Alarm')).toHaveAccessibleDescription(/Login: Logged In/);
  await expect.poll(countLogins).toBe(1);
  // Only the unlocking of minute 4 reached the service; that of minute 10 had no log-in any more.
  expect(await demo.sensorActions()).toHaveLength(1);
});

describe('a log-out', () => {
  test('asks first, and ends the log-in on the web service, also a kept one after a restart', async () => {
    const { countLogins } = await open();
    await logIn('doors', FOR_30_DAYS);
    // The device loses its token while the kept log-in stays in the store, so the log-out has to
    // end on the service what the device itself no longer knows.
    Object.assign(getDevice('doors'), { token: null, tokenExpiration: null }); // as after a restart
    await row('Doors').click();
    await answer('No');
    expect(await countLogins()).toBe(1);
    await row('Doors').click();
    await answer('Yes');
    await expect.element(row('Doors')).toHaveAccessibleDescription(/Not Logged In/);
    expect(await countLogins()).toBe(0);
  });

  async function logOut() {
    await row('Doors').click();
    await answer('Yes');
  }

  test('that has no answer leaves the log-in as it is, and says so', async () => {
    const { demo } = await open();
    await logIn('doors', FOR_30_DAYS);
    // Only the log-out fails. A 500 does not tell whether the service has ended the log-in, so the
    // row must not claim that it has.
    await demo.answer({ path, method: 'DELETE' }, { status: 500 });
    await logOut();
    const told = 'No answer about Doors. The action may have been carried out.';
    await expect.element(page.getByRole('dialog')).toHaveTextContent(told);
    await answer('OK');
    await expect.element(row('Doors')).toHaveAccessibleDescription(/Login: Logged In/);
  });

  test('ends a log-in that the web service no longer knows', async () => {
    const { demo } = await open();
    await logIn('doors', FOR_30_DAYS);
    // The service drops the log-in by itself. The log-out that follows finds none, which counts as
    // done, unlike the 500 above.
    await demo.endDeviceLogin(2, getDevice('doors').id);
    await logOut();
    await expect.element(row('Doors')).toHaveAccessibleDescription(/Not Logged In/);
    await expect.element(clearAll).toBeDisabled();
  });
});

test('"Clear All Credentials" logs out everywhere, also of what is on its way', async () => {
  const { demo, countLogins } = await open();
  await logIn('doors', FOR_30_DAYS);
  await demo.hold(path);
  // Not `logIn`, since the answer is held until everything has been cleared.
  sendLogin('burglarAlarm', FOR_SESSION);
  await clearAll.click();
  await answer('Yes');
  // The button goes off while the answers are still held, so clearing does not wait for the
  // service.
  await expect.element(clearAll).toBeDisabled();
  await demo.release(path);
  await expect.poll(countLogins).toBe(0);
  // The late answer to the burglar alarm's log-in must bring nothing back, neither into the store
  // nor to the device.
  expect(SecurityIntegrationsStore.toStorageData()).toEqual({ credentials: [] });
  expect(getDevice('burglarAlarm').isLoggedIn()).toBe(false);
});

describe('a pause', () => {
  test('ends what is not kept for 30 days, and the next action asks again', async () => {
    const { countLogins } = await open();
    await logIn('doors', FOR_30_DAYS);
    await logIn('burglarAlarm', FOR_SESSION);
    // `true` is the pause and `false` the return. The count is awaited in between, so the log-out
    // belongs to the pause and not to the return.
    ApplicationActions.setRunState(true);
    await expect.poll(countLogins).toBe(1);
    ApplicationActions.setRunState(false);
    await expect.element(row('Burglar Alarm')).toHaveAccessibleDescription(/Not Logged In/);
    await expect.element(row('Doors')).toHaveAccessibleDescription(/Login: Logged In/);
  });

  test.each([
    { what: 'not kept', keptFor: NOT_KEPT, left: 0 },
    { what: 'kept for 30 days', keptFor: FOR_30_DAYS, left: 1 },
  ])('that comes before the answer leaves $left log-ins that are $what', async ({ keptFor, left }) => {
    const { demo, countLogins } = await open();
    await demo.hold(path);
    sendLogin('doors', keptFor);
    // The request must have arrived before the pause, or the pause would not fall between request
    // and answer.
    await expect.poll(() => demo.requests(path)).toHaveLength(1);
    ApplicationActions.setRunState(true);
    await demo.release(path);
    // Waits until the app has dealt with the late answer; before that the count could still
    // change.
    await expect.poll(() => SecurityIntegrationsStore.getState().activeLogins).toEqual([]);
    await expect.poll(countLogins).toBe(left);
    expect(getDevice('doors').isLoggedIn()).toBe(left > 0);
  });
});

test('a log-in that is answered after its recorder was switched off is ended again', async () => {
  const { demo, depot, countLogins } = await open();
  await demo.hold(path);
  sendLogin('doors', FOR_30_DAYS);
  await expect.poll(() => demo.requests(path)).toHaveLength(1);
  ServerActions.disableServer(depot);
  await demo.release(path);
  // The first request is the log-in, the second the log-out that its late answer sets off. Even a
  // log-in meant for 30 days is not left behind here.
  await expect.poll(() => demo.requests(path)).toHaveLength(2);
  await expect.poll(countLogins).toBe(0);
});

test.each([
  { what: 'switching a recorder off', end: ServerActions.disableServer, left: 1 },
  {
    what: 'deleting its web service',
    // Deletes the service that the recorder belongs to, after which even kept log-ins end.
    end: ({ service }: KZWEB2.Server) => ServiceActions.deleteService(service),
    left: 0,
  },
])('$what leaves $left log-ins that are kept, and none that is not', async ({ end, left }) => {
  const { depot, countLogins } = await open();
  await logIn('doors', FOR_30_DAYS);
  await logIn('burglarAlarm');
  end(depot);
  // Waits for the log-outs that are on their way, or the count could be read too early.
  await farewellsHeard();
  expect(await countLogins()).toBe(left);
  expect(SecurityIntegrationsStore.getState().loginData).toHaveLength(left);
});

describe('whoever logs in to the recorder', () => {
  const { none, explicit } = ServerLoginTypes;

  /** The same server log-in as the user's, with two kept log-ins to devices. */
  async function openKept(loginType: ServerLoginType = explicit, isInBrowser = false) {
    const { depot, countLogins } = await open({ isInBrowser });
    // The recorder's user is "ann" with the password "a". Whoever is typed later has the password
    // "b", so "ann" stands for a new password alone and "ben" for somebody else.
    ServerActions.updateServerSettings({ server: depot, loginType, username: 'ann', password: 'a' });
    await logIn('doors', FOR_30_DAYS);
    await logIn('burglarAlarm', FOR_SESSION);
    const type = async (username: string) => {
      await saveLogin(depot, { passthrough: false, username, password: 'b' });
      await farewellsHeard();
    };
    /** Gives how many log-ins the recorder has then, and how many the user can use. */
    const succeed = async () => {
      // The success is reported directly, so no recorder checks the name. Typing alone never gets
      // this far.
      ServerActions.performLoginSuccess(depot, explicit);
      SecurityIntegrationsActions.fetchDevices(depot);
      await expect.poll(SecurityIntegrationsStore.getAllDevices).not.toEqual([]);
      await farewellsHeard();
      // Keeps the devices for which the store has credentials that the present user may use.
      const usable = SecurityIntegrationsStore.getAllDevices().filter(
        SecurityIntegrationsStore.getCredentialsForDevice,
      );
      return [await countLogins(), usable.length];
    };
    return { depot, type, succeed };
  }

  // Whose log-ins they are is settled when a log-in succeeds, not while typing: "anm" never
  // succeeds, so "ann" after it still finds both. Where `before` is missing, the recorder has its
  // own log-in as "ann".
  test.each([
    { what: 'under another name opens no door in that of the user before', typed: ['ben'], left: 0 },
    { what: 'under another name in a browser opens none either', typed: ['ben'], isInBrowser: true, left: 0 },
    { what: 'under a name after everybody opens none either', before: none, typed: ['ann'], left: 0 },
    { what: 'with a new password alone keeps the log-ins to its devices', typed: ['ann'], left: 2 },
    { what: 'after a mistyped name keeps them as well', typed: ['anm', 'ann'], left: 2 },
  ])('$what', async ({ before, typed, isInBrowser, left }) => {
    const { type, succeed } = await openKept(before, isInBrowser);
    for (const name of typed) await type(name);
    // Both numbers must agree: a log-in that the user can't use must not stay open on the service
    // either.
    expect(await succeed()).toEqual([left, left]);
  });

  test.each([
    { name: 'ann', usable: 2, what: 'goes on with what they have kept' },
    { name: 'ben', usable: 0, what: 'leaves what somebody else has kept, who may be in another window' },
  ])(
    'in a new window of a browser, which stores no log-in to a recorder, $what',
    async ({ name, usable }) => {
      const { depot, type, succeed } = await openKept(explicit, true);
      // The way through JSON gives a copy, as storage would, which later changes to the store
      // can't reach.
      const stored = JSON.parse(JSON.stringify(SecurityIntegrationsStore.toStorageData()));
      ServerActions.disconnectServer(depot);
      const serverKey = getServerKey(depot);
      // The recorder is known to have its own log-in, but under which name is not stored, so the
      // app learns it only from what is typed.
      ServerActions.loadStorageData({
        servers: [{ serverKey, enabled: true, loginType: explicit, hasOwnLogin: true }],
      });
      SecurityIntegrationsActions.loadStorageData(stored);
      await type(name);
      // The service still has both log-ins for "ben" as well, because "ann" may be using them
      // elsewhere.
      expect(await succeed()).toEqual([2, usable]);
      await logIn('doors', FOR_30_DAYS);
      const { credentials: kept } = SecurityIntegrationsStore.toStorageData();
      // For "ann" the new log-in replaces the one she had kept for the same doors, which leaves 1.
      // For "ben" it stands beside hers, which makes 2.
      expect(kept).toHaveLength(usable > 0 ? 1 : 2);
    },
  );
});

test('a reset of all data ends every log-in, also a kept one after a restart', async () => {
  const { countLogins } = await open();
  await logIn('doors', FOR_30_DAYS);
  await logIn('burglarAlarm');
  // The kept log-in now has no token, as in the log-out after a restart, and the reset has to end
  // it all the same.
  Object.assign(getDevice('doors'), { token: null, tokenExpiration: null });
  ApplicationActions.resetAllData();
  await expect.poll(countLogins).toBe(0);
});

test.each([
  { what: 'a backup brings back', commit: undefined },
  {
    what: 'come back after a backup that fails',
    // Fails at the last step of the import, so the old configuration has to be put back.
    commit: () => {
      throw new Error('The disk is full.');
    },
  },
])('the log-ins that $what stay valid, and the others end', async ({ commit }) => {
  const { countLogins } = await open();
  await logIn('doors', FOR_30_DAYS);
  await logIn('burglarAlarm', FOR_SESSION);
  const { storageKey, toExportData } = SecurityIntegrationsStore;
  // Holds only this store's share, taken before the import. The log-in to the doors is in it, that
  // of the burglar alarm for the session is not.
  const backup = { [storageKey]: toExportData(true) };
  try {
    stateContainer.dispatch(importStorageData(backup, commit));
  } catch {
    // The old configuration is back.
  }
  await farewellsHeard();
  // The doors stay logged in and the burglar alarm does not, whether the import went through or
  // failed.
  expect(await countLogins()).toBe(1);
  expect(toExportData(true)).toEqual(backup[storageKey]);
});
