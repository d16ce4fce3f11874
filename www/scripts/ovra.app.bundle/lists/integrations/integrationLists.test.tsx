/*
 * Runs the doors and partitions lists in a browser against a demo site, and checks what they show
 * while the answers of a recorder change, fail or stay away. The tests start the site, render one
 * or both lists, and then change sensors, devices or answers through demo, or call actions
 * directly. Where a change has to arrive by polling, SecurityIntegrationsPoll is rendered beside
 * the list. Without it, a list learns just what actions bring or what it asks for itself.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { deviceIds, sensorIds } from '../../../../../demo/site/depot/securityDevices';
import { calmDown, nextTurn } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import { getSensor, startSecurityDevices } from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import { urls } from '../../../api-v2/head/urls';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import UiStateActions from '../../actions/UiStateActions';
import { SecurityIntegrationsPoll } from '../../monitors/SecurityIntegrationsPoll';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { isDeviceListDue } from '../../utils/sensorLists';
import { DoorsList } from '../doors/DoorsList';
import { PartitionsList } from '../partitions/PartitionsList';
import { ADDITIONAL_LIST_OPTIONS } from '../partitions/partitionSelections';

const { zoneAlarm, zoneOpen, doorForcedOpen, unlocked } = KZWEB2.securityIntegrationsSensorState;
/**
 * The exact match tells "Main Gate" from "Main Gate Lock". A row's button is named by the sensor
 * alone, while its state belongs to the description.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });
const rows = () => page.getByRole('listitem');

/** Forgets what the recorder has listed, and asks for it as a start does. */
function startAnew(recorder: KZWEB2.Server): void {
  ServerActions.disableServer(recorder);
  ServerActions.enableServer(recorder);
  ServerActions.performLoginSuccess(recorder, ServerLoginTypes.none);
  SecurityIntegrationsActions.fetchDevices(recorder);
}

const type = (text: string) => userEvent.fill(page.getByLabelText('Filter', { exact: true }), text);

test('an empty list of alerts and alarms shows the alarm that begins', async () => {
  const { demo, depot } = await startSecurityDevices();
  // The choice is made before rendering, so the list opens narrowed and empty. The alarm then
  // begins in a sensor that has no row, which is the case that isNarrowed in useListUpdates is
  // for.
  UiStateActions.setListSelection({ id: 'partitions', selected: ADDITIONAL_LIST_OPTIONS.alertAlarm.key });
  render(
    <>
      <SecurityIntegrationsPoll />
      <PartitionsList id="partitions" />
    </>,
  );
  await expect.element(page.getByText('No Available Partitions')).toBeVisible();
  await demo.setSensor(depot.id, deviceIds.burglarAlarm, sensorIds.rollerDoor, { status: [zoneAlarm] });
  // Its partition has no alarm of its own, and so it stands by itself.
  await expect.element(row('Roller Door')).toBeVisible();
  // The locator has to match a single element, so this also shows that the alarm is the only row.
  await expect.element(rows()).toHaveTextContent(/Zone Alarm/);
});

test('a filter for a state finds the door that comes into it, and names the devices out of reach', async () => {
  const { demo, depot } = await startSecurityDevices();
  render(
    <>
      <SecurityIntegrationsPoll />
      <DoorsList id="doors" />
    </>,
  );
  await expect.element(row('Side Gate Lock')).toBeVisible(); // belongs to no door
  await expect.element(row('Main Gate Lock')).not.toBeInTheDocument();
  await expect.element(row('Car Park Barrier')).not.toBeInTheDocument();
  await expect.element(page.getByText('Not connected: Old Barrier')).toBeVisible();
  await type('forced');
  await expect.element(rows()).not.toBeInTheDocument();
  // The workshop has no row at this moment, since its state doesn't match the filter yet. The list
  // has to hear of the change all the same.
  await demo.setSensor(depot.id, deviceIds.doors, sensorIds.workshop, { status: [doorForcedOpen] });
  await expect.element(row('Workshop')).toBeVisible();
  await type('unlocked');
  await expect.element(rows()).not.toBeInTheDocument();
  // The changed sensor is the lock, which has no row of its own. The door is found because
  // containsText also asks for its open lock.
  await demo.setSensor(depot.id, deviceIds.yardGates, sensorIds.mainGateLock, { status: [unlocked] });
  await expect.element(row('Main Gate')).toBeVisible();

  await demo.setDevice(depot.id, deviceIds.oldBarrier, { connection: 'connectionSuccessful' });
  // The filter is cleared before the check, as "unlocked" could still hide the barrier.
  await type('');
  await expect.element(row('Car Park Barrier')).toBeVisible();
  await expect.element(page.getByText('Not connected')).not.toBeInTheDocument();
});

