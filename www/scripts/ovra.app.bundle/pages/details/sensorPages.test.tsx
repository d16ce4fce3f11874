/*
 * Draws the door, partition and zone pages on their own, without the application around them, on
 * top of demo security devices. A test puts the target into a page's store, renders the page
 * through onScreen, and swaps or closes it with redraw, which stands in for navigation. Most of
 * the tests follow the cameras around a sensor: which ones reach the panel group, in what order,
 * what the page says when they are doubtful or fail to load, and how many requests a reopened page
 * makes. The demo server can be told to fail, to hold back its answers or to give others.
 */
import { LIFETIME } from '@brinmoor/chain/renewWhileShown';
import { askAs } from '@brinmoor/chain/wish';
import { RendererContextWrapper } from '@brinmoor/renderer';
import { uniq } from 'es-toolkit';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { deviceIds } from '../../../../../demo/site/depot/securityDevices';
import { render } from '../../../../../test/browser/render';
import { getDevice, getSensor, startSecurityDevices } from '../../../../../test/browser/securityDevices';
import { stopPolls } from '../../../../../test/browser/stopPolls';
import * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import DoorsPageActions from '../../actions/DoorsPageActions';
import PartitionsPageActions from '../../actions/PartitionsPageActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import { RequestStatusTypes } from '../../libs/RequestStatusTypes';
import { SecurityIntegrationsPoll } from '../../monitors/SecurityIntegrationsPoll';
import { selectSource } from '../../panels/selectSource';
import AssociationStore from '../../stores/AssociationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { DoorPage } from '../door/DoorPage';
import { listDoorSensors } from '../door/DoorSensorsList';
import { PartitionPage } from '../partition/PartitionPage';
import { ZonePage } from '../zone/ZonePage';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
const getPanelNames = (id: string) => PanelStore.getCameras(id).map(({ camera }) => camera.name);

/** A page on a screen, with what keeps its states polled. Its panels stay without a picture. */
const onScreen = (content: ReactNode, isPolled = true) => (
  <div style={{ position: 'fixed', inset: 0 }}>
    {isPolled && <SecurityIntegrationsPoll />}
    <RendererContextWrapper playbackEngines={[]} onSelectSource={selectSource}>
      {content}
    </RendererContextWrapper>
  </div>
);

test('the page of a partition and that of a zone each keep to their own, with its cameras', async () => {
  const { depot } = await startSecurityDevices();
  ServerActions.fetchCameras(depot);
  PartitionsPageActions.setTargetSensor(getSensor('warehouse'));
  const { redraw, unmount } = render(onScreen(<PartitionPage />));
  await expect.element(title('Warehouse')).toBeVisible();
  const around = ['Loading Dock', 'Container Yard', 'Packing Hall'];
  await expect.poll(() => getPanelNames('partitionAssociations')).toEqual(around);
  await button('Roller Door').click();

  // Drawing the zone page in the same place unmounts the partition page, so its clean-up runs just
  // as it would on a page change.
  redraw(onScreen(<ZonePage />));
  await expect.element(title('Roller Door')).toBeVisible();
  await expect.poll(() => getPanelNames('zoneAssociations')).toEqual(['Loading Dock']);
  expect(getPanelNames('partitionAssociations')).toEqual([]);
  redraw(onScreen(<PartitionPage />));
  await expect.element(title('Warehouse')).toBeVisible();
  // The targets live in the stores and not in the pages, so either page comes back with the same
  // sensor after the other was shown.
  redraw(onScreen(<ZonePage />));
  await expect.element(title('Roller Door')).toBeVisible();

  // With the whole tree gone, the panel group and both kinds of subscription have to be empty, or
  // something would be kept going for a page that nobody sees.
  unmount();
  await expect.poll(() => getPanelNames('zoneAssociations')).toEqual([]);
  const { deviceSubscriptions, sensorSubscriptions } = SecurityIntegrationsStore.getState();
  expect([deviceSubscriptions, sensorSubscriptions]).toEqual([{}, {}]);
});

