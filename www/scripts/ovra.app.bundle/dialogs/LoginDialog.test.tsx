import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { connectSite, nextTurn } from '../../../../test/browser/connectedSite';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { finger } from '../../../../test/browser/finger';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { playHabit } from '../../../../test/browser/playHabit';
import { render } from '../../../../test/browser/render';
import { getDevice, getSensor, startSecurityDevices } from '../../../../test/browser/securityDevices';
import { findSecrets } from '../../../../test/findSecrets';
import { coverPageForField, keepFocusFromButtons } from '../../../../test/inside/habits/softKeyboard';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import { outdateCalls } from '../actions/outdatedCalls';
import SecurityIntegrationsActions from '../actions/SecurityIntegrationsActions';
import { MessageDialog } from '../common/components/MessageDialog';
import { moveAfterTap } from '../common/inputs/softKeyboard';
import { appFlux } from '../libs/appFlux';
import { Logger, LogLevel } from '../libs/Logger';
import SecurityIntegrationsStore from '../stores/SecurityIntegrationsStore';
import TapStore from '../stores/TapStore';
import { SecurityIntegrationActionManager } from '../utils/managers/SecurityIntegrationActionManager';
import { openStorage } from '../utils/storage/openStorage';
import { LoginDialog } from './LoginDialog';

const { unlock, lock, armAway } = KZWEB2.securityIntegrationsSensorAction;
const path = KZWEB2.urls.securityIntegrationsDeviceLogin;
const { SecurityIntegrationsDevice: Device, SecurityIntegrationsDeviceSensor: Sensor } = KZWEB2;

const dialog = page.getByRole('dialog');
const button = (name: string) => dialog.getByRole('button', { name, exact: true });
const username = dialog.getByLabelText('Username');
const password = dialog.getByLabelText('Password', { exact: true });

async function open() {
  const phone = startFakePhone();
  const devices = await startSecurityDevices();
  render(
    <>
      <MessageDialog />
      <LoginDialog />
    </>,
  );
  return { ...devices, phone };
}

const untilTapIsOver = () => new Promise<void>(moveAfterTap);

const act = (name: Parameters<typeof getSensor>[0], action: number) =>
  SecurityIntegrationsActions.performSensorAction({ sensor: getSensor(name), action, duration: 0 });

test('it names the action that waits, which is sent once after Enter, and nothing typed is left', async () => {
  const { demo } = await open();
  act('frontDoorLock', unlock);
  await expect.element(dialog).toHaveTextContent('Log in to continue with "Unlock" on Front Door Lock.');
  await expect.element(username).toHaveFocus();

  await userEvent.keyboard('{Enter}');
  await expect.element(username).toBeInvalid();
  expect(await demo.requests(path)).toEqual([]);

  await userEvent.keyboard('guard {Enter}gate'); // with a blank, as it may be pasted
  await expect.element(password).toHaveAttribute('type', 'password');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
  await expect.element(dialog).not.toBeInTheDocument();

  SecurityIntegrationsActions.dropDeviceLogin(getDevice('doors'));
  SecurityIntegrationsActions.addLoginRequest(getDevice('doors'));
  await expect.element(username).toHaveValue('');
  await expect.element(password).toHaveValue('');
  await expect.element(dialog).not.toHaveTextContent('continue');
});

test('where another site was set up alike, a log-in and a failure say at which one they are', async () => {
  const { demo, service } = await open();
  const { server } = listRecorder(service, '99');
  const [doors, gate] = [getDevice('doors'), getSensor('mainGateLock')];
  const yard = new Device(server, gate.device.id, gate.device.name);
  SecurityIntegrationsActions.fetchDevicesSuccess(server, [new Device(server, doors.id, doors.name), yard]);
  SecurityIntegrationsActions.fetchSensorsSuccess(yard, [new Sensor(yard, gate.id, gate.name)]);

  act('frontDoorLock', unlock);
  await expect.element(dialog).toHaveAccessibleName(`Harbour Depot - ${doors.name}`);
  await button('Cancel').click();
  await demo.answer({ path: KZWEB2.urls.securityIntegrationsDeviceSensors, method: 'POST' }, { status: 403 });
  act('mainGateLock', unlock);
  await expect
    .element(dialog)
    .toHaveTextContent('Unable to perform action on Harbour Depot - Main Gate Lock');
});