test('the lists say that an action waits for its recorder', async () => {
  const { depot } = await startSecurityDevices();
  render(
    <>
      <DoorsList id="doors" />
      <PartitionsList id="partitions" />
    </>,
  );
  await expect.element(row('Warehouse')).toBeVisible();
  // The login fails before the actions are called, so that they stay waiting. With a recorder in
  // reach, they could be over before the lists are checked.
  ServerActions.performLoginError(depot, ServerLoginTypes.none);
  const { unlock, armAway } = KZWEB2.securityIntegrationsSensorAction;
  // The action goes to the lock, but the row that must tell of it is that of the door.
  SecurityIntegrationsActions.performSensorAction({ sensor: getSensor('mainGateLock'), action: unlock });
  SecurityIntegrationsActions.performSensorAction({ sensor: getSensor('warehouse'), action: armAway });
  for (const name of ['Main Gate', 'Warehouse'])
    await expect.element(row(name)).toHaveAccessibleDescription(/\(Sending Action\)/);
});

test('a list that has failed to load shows its doors once their recorder answers', async () => {
  const { demo, depot } = await startSecurityDevices();
  const devices = 'securityintegrations.web/devices';
  // The failing answer is set before startAnew, because that sends the request that has to fail.
  await demo.answer(devices, { status: 500 });
  startAnew(depot);
  render(
    <>
      <SecurityIntegrationsPoll />
      <DoorsList id="doors" />
    </>,
  );
  await expect.element(page.getByText('Loading has failed')).toBeVisible();
  // DeviceNotices leaves out missing recorders while the list is empty, so just the text in place
  // of the rows names this one. A second notice would give the locator two matches and fail the
  // test.
  await expect.element(page.getByText('Nothing has come from Harbour Depot.')).toBeVisible(); // said once
  await demo.answer(devices);
  await expect.element(row('Main Gate')).toBeVisible();
});

test('a recorder from which nothing has come is named above the rows of others, until it answers', async () => {
  const { demo, service, depot } = await startSecurityDevices();
  const shop = new KZWEB2.Server(service, 'Shop', '9', false);
  const { explicit, none } = ServerLoginTypes;
  // A held login keeps the shop between success and failure: nothing has come from it, but no
  // notice may appear yet.
  await demo.hold(urls.login);
  const logIn = () => ServerActions.performLogin(shop, explicit, 'ann', 'harbour');
  ServiceActions.fetchServersSuccess(service, [depot, shop]);
  ServerActions.enableServer(shop);
  logIn();
  render(
    <>
      <DoorsList id="doors" />
      <PartitionsList id="partitions" />
    </>,
  );
  await expect.element(row('Main Gate')).toBeVisible();
  await expect.element(row('Warehouse')).toBeVisible();
  // The rows are awaited first, so that the missing notices are checked in lists that have loaded.
  const notices = page.getByText('Nothing has come from');
  expect(notices.elements()).toHaveLength(0);

  ServerActions.performLoginError(shop, explicit);
  // Two, because both lists are rendered and each names the shop once.
  await expect.poll(() => notices.elements()).toHaveLength(2);
  expect(notices.first().element().textContent).toBe('Nothing has come from Shop.');
  // Another attempt is not an answer, so the notices have to stay. The turn is awaited because the
  // count is already 2 and polling for it would pass before the lists could react.
  logIn();
  await nextTurn();
  expect(notices.elements()).toHaveLength(2);

  ServerActions.performLoginSuccess(shop, explicit);
  // An empty list counts as an answer. findMissingPeers looks for the recorder's key among the
  // devices, and the key is there even when no device is.
  SecurityIntegrationsActions.fetchDevicesSuccess(shop, []);
  await expect.poll(() => notices.elements()).toHaveLength(0);
  ServerActions.performLoginError(depot, none);
  await nextTurn();
  await expect.element(row('Main Gate')).toBeVisible();
  expect(notices.elements()).toHaveLength(0); // its doors are still listed
});

test('devices that were off the list of their recorder at the start are found when a list opens, or stays empty', async () => {
  const { demo, depot } = await startSecurityDevices();
  const list = (device: number, isListed: boolean) => demo.setDevice(depot.id, device, { isListed });
  // Both devices leave the list before the new start, which therefore finds just the other two.
  await list(deviceIds.yardGates, false);
  await list(deviceIds.burglarAlarm, false);
  startAnew(depot);
  await expect.poll(SecurityIntegrationsStore.getAllDevices).toHaveLength(2);

  await list(deviceIds.yardGates, true);
  // A list asks for devices once, when it opens, and only where isDeviceListDue says so. Opened
  // earlier, it would ask for nothing and never show the gate.
  await expect.poll(() => isDeviceListDue(depot)).toBe(true);
  const doors = render(<DoorsList id="doors" />); // as long as nothing is polled
  await expect.element(row('Main Gate')).toBeVisible();
  doors.unmount();

  render(
    <>
      <SecurityIntegrationsPoll />
      <PartitionsList id="partitions" />
    </>,
  );
  await expect.element(page.getByText('No Available Partitions')).toBeVisible();
  // A request from the opening that is still under way could find the alarm device. Once things
  // are calm, only the polling for an empty list can.
  await calmDown(); // what the opening has asked for
  await list(deviceIds.burglarAlarm, true);
  await expect.poll(() => rows().elements()).toHaveLength(3);
});