test('a camera that may belong to a sensor of another device comes last, and the page says so', async () => {
  const { depot } = await startSecurityDevices();
  const { id, type } = getSensor('rollerDoor');
  // It has the id and type of the roller door but sits on another device. An association names
  // only an id and a type, as the answers further down show, so it can't tell the two sensors
  // apart.
  const other = new KZWEB2.SecurityIntegrationsDeviceSensor(getDevice('oldBarrier'), id, 'Barrier', type);
  ServerActions.fetchCameras(depot);
  PartitionsPageActions.setTargetSensor(getSensor('warehouse'));
  // The poll is left out, so that it doesn't work against the sensor that is put into the store by
  // hand below.
  render(onScreen(<PartitionPage />, false));
  await expect.poll(() => getPanelNames('partitionAssociations')).toHaveLength(3);
  const note = page.getByText(/^May show another place/);
  await expect.element(note).not.toBeInTheDocument();

  // From here on the id stands for two sensors. Loading Dock, first until now, becomes doubtful,
  // moves behind Container Yard and Packing Hall, and is named in the note.
  SecurityIntegrationsActions.fetchSensorsSuccess(other.device, [other]);
  await expect.element(note).toHaveTextContent('May show another place: Loading Dock');
  const around = ['Container Yard', 'Packing Hall', 'Loading Dock'];
  await expect.poll(() => getPanelNames('partitionAssociations')).toEqual(around);
});

test('a page whose cameras could not be asked for says so, and shows them once it is opened again', async () => {
  const { demo, depot } = await startSecurityDevices();
  // The failure is set up before anything is drawn, so that the first request of the page already
  // meets it.
  await demo.answer('associationscamera.web', { status: 500 });
  ServerActions.fetchCameras(depot);
  DoorsPageActions.setTargetDoor(getSensor('mainGate'));
  const { redraw } = render(onScreen(<DoorPage />));
  await expect.element(page.getByText('The cameras nearby could not be loaded.')).toBeVisible();
  // The page is closed before the server recovers, so the cameras can only come from the requests
  // made on opening it again.
  redraw(null);
  await demo.release('associationscamera.web');
  redraw(onScreen(<DoorPage />));
  await expect.element(button('View in Live')).toBeVisible();
});

/** The page of a door, beside which its camera is seen. */
async function openFrontDoor() {
  const { demo, depot } = await startSecurityDevices();
  stopPolls();
  ServerActions.fetchCameras(depot);
  DoorsPageActions.setTargetDoor(getSensor('frontDoor'));
  const { redraw } = render(onScreen(<DoorPage />));
  await expect.poll(() => getPanelNames('doorAssociations')).toEqual(['Front Door']);
  // The tests use this list to find a camera's id by its name and to count how many cameras could
  // be asked about.
  const cameras = CameraStore.getSourceCameras(depot, { disabled: true });
  return { demo, depot, redraw, cameras };
}

test('a page that is opened again shows the camera that belongs there by now, and doubts the one before', async () => {
  const { demo, depot, redraw, cameras } = await openFrontDoor();
  // Every camera must have its association before the page closes. Otherwise the reopened page
  // would still be loading some for the first time, and the test would say nothing about renewal.
  await expect.poll(() => AssociationStore.getAssociations(depot)).toHaveLength(cameras.length);
  redraw(null);

  vi.advanceTimersByTime(LIFETIME); // what has lately come isn't asked for
  // Sets what the server answers for one camera alone. Called without items, it says that the
  // camera belongs to nothing.
  const belong = (camera: string, ...items: { id: ItemId; type: number }[]) =>
    demo.answer(
      { path: 'associationscamera.web', camera: cameras.find(({ name }) => name === camera)?.id },
      { body: { success: true, association: { items } } },
    );
  // The door changes cameras: Front Door loses its association and Aisle 3 gets one with the id of
  // the door.
  await belong('Front Door');
  await belong('Aisle 3', {
    id: getSensor('frontDoor').id,
    type: KZWEB2.associationType.securityIntegrations,
  });
  redraw(onScreen(<DoorPage />));
  // The new camera takes the first place. The former one isn't dropped at once but goes to the
  // end, where the note marks it as doubtful.
  await expect.poll(() => getPanelNames('doorAssociations')).toEqual(['Aisle 3', 'Front Door']);
  await expect.element(page.getByText('May show another place: Front Door')).toBeVisible();
});

