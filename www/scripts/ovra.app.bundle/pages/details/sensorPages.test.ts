/*
 * Runs the door, partition and zone pages inside the whole application, against a demo server that
 * holds one recorder. A test starts the demo, puts a target sensor into a page's store and only
 * then changes to that page, since the page reads its sensor from there. What it checks is the
 * visible headings and buttons, the cameras in each panel group and the subscriptions left in the
 * store. The last test needs no server: it fills the sensor store by hand and reads the sorted
 * list of a door.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { RecorderName } from '../../../../../demo/steering';
import { startDemo } from '../../../../../test/browser/demo';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import DoorsPageActions from '../../actions/DoorsPageActions';
import PartitionsPageActions from '../../actions/PartitionsPageActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import { PageTypes } from '../../libs/PageTypes';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { listDoorSensors } from '../door/DoorSensorsList';

/* The pages of a door, a partition and a zone within the whole application. */

const { live, door, partition, zone } = PageTypes;
const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
const getPanelNames = (id: string) => PanelStore.getCameras(id).map(({ camera }) => camera.name);
const findSensor = (name: string) =>
  SecurityIntegrationsStore.getAllSensors().find((sensor) => sensor.name === name) ?? expect.fail(name);

/** The live page of a user who knows the sensors of a recorder. */
async function start(recorder: RecorderName) {
  const demo = await startDemo({ recorders: [recorder] });
  await startApplication({
    ...withServices({ url: demo.url }),
    application: { newAppDialogDismissed: true },
  });
  // Sensors arrive some time after the start, and the tests look them up by name, so the helper
  // waits until the store has at least one.
  await expect.poll(SecurityIntegrationsStore.getAllSensors).not.toHaveLength(0);
  ApplicationActions.changePage(live);
  return demo;
}

beforeEach(() => page.viewport(390, 844));

test('the page of a partition and that of a zone each keep to their own, with its cameras', async () => {
  await start('depot');
  // findSensor throws while the name is unknown, and the poll tries again until it is there. The
  // wait in start is over with the first sensors, which need not include this one.
  await expect.poll(() => findSensor('Warehouse')).toBeDefined();
  PartitionsPageActions.setTargetSensor(findSensor('Warehouse'));
  ApplicationActions.changePage(partition);
  await expect.element(title('Warehouse')).toBeVisible();
  await expect
    .poll(() => getPanelNames('partitionAssociations'))
    .toEqual(['Loading Dock', 'Container Yard', 'Packing Hall']);

  await button('Zones').click();
  await button('Roller Door').click();
  await expect.element(title('Roller Door')).toBeVisible();
  await expect.poll(() => getPanelNames('zoneAssociations')).toEqual(['Loading Dock']);
  // The partition page has to empty its panel group when the zone page takes over, or its three
  // cameras would stay behind.
  expect(getPanelNames('partitionAssociations')).toEqual([]);
  await button('Back').click();
  await expect.element(title('Warehouse')).toBeVisible();
  // No target is set this time: the zone page has to find the one chosen earlier, even though the
  // user has gone back from it.
  ApplicationActions.changePage(zone);
  await button('View in Live').click();
  // The live page takes over exactly the camera of the zone, not those of the partition seen
  // before.
  expect(getPanelNames('live')).toEqual(['Loading Dock']);
  ApplicationActions.changePage(zone);
  await expect.element(title('Roller Door')).toBeVisible();

  ApplicationActions.changePage(PageTypes.licenses);
  const getSubscriptions = () => {
    const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
    return [deviceSubscriptions, sensorSubscriptions];
  };
  // Once no sensor page is open, both maps must be empty again. An entry left over would mean that
  // a page didn't give up its subscription.
  await expect.poll(getSubscriptions).toEqual([{}, {}]);
  expect(getPanelNames('zoneAssociations')).toEqual([]);
});

test('a door whose device leaves can no longer be acted on, and is back as soon as the device is', async () => {
  const demo = await start('testRoom');
  await expect.poll(() => findSensor('Right Door')).toBeDefined();
  const { device } = findSensor('Right Door');
  DoorsPageActions.setTargetDoor(findSensor('Right Door'));
  ApplicationActions.changePage(door);
  await expect.element(button('Unlock, Right Lock')).toBeVisible();
  await expect.element(page.getByText('Left Lock')).not.toBeInTheDocument();

  // The demo stops listing the device, and the explicit fetch lets the application learn of it at
  // once.
  await demo.setDevice(device.server.id, device.id, { isListed: false });
  SecurityIntegrationsActions.fetchDevices(device.server);
  await expect.element(page.getByText('This door is not available')).toBeVisible();
  // Without a sensor there is no name to show, so the heading falls back to the general title of
  // the page.
  await expect.element(title('Door')).toBeVisible();
  await expect.element(button('Unlock, Right Lock')).not.toBeInTheDocument();
  await demo.setDevice(device.server.id, device.id, { isListed: true });
  // Nothing is fetched by hand here. The application has to notice the return by itself, hence the
  // longer wait of ten seconds.
  await expect.element(button('Unlock, Right Lock'), { timeout: 10_000 }).toBeVisible();
  await expect.element(title('Right Door')).toBeVisible();
});

test('a door lists what its own device has of it, by kind and name', () => {
  const { door, lock, reader } = KZWEB2.securityIntegrationsSensorType;
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.test'), 'Gate', '1', false);
  const [device, other] = [1, 2].map((id) => new KZWEB2.SecurityIntegrationsDevice(server, id));
  if (!device || !other) expect.fail();
  const create = (
    id: string | number,
    name: string,
    type: number,
    inputs: readonly (string | number)[] = [],
  ) => Object.assign(new KZWEB2.SecurityIntegrationsDeviceSensor(device, id, name, type), { inputs });
  // The inputs mix numbers and strings on purpose, as ids are compared as strings: 2 finds '2' and
  // '3' finds 3. The door's own id 1 is dropped, and 9 exists only on the other device, so it
  // finds nothing.
  const gate = create(1, 'Gate', door, [1, 2, '3', 4, 9]);
  const garden = create(5, 'Garden', lock, [4, 5]);
  const sensors = [
    gate,
    create(4, 'alpha', reader),
    create('2', 'Beta', lock),
    create(3, 'alpha', lock),
    garden,
  ];
  SecurityIntegrationsActions.fetchSensorsSuccess(device, sensors);
  const strangers = [new KZWEB2.SecurityIntegrationsDeviceSensor(other, 9, 'Stranger', lock)];
  SecurityIntegrationsActions.fetchSensorsSuccess(other, strangers);

  const list = (one: typeof gate) => listDoorSensors(one).map(({ id }) => `${id}`);
  // Both locks come before the reader, and within the locks alpha (3) comes before Beta (2), so
  // capitals don't decide the order.
  expect(list(gate)).toEqual(['3', '2', '4']);
  // Garden is a lock and no door, so it is listed itself, once, although its inputs name it too.
  // As a lock it precedes reader 4.
  expect(list(garden)).toEqual(['5', '4']);
});