test('a tablet whose clock is a day behind opens a door', async () => {
  const { demo } = await open();
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 24 * 3_600_000);
  onTestFinished(() => now.mockRestore());
  act('frontDoorLock', unlock);
  await userEvent.fill(username, 'admin');
  await userEvent.fill(password, 'harbour');
  await button('OK').click();
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

test('"OK" takes the finger that taps it beside an open keyboard', async () => {
  playHabit(coverPageForField);
  await page.viewport(390, 700);
  const { demo } = await open();
  act('frontDoorLock', unlock);
  await userEvent.fill(username, 'admin');
  await userEvent.fill(password, 'harbour');
  await finger.tap(button('OK').element());
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

test('whoever taps "OK" too early goes on typing, also on an iPhone', async () => {
  playHabit(keepFocusFromButtons);
  await open();
  act('frontDoorLock', unlock);
  await userEvent.click(username);
  await finger.tap(button('OK').element());
  await expect.poll(() => username.element()).toHaveAttribute('aria-invalid');
  await untilTapIsOver();
  expect(document.activeElement).toBe(username.element());
});

test('a device with an access code asks for that, and two devices ask one after the other', async () => {
  const { demo } = await open();
  act('offices', armAway);
  act('frontDoorLock', unlock);
  await expect.element(dialog).toHaveAccessibleName('Burglar Alarm');
  await button('OK').click();
  await expect.element(dialog.getByLabelText('Access Code')).toBeInvalid();
  await expect.element(dialog.getByLabelText('Access Code')).toHaveFocus();
  await userEvent.fill(dialog.getByLabelText('Access Code'), '2468');
  await button('OK').click();
  await expect.element(dialog).toHaveAccessibleName('Doors');
  await expect.poll(() => demo.sensorActions()).toMatchObject([{ action: armAway }]);
});

test.each([
  { way: '"Cancel"', close: () => button('Cancel').click() },
  { way: 'the back button', close: async (phone: ReturnType<typeof startFakePhone>) => phone.pressBack() },
  {
    way: 'a refused log-in',
    close: async () => {
      await userEvent.fill(username, 'guard');
      await userEvent.fill(password, 'wrong');
      await button('OK').click();
      await expect.element(dialog).toHaveTextContent('Login to Doors failed.');
      await button('OK').click();
    },
  },
])('after $way, no later log-in sends what has waited', async ({ close }) => {
  const { demo, phone } = await open();
  act('frontDoorLock', unlock);
  await expect.element(username).toHaveFocus();
  await close(phone);
  await expect.element(dialog).not.toBeInTheDocument();

  SecurityIntegrationsActions.addLoginRequest(getDevice('doors'));
  await userEvent.fill(username, 'admin');
  await userEvent.fill(password, 'harbour');
  await button('OK').click();
  await expect.poll(() => getDevice('doors').isLoggedIn()).toBe(true);
  act('serverRoomLock', unlock); // whatever had waited would have been sent before it
  await expect
    .poll(async () => (await demo.sensorActions()).map(({ sensor }) => sensor))
    .toEqual([getSensor('serverRoomLock').id]);
});

test('while a log-in is on its way, a further action raises no second dialog, and goes along', async () => {
  const { demo } = await open();
  await demo.hold(path);
  act('frontDoorLock', unlock);
  await userEvent.fill(username, 'admin');
  await userEvent.fill(password, 'harbour');
  await button('OK').click();
  act('frontDoorLock', unlock);
  await expect.poll(() => demo.requests(path)).toHaveLength(1);
  expect(SecurityIntegrationsStore.getCurrentLoginRequest()).toBeUndefined();
  await demo.release(path);
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

/** A phone whose user has typed half of the log-in to a door. */
async function typeHalf() {
  const site = await connectSite({ recorders: ['depot'], serviceLogin: 'qdm' }, { useCredentials: false });
  const manager = new SecurityIntegrationActionManager();
  onTestFinished(() => manager.cleanup());
  render(<LoginDialog />);
  await expect.poll(SecurityIntegrationsStore.getAllSensors).not.toEqual([]);
  act('frontDoorLock', unlock);
  await userEvent.fill(username, 'admin');
  await site.demo.hold('auth.web');
  return site;
}

test('whoever has fetched the password elsewhere goes on typing, and logs in as soon as the recorder is back', async () => {
  const { demo, phone } = await typeHalf();
  phone.pause();
  await nextTurn();
  phone.resume();
  await expect.element(dialog).toHaveTextContent('Log in to continue with "Unlock" on Front Door Lock.');
  await expect.element(dialog).toHaveTextContent('Harbour Depot (Connecting)');
  await userEvent.fill(password, 'harbour');
  await userEvent.keyboard('{Enter}'); // which is too early
  await demo.release('auth.web');
  await expect.element(button('OK')).not.toHaveAttribute('aria-disabled');
  await expect.element(username).toHaveValue('admin');
  await button('OK').click();
  await expect.poll(() => demo.sensorActions()).toMatchObject([{ action: unlock }]);
});

test('a log-in waits for that to the recorder, which was lost without a word', async () => {
  const { demo } = await typeHalf();
  await demo.endSessions();
  await userEvent.fill(password, 'harbour');
  await button('OK').click();
  await expect.poll(() => TapStore.isOnItsWay(getSensor('frontDoorLock'))).toBe(true);
  await demo.release('auth.web');
  await expect.poll(() => demo.sensorActions()).toMatchObject([{ action: unlock }]);
});

test('in a dead spot, "OK" waits for the network, and nothing that was typed is lost', async () => {
  const { demo } = await open();
  act('frontDoorLock', unlock);
  await userEvent.fill(username, 'admin');
  await userEvent.fill(password, 'harbour');
  ApplicationActions.setOfflineState(true);
  await expect.element(button('OK')).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{Enter}');
  ApplicationActions.setOfflineState(false);
  await expect.element(button('OK')).not.toHaveAttribute('aria-disabled');
  await expect.element(password).toHaveValue('harbour');
  await button('OK').click();
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
});

async function logEverything() {
  const level = Logger.getLevel();
  onTestFinished(() => Logger.setLevel(level));
  Logger.setLevel(LogLevel.DEBUG);
  await Logger.reset();
}

test('a log-in kept for 30 days serves the next run without a question, and its token lies in the vault alone', async () => {
  const { demo, depot } = await open();
  localStorage.clear();
  const closeStorage = await openStorage();
  await logEverything();
  const wrong = 'my 5ec3e7 wörd';
  for (const typed of [wrong, 'harbour']) {
    act('frontDoorLock', unlock);
    await userEvent.fill(username, 'admin');
    await userEvent.fill(password, typed);
    await dialog.getByRole('radio', { name: 'Keep for 30 days' }).click();
    await button('OK').click();
    if (typed === wrong) await button('OK').click(); // "Login to Doors failed."
  }
  await expect.poll(() => demo.sensorActions()).toHaveLength(1);
  const { token } = getDevice('doors');
  const lockId = getSensor('frontDoorLock').id;

  closeStorage();
  outdateCalls(depot); // the next run hears no answer to this one
  appFlux.recycle('SecurityIntegrationsStore');
  onTestFinished(await openStorage());
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.poll(() => SecurityIntegrationsStore.getAllSensors().map(({ id }) => id)).toContain(lockId);
  expect(getDevice('doors').token).toBeNull();
  act('frontDoorLock', lock);
  await expect.poll(() => demo.sensorActions()).toHaveLength(2);
  await expect.element(dialog).not.toBeInTheDocument();
  expect(getDevice('doors').token).toBe(token);

  const seen = [
    JSON.stringify({ ...localStorage }),
    String(await Logger.getRecords()),
    document.body.innerHTML,
  ];
  expect(findSecrets(seen.join('\n'), [wrong, `${token}`])).toEqual([]);
  expect(localStorage.getItem('securityIntegrations')).toContain('"credential":"securityIntegrations.');
});