test('a page asks at once only for what belongs with its own cameras, and for nothing more once it has closed', async () => {
  const { demo, depot, redraw, cameras } = await openFrontDoor();
  // Equal states collapse into one, so a list with nothing but succeeded means that every camera
  // has been answered.
  const listStates = () => uniq(cameras.map(AssociationStore.getRequestState));
  await expect.poll(listStates).toEqual([RequestStatusTypes.succeeded]);
  // Closes the page, lets the given time pass, opens it again just until it has asked for
  // something, and returns how many association requests were made in all.
  const renewAfter = async (milliseconds: number) => {
    redraw(null);
    vi.advanceTimersByTime(milliseconds);
    await demo.forgetRequests();
    // Answers are held back so that the page closes while its first requests are still under way.
    // Otherwise the rest could follow before the test gets to close it.
    await demo.hold('associationscamera.web');
    redraw(onScreen(<DoorPage />));
    await expect.poll(() => demo.requests('associationscamera.web')).not.toEqual([]);
    redraw(null);
    await demo.release('associationscamera.web');
    // Whatever has waited has had its turn before this.
    await new Promise((resolve) => askAs({ rank: 'renewal' }, () => depot.getCameras(resolve)));
    // Counted only after the renewal queued above has had its turn, so requests that wrongly went
    // on after the closing would be included.
    return (await demo.requests('associationscamera.web')).length;
  };

  // After two seconds only the page's own camera is asked about again, and this door has just one.
  expect(await renewAfter(2000)).toBe(1);
  // After a full lifetime the other cameras are due as well, but the page closes before their
  // turn. Had they all been asked, the count would reach cameras.length.
  expect(await renewAfter(LIFETIME)).toBeLessThan(cameras.length / 2);
  // Requests cut short by the closing must not leave a camera in a loading or failed state.
  expect(listStates()).toEqual([RequestStatusTypes.succeeded]);
});

test('a door whose device leaves can no longer be acted on, and is back as soon as the device is', async () => {
  const { demo, depot } = await startSecurityDevices();
  const { yardGates } = deviceIds;
  DoorsPageActions.setTargetDoor(getSensor('mainGate'));
  render(onScreen(<DoorPage />));
  await expect.element(button('Unlock, Main Gate Lock')).toBeVisible();

  // Taking the device off the list and fetching at once spares the test the wait for the next
  // poll.
  await demo.setDevice(depot.id, yardGates, { isListed: false });
  SecurityIntegrationsActions.fetchDevices(depot);
  await expect.element(page.getByText('This door is not available')).toBeVisible();
  await expect.element(title('Door')).toBeVisible();
  await expect.element(button('Unlock, Main Gate Lock')).not.toBeInTheDocument();
  await demo.setDevice(depot.id, yardGates, { isListed: true });
  // The test doesn't fetch again: the return has to be picked up while the page stays open, with
  // the target still set from before.
  await expect.element(button('Unlock, Main Gate Lock')).toBeVisible();
  await expect.element(title('Main Gate')).toBeVisible();
});

test('a door lists what its own device has of it, by kind and name', () => {
  const { door, lock, reader } = KZWEB2.securityIntegrationsSensorType;
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.test'), 'Gate', '1', false);
  const [device, other] = [1, 2].map((id) => new KZWEB2.SecurityIntegrationsDevice(server, id));
  // Elements taken from an array may be undefined to the type checker. expect.fail never returns,
  // so both count as devices from here on.
  if (!device || !other) expect.fail();
  // The inputs are assigned afterwards, as the constructor is only given the device, id, name and
  // type.
  const create = (
    id: string | number,
    name: string,
    type: number,
    inputs: readonly (string | number)[] = [],
  ) => Object.assign(new KZWEB2.SecurityIntegrationsDeviceSensor(device, id, name, type), { inputs });
  // Of these inputs, 1 is the door itself and is left out, 9 belongs to a sensor of the other
  // device only, and 2, '3' and 4 match whether they are written as numbers or strings.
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
  // Kind comes before name: alpha (3) and Beta (2) are locks, while the other alpha (4) is a
  // reader and goes last.
  expect(list(gate)).toEqual(['3', '2', '4']);
  // A lock stands for itself in its own list. Its input 5 is removed as a reference to itself,
  // then the lock is added once, ahead of reader 4.
  expect(list(garden)).toEqual(['5', '4']);
});