test.each([
  { what: 'devices', isPartial: false },
  { what: 'sensors', isPartial: true },
])(
  'doors stay while a recorder may have told of no $what by mistake, and come back when it did',
  async ({ isPartial }) => {
    const { demo, depot } = await startSecurityDevices();
    render(
      <>
        <SecurityIntegrationsPoll />
        <DoorsList id="doors" />
      </>,
    );
    await expect.element(row('Main Gate')).toBeVisible();
    const path = `securityintegrations.web/${isPartial ? 'sensors' : 'devices'}`;
    // One body serves both cases, since it has an empty list under either name.
    await demo.answer(path, { body: { success: true, devices: [], sensors: [] } });
    // Only the clock of performance is faked. Other timers run on, so polling and expect.poll
    // still work, while the faked time moves by one second with each findLater.
    vi.useFakeTimers({ toFake: ['performance'] });
    // Registered at once, so that the real clock also returns when a check below fails.
    onTestFinished(() => void vi.useRealTimers());
    const findLater = () => {
      vi.advanceTimersByTime(1000);
      SecurityIntegrationsActions.fetchDevices(depot);
      return page.getByText('No Available Doors').query();
    };
    // The doors must not give way at the first try. Polling then repeats findLater, and so adds
    // seconds and requests, until the empty text stands there.
    expect(findLater()).toBeNull();
    await expect.poll(findLater).toBeVisible();
    await demo.release(path);
    await expect.element(row('Main Gate')).toBeVisible();
  },
);

test('zones stand below their partition, and whatever a device makes of them, none is lost', async () => {
  await startSecurityDevices();
  render(<PartitionsList id="partitions" />);
  await expect.poll(() => rows().elements()).toHaveLength(3);
  await type('packing');
  // Filtering opens the partition that is left, so its zone is a row too: one and one make two.
  await expect.poll(() => rows().elements()).toHaveLength(2);
  await expect.element(row('Packing Hall Motion')).toBeVisible();
  await type('');

  const { zone, partition } = KZWEB2.securityIntegrationsSensorType;
  const device = SecurityIntegrationsStore.getAllDevices()[0] ?? expect.fail();
  const create = (id: number, kind: number, inputs: number[], status: number[] = []) =>
    Object.assign(new KZWEB2.SecurityIntegrationsDeviceSensor(device, id, `Sensor ${id}`, kind), {
      inputs,
      status,
    });
  // These inputs form no proper tree: zones 1 and 2 name each other, and partition 3 names itself,
  // zone 4 and a 99 that no sensor has. All four sensors must still get a row.
  SecurityIntegrationsActions.fetchSensorsSuccess(device, [
    create(1, zone, [2], [zoneOpen]),
    create(2, zone, [1]),
    create(3, partition, [3, 4, 99]),
    create(4, zone, []),
  ]);
  await type('Sensor');
  for (const id of [1, 2, 3, 4]) await expect.element(row(`Sensor ${id}`)).toBeVisible();
  // The second answer has zones alone. Number 1 moves to the end under another name, which its row
  // has to take over.
  const [renamed = expect.fail(), ...others] = [1, 2, 3, 4].map((id) => create(id, zone, []));
  SecurityIntegrationsActions.fetchSensorsSuccess(device, [
    ...others,
    Object.assign(renamed, { name: 'Sensor A' }),
  ]);
  await expect.element(row('Sensor A')).toBeVisible();
});

test('a state can be read to its end, where its age stands, however narrow the row is', async () => {
  await startSecurityDevices();
  render(
    <div style={{ width: 180 }}>
      <DoorsList id="doors" />
    </div>,
  );
  const state = page.getByText('Normal/Door Disarmed', { exact: true });
  await expect.element(state).toBeVisible();
  const line = state.element().closest('div') ?? expect.fail();
  // Text that ran past the edge would make scrollWidth the larger one, such as 240 against 150.
  // Equal widths mean that nothing is cut off at the side.
  expect(line.scrollWidth).toBe(line.clientWidth);
});
