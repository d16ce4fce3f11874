/** Opens doors, arms an alarm and switches a light, at once where that is allowed and behind log-ins elsewhere. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { deviceIds, sensorIds } from '../../../demo/site/depot/securityDevices';
import type { DeviceConnection } from '../../../demo/steering';
import { securityIntegrationsSensorAction as actions } from '../../../www/scripts/api-v2/head/securityIntegrationsTypes';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { button, openPage, openSettings, panel, title } from './user';

const DEPOT = 2;

/**
 * The text must match in full, so "Front Door" does not find the row of "Front Door Lock".
 */
const row = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByText(name, { exact: true }) });

/**
 * Looks within the named row alone, so the same word beside another device does not count. The
 * wait is itself the check.
 */
const see = (page: Page, name: string, state: string) =>
  row(page, name).getByText(state, { exact: true }).waitFor();

async function open(page: Page, list: 'Doors' | 'Partitions', name: string): Promise<void> {
  await openPage(page, list);
  await button(page, name).click();
  await title(page, name).waitFor();
}

test('doors, an alarm and a light do what a user wants, who logs in to each device only once', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });

  // Its `device` is the number of a device at the depot, and hides the `device` that `addDemo` has
  // given.
  const connect = (device: number, connection: DeviceConnection) =>
    demo.setDevice(DEPOT, device, { connection });
  connect(deviceIds.yardGates, 'lastCommandFailed'); // it does what it is told next all the same
  connect(deviceIds.doors, 'authenticating');
  await openPage(page, 'Doors');
  await page.getByText('Not connected: Doors, Old Barrier').waitFor();
  connect(deviceIds.doors, 'connectionSuccessful');
  await row(page, 'Front Door').waitFor();
  await row(page, 'Main Gate').getByText('Normal', { exact: true }).waitFor();
  await checkAccessibility(page);
  await button(page, 'Main Gate').click();
  await panel(page, 'Main Gate').waitFor();
  // No log-in is asked for on the way. The 10 seconds chosen below come back as the timeout 10 in
  // the list of commands at the end.
  await button(page, 'Temporarily Unlock, Main Gate Lock').click();
  await checkAccessibility(page);
  await page.getByText('10 Seconds', { exact: true }).click();
  await see(page, 'Main Gate Lock', 'Unlocked');
  await checkAccessibility(page);
  // Nobody presses Lock here: the lock closes again by itself once the ten seconds are over, and
  // so the list at the end has no lock command for this gate.
  await see(page, 'Main Gate Lock', 'Locked');
  await button(page, 'Back').click();

  await open(page, 'Doors', 'Front Door');
  await button(page, 'Unlock, Front Door Lock').click();
  await title(page, 'Doors').waitFor();
  await checkAccessibility(page);
  await page.getByLabel('Username', { exact: true }).fill('admin');
  await page.getByLabel('Password', { exact: true }).fill('harbour');
  // After the restart below, Lock is pressed and no log-in is filled in, so that step rests on
  // this choice.
  await page.getByText('Keep for 30 days', { exact: true }).click();
  await button(page, 'OK').click();
  // Unlock was pressed once, before the log-in, and has to be carried out after it without a
  // second press.
  await see(page, 'Front Door Lock', 'Unlocked');

  await device.load();
  await open(page, 'Doors', 'Front Door');
  await button(page, 'Lock, Front Door Lock').click();
  await see(page, 'Front Door Lock', 'Locked');
  await button(page, 'Back').click();

  await open(page, 'Partitions', 'Offices');
  await checkAccessibility(page);
  await button(page, 'Arm (Away), Offices').click();
  await page.getByLabel('Access Code', { exact: true }).fill('2468');
  await button(page, 'OK').click();
  await page.getByText(/^Armed \(Away\)/).waitFor();
  // The access code was given for arming, and disarming has to do without a second question.
  await button(page, 'Disarm, Offices').click();
  await page.getByText(/^Disarmed/).waitFor();
  await button(page, 'Office Windows').click();
  await title(page, 'Office Windows').waitFor();
  await checkAccessibility(page);
  await button(page, 'Bypass Zone, Office Windows').click();
  await see(page, 'Office Windows', 'Zone Bypassed');
  await button(page, 'Back').click();
  await title(page, 'Offices').waitFor();
  await button(page, 'Back').click();

  await openPage(page, 'Cameras');
  await button(page, 'Container Yard').click();
  await title(page, 'Live').waitFor();
  await panel(page, 'Container Yard').click();
  await checkAccessibility(page);
  await button(page, 'Turn On, Yard Lights').click();
  // The button names what the next press would do, so "Turn Off" tells that the light is on. Soft
  // Triggers calls the same state "Alarm", and "Normal" once the light is off again.
  await button(page, 'Turn Off, Yard Lights').waitFor();
  await button(page, 'Back').click();
  await openPage(page, 'Soft Triggers');
  await see(page, 'Yard Lights', 'Alarm');
  await checkAccessibility(page);
  await button(page, 'Yard Lights').click();
  await see(page, 'Yard Lights', 'Normal');

  await openSettings(page, 'SECURITY INTEGRATIONS');
  await checkAccessibility(page);
  await button(page, 'Clear All Credentials').click();
  await button(page, 'Yes').click();
  // The log-outs may reach the demo some time after the press, so the count is asked for again
  // until it is 0, for up to 30 seconds.
  await expect.poll(() => demo.openLogins().device, { timeout: 30_000 }).toBe(0);

  const { yardGates, doors, burglarAlarm } = deviceIds;
  // Compares the whole list in order, so a command that is missing, repeated or sent to the wrong
  // device fails. The timeout is 10 for the temporary unlocking and 0 for the others.
  expect(
    demo.sensorActions().map(({ device, sensor, action, timeout }) => [device, sensor, action, timeout]),
  ).toEqual([
    [yardGates, sensorIds.mainGateLock, actions.unlock, 10],
    [doors, sensorIds.frontDoorLock, actions.unlock, 0],
    [doors, sensorIds.frontDoorLock, actions.lock, 0],
    [burglarAlarm, sensorIds.offices, actions.armAway, 0],
    [burglarAlarm, sensorIds.offices, actions.disarm, 0],
    [burglarAlarm, sensorIds.officeWindows, actions.inputUnsupervised, 0],
  ]);
  expect(device.crashes).toEqual([]);
});
