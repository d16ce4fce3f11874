/*
 * Runs live panels in a browser against a demo site and checks what the bar of a camera's items
 * shows, and what taps on it send. A test first awaits `showCamera`, which loads the site, puts
 * the camera into a panel and renders it. It then changes the site through `report` or the demo
 * and reads back what was sent. Panels in focus are searched for buttons, the others for images.
 * What depends on an answer is polled, since neither fetches nor taps wait for one.
 */
import { RendererContextWrapper } from '@brinmoor/renderer';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { deviceIds, sensorIds } from '../../../../../demo/site/depot/securityDevices';
import { enlargeText } from '../../../../../test/browser/enlargeText';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger } from '../../../../../test/browser/finger';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { nextAction } from '../../../../../test/browser/nextAction';
import { render } from '../../../../../test/browser/render';
import {
  getDevice,
  getSensor,
  listToldSensors,
  logInToDevice,
  startSecurityDevices,
} from '../../../../../test/browser/securityDevices';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import AssociationActions from '../../actions/AssociationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import SecurityIntegrationsActions from '../../actions/SecurityIntegrationsActions';
import ServerActions from '../../actions/ServerActions';
import SoftTriggerActions from '../../actions/SoftTriggerActions';
import { useStores } from '../../libs/useStores';
import { claimBackButton } from '../../modals/openLayers';
import { LivePanelGroup } from '../../panels/LivePanelGroup';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import SecurityIntegrationsStore from '../../stores/SecurityIntegrationsStore';
import { Camera } from '../../types/Camera';
import { LiveActionMenuContainer } from '../actionmenu/LiveActionMenuContainer';

const states = KZWEB2.securityIntegrationsSensorState;
const actions = KZWEB2.securityIntegrationsSensorAction;
const id = 'live';

beforeEach(forgetRun);

/**
 * The width stays at 390 pixels while tests choose the height, and a height of 150 makes the panel
 * small. The focus is read from the store, so a tap that changes it there also reaches the
 * rendered group.
 */
function Panels({ height }: { height: number }) {
  const focus = useStores(() => PanelStore.getFocusCamera(id)?.slot);
  return (
    <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
      <div style={{ position: 'relative', width: 390, height }}>
        <LivePanelGroup id={id} expandedPanel={focus} />
        <LiveActionMenuContainer panelGroup={id} />
      </div>
    </RendererContextWrapper>
  );
}

/** A live panel without a picture, with all that belongs to its camera. */
async function showCamera(name: string, isInFocus = true, height = 600) {
  const site = await startSecurityDevices();
  const { demo, depot } = site;
  // These waits are set up before the fetches start, so that no answer can slip by before somebody
  // listens.
  const isListed = [
    nextAction(ServerActions.fetchCamerasSuccess),
    nextAction(ServerActions.fetchAudioDevicesSuccess),
    nextAction(SoftTriggerActions.fetchSoftTriggersSuccess),
  ];
  ServerActions.fetchCameras(depot);
  ServerActions.fetchAudioDevices(depot);
  SoftTriggerActions.fetchSoftTriggers(depot);
  await Promise.all(isListed);
  // The association is asked for with the camera as the store lists it, so this has to follow the
  // fetches. A misspelt name fails here rather than in some later wait.
  const source = CameraStore.getSourceCameras(depot).find((listed) => listed.name === name);
  if (!source) throw new Error(`There is no ${name}.`);
  // With the association in the store before the first render, the bar needn't wait.
  // `useAssociation` would ask for it only after a picture or a timeout, and this panel has no
  // picture.
  const isRelated = nextAction(AssociationActions.associationRetrieved);
  AssociationActions.retrieveAssociation(source);
  await isRelated;

  HostDeviceActions.audioPlaybackSupported(true); // or the bar would leave out the microphones
  const camera = new Camera(source);
  PanelActions.setCameras({ id, cameras: [{ camera, slot: 0 }] });
  // Without this the panel shows marks instead of buttons, and the store knows no focused slot
  // until something is tapped.
  if (isInFocus) PanelActions.setFocusCamera({ groupId: id, camera, slot: 0 });
  render(<Panels height={height} />);
  // Changes the sensor on the demo site, then has the app fetch the sensors of its device. It
  // returns before that fetch is answered, so callers must wait for what they expect to see.
  const report = async (sensor: keyof typeof sensorIds, ...status: number[]) => {
    const { device } = getSensor(sensor);
    await demo.setSensor(depot.id, device.id, sensorIds[sensor], { status });
    SecurityIntegrationsActions.fetchSensors(device);
  };
  // Tests compare the whole list, so an action sent twice or by mistake fails them as well as a
  // missing one.
  const sent = async () => (await demo.sensorActions()).map(({ sensor, action }) => [sensor, action]);
  return { ...site, report, sent };
}

/**
 * Without `exact`, names match as parts and regardless of case: "Lock, Side Gate Lock" would also
 * find "Unlock, Side Gate Lock", and a test would pass before anything had changed.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const mark = (name: string | RegExp) => page.getByRole('img', { name });
/** Once it takes a press. */
const ready = async (name: string) => {
  await expect.element(button(name)).not.toHaveAttribute('aria-disabled');
  return button(name).element();
};

test('a double tap on a lock opens it once, and the bar shows that it is open', async () => {
  const { sent } = await showCamera('Container Yard');
  const lock = await ready('Unlock, Side Gate Lock');
  // Both taps start before either is answered. The button offers to lock once the first has
  // worked, so a second that got through would show up below as another action.
  await Promise.all([finger.tap(lock), finger.tap(lock)]);
  await expect.element(button('Lock, Side Gate Lock')).toHaveAccessibleDescription('Unlocked');
  expect(await sent()).toEqual([[sensorIds.sideGateLock, actions.unlock]]);
});

test('the menu holds what the bar has no room for, and closes after an action, a tap beside it, Escape or the back button', async () => {
  const { sent } = await showCamera('Container Yard');
  const menu = () => page.getByRole('list');
  const open = () => button('More Items').click();
  await open();
  await expect.element(menu()).toHaveTextContent(/Main Gate.*Yard Horn.*Warehouse.*North Fence/);
  await finger.tap(await ready('Activate, Yard Horn'));
  await expect.element(menu()).not.toBeInTheDocument();
  // The menu closes without waiting for the demo to receive the action, hence the poll.
  await expect.poll(sent).toEqual([[sensorIds.yardHorn, actions.activate]]);

  await open();
  // This is the panel itself, named after its camera. The bar must still be there afterwards: the
  // tap closes the menu but doesn't take the focus away.
  await finger.tap(button(/^Container Yard/).element());
  await expect.element(menu()).not.toBeInTheDocument();
  await expect.element(button('More Items')).toBeVisible();
  await open();
  await userEvent.keyboard('{Escape}');
  await expect.element(menu()).not.toBeInTheDocument();

  // Stands for whatever lies beneath the menu and would take the back button next. It is claimed
  // before the menu opens, and one press must close the menu without reaching it.
  const leaveFocus = vi.fn(() => true);
  onTestFinished(claimBackButton(leaveFocus));
  await open();
  startFakePhone().pressBack();
  await expect.element(menu()).not.toBeInTheDocument();
  expect(leaveFocus).not.toHaveBeenCalled();
});

test('the bar shows large names whole', async () => {
  enlargeText(2);
  await showCamera('Container Yard');
  await expect.element(button('More Items')).toBeVisible();
  const name = page.getByText('Yard Microphone').element();
  // Text that is cut off has a larger scroll size than client size, so equal sizes mean that the
  // name is whole in both directions.
  expect([name.scrollWidth, name.scrollHeight]).toEqual([name.clientWidth, name.clientHeight]);
  const { bottom } = button('More Items').element().getBoundingClientRect();
  expect(name.getBoundingClientRect().bottom).toBeLessThanOrEqual(bottom);
});

test('the menu says to the end what a tap would do, and to what', async () => {
  enlargeText(2);
  await showCamera('Container Yard');
  const name = 'Warehouse on the north side, west wing';
  // Set on the stored sensor before the menu opens, so that the menu is drawn with a name too long
  // for one short line.
  getSensor('warehouse').name = name;
  await button('More Items').click();
  for (const text of ['No Actions Available', name]) {
    // Only widths are compared: the text may wrap onto more lines, but must not be cut off at its
    // side.
    const { scrollWidth, clientWidth } = page.getByText(text).first().element();
    expect(scrollWidth).toBe(clientWidth);
  }
});

test('what covers a panel whose video stands still leaves no strip beneath the bar', async () => {
  const { report } = await showCamera('Container Yard', false);
  await report('sideGateLock', states.unlocked);
  // The bar has to be there before the panel is covered, or there would be no strip to look for.
  await expect.element(mark('Unlocked, Side Gate Lock')).toBeVisible();
  ApplicationActions.showInactivityTimeoutDialog(true);
  // `toJSON` turns the box into a plain object. The numbers of a `DOMRect` are getters of its
  // prototype, which `toEqual` wouldn't compare.
  const boxOf = (shown: Locator) => shown.element().getBoundingClientRect().toJSON();
  await expect
    .poll(() => boxOf(page.getByText('Inactivity Timeout').first()))
    .toEqual(boxOf(button(/^Container Yard/)));
});

test('as soon as there is sound, the bar leaves the corner to the menu there', async () => {
  const { depot } = await showCamera('Container Yard');
  await expect.element(button('More Items')).toBeVisible();
  PanelActions.setAudioInput({ id, audioDevice: new KZWEB2.AudioDevice(depot, '1', 'Intercom') });
  await expect.element(button('Actions')).toBeVisible();
  // Both buttons are looked up and measured at each poll, since the bar may still be making room.
  const edges = () =>
    [button('More Items'), button('Actions')].map((one) => one.element().getBoundingClientRect());
  await expect
    .poll(() => {
      const [more, corner] = edges();
      // 46 pixels is the least that `fitItems.ts` reserves for this button. The bar must give up
      // slots for the corner, neither squeezing the button nor letting it reach under its
      // neighbour.
      return more && corner && more.width >= 46 && more.right <= corner.left;
    })
    .toBe(true);
});

test('a long press opens the details, which act as the bar does, and stay to show what comes of it', async () => {
  const { sent } = await showCamera('Container Yard');
  await finger.hold(await ready('Unlock, Side Gate Lock'));
  const dialog = page.getByRole('dialog', { name: 'Side Gate Lock' });
  // The button on the bar has the same name, so the row is looked up within the dialog.
  const row = dialog.getByRole('button', { name: 'Unlock, Side Gate Lock' });
  await expect.element(row).not.toHaveAttribute('aria-disabled');
  await finger.tap(row.element());
  await expect
    .element(dialog.getByRole('button', { name: 'Lock, Side Gate Lock', exact: true }))
    .toBeVisible();
  await expect.element(dialog).toHaveTextContent(/Unlocked/);
  // One action in all: the tap on the row sent it, and the long press before it sent nothing.
  expect(await sent()).toEqual([[sensorIds.sideGateLock, actions.unlock]]);
});

test.each<{ what: string; name: string; change: (site: Awaited<ReturnType<typeof showCamera>>) => unknown }>([
  { what: 'that only shows its state', name: 'Front Door Reader', change: () => {} },
  {
    what: 'whose device is out of reach',
    name: 'Front Door Lock',
    async change({ demo, depot }) {
      // Set on the demo site, so the app learns of it only through the fetch that follows.
      await demo.setDevice(depot.id, deviceIds.doors, { connection: 'notConnected' });
      SecurityIntegrationsActions.fetchDevices(depot);
    },
  },
  {
    what: 'that may be one of another device',
    name: 'Front Door Lock',
    // The other sensor has the same id and type but belongs to another device, so nobody can tell
    // which of the two is meant. It is put into the store directly, without asking the demo.
    change() {
      const { id: sensorId, type } = getSensor('frontDoorLock');
      const other = new KZWEB2.SecurityIntegrationsDeviceSensor(
        getDevice('oldBarrier'),
        sensorId,
        'Other',
        type,
      );
      SecurityIntegrationsActions.fetchSensorsSuccess(getDevice('oldBarrier'), [other]);
    },
  },
])('a tap on an item $what opens its details, and sends nothing', async ({ name, change }) => {
  const site = await showCamera('Front Door');
  logInToDevice('doors', 'admin', 'harbour'); // or a tap could only ask for that
  await expect.poll(() => getDevice('doors').isLoggedIn()).toBe(true);
  // Comes after the log-in, so that the change alone is what takes the action away. The name
  // "Details, …" then shows that the bar has taken it in.
  await change(site);
  await finger.tap(await ready(`Details, ${name}`));
  await expect.element(page.getByRole('dialog', { name })).toBeVisible();
  expect(await listToldSensors(site.demo)).toEqual([]);
});

test('the details of a trigger tell that its switch is still to be answered', async () => {
  const { demo } = await showCamera('Container Yard');
  await finger.hold(await ready('Turn On, Siren'));
  const dialog = page.getByRole('dialog', { name: 'Siren' });
  const row = dialog.getByRole('button', { name: 'Turn On, Siren' });
  await expect.element(row).not.toHaveAttribute('aria-disabled');
  // Held before the tap, or the answer might come too soon. While it is awaited, `describeItem`
  // appends "(Sending Action)" to the state, here "Alarm".
  await demo.hold(KZWEB2.urls.trigger);
  await finger.tap(row.element());
  await expect.element(dialog).toHaveTextContent(/Alarm \(Sending Action\)/);
});

test('the details of a sensor without an action ask for the log-in to its device, as the bar does', async () => {
  await showCamera('Front Door');
  const lock = getSensor('frontDoorLock');
  // Changes the stored sensor itself and reports it again. Without an action, and with its device
  // not logged in, `tapItem` ends in a log-in request.
  SecurityIntegrationsActions.fetchSensorsSuccess(lock.device, [
    Object.assign(lock, { availableActions: [] }),
  ]);
  const name = 'No Actions Available, Front Door Lock';
  await finger.hold(await ready(name));
  const row = page.getByRole('dialog').getByRole('button', { name });
  await expect.element(row).not.toHaveAttribute('aria-disabled');
  await finger.tap(row.element());
  await expect.poll(() => SecurityIntegrationsStore.getCurrentLoginRequest()?.id).toBe(lock.device.id);
});

test('a panel that is not in focus shows what is active, and leaves its taps to the panel', async () => {
  const { report, demo } = await showCamera('Container Yard', false);
  await expect.element(button(/^Container Yard/)).toBeVisible();
  // The pattern fits an image with any name, so this means that no mark is shown at all. The wait
  // for the panel comes first, as nothing would be found before it is rendered either.
  await expect.element(mark(/./)).not.toBeInTheDocument();
  await report('sideGateLock', states.unlocked);
  await expect.element(mark('Unlocked, Side Gate Lock')).toBeVisible();

  // After a failed fetch the state of the lock is overdue. As it is no alarm, its mark gives way
  // to the question mark.
  await demo.answer(KZWEB2.urls.securityIntegrationsDeviceSensors, { status: 500 });
  SecurityIntegrationsActions.fetchSensors(getSensor('sideGateLock').device);
  await expect.element(mark('State unknown')).toBeVisible();
  await expect.element(mark('Unlocked, Side Gate Lock')).not.toBeInTheDocument();
  await finger.tap(mark('State unknown').element());
  // The tap went through the mark to the panel, whose camera `showCamera` put into slot 0.
  await expect.poll(() => PanelStore.getFocusCamera(id)?.slot).toBe(0);
});

test('what may belong to another camera is no alarm of this one, but a doubt', async () => {
  await showCamera('Container Yard', false);
  await expect.element(button(/^Container Yard/)).toBeVisible();
  await expect.element(mark(/./)).not.toBeInTheDocument();
  const { id: sensorId, type } = getSensor('dockDoor2');
  // Shares its id with a sensor of this camera but belongs to another device. Even a forced door
  // then counts only as a doubt, and its name stays off the bar.
  const other = new KZWEB2.SecurityIntegrationsDeviceSensor(getDevice('doors'), sensorId, 'Other', type);
  other.status = [states.doorForcedOpen];
  SecurityIntegrationsActions.fetchSensorsSuccess(other.device, [other]);
  await expect.element(mark('State unknown')).toBeVisible();
  await expect.element(mark(/Other/)).not.toBeInTheDocument();
});

test('a forced door stays marked when nobody can say how it stands by now', async () => {
  const { report, demo } = await showCamera('Container Yard', false);
  await report('dockDoor2', states.doorForcedOpen);
  // Leaves room between state and name, because the same locator must also match once the failed
  // fetch may have added an age to the state.
  const forced = mark(/Forced.*Dock Door 2$/);
  await expect.element(forced).toBeVisible();
  await demo.answer(KZWEB2.urls.securityIntegrationsDeviceSensors, { status: 500 });
  SecurityIntegrationsActions.fetchSensors(getSensor('dockDoor2').device);
  await expect.element(mark('State unknown')).toBeVisible();
  await expect.element(forced).toBeVisible();
});

test('a door is as open as its lock, also where the lock itself has no place on the bar', async () => {
  const { report } = await showCamera('Container Yard', false);
  await report('mainGateLock', states.unlocked);
  // The word for the open lock comes before the door's own state, and the name comes last:
  // "Unlocked" and "Normal" make "Unlocked, Normal", then "Main Gate" is added.
  await expect.element(mark('Unlocked, Normal, Main Gate')).toBeVisible();
  await report('mainGateLock', states.locked);
  await expect.element(mark(/./)).not.toBeInTheDocument();
});

test('a small panel shows as many of its small marks as fit', async () => {
  const { report } = await showCamera('Container Yard', false, 150);
  await report('sideGateLock', states.unlocked);
  // Counts through the door it belongs to, as the lock has no mark of its own. The four reports
  // thus make four marks.
  await report('mainGateLock', states.unlocked);
  await report('dockDoor2', states.doorForcedOpen);
  await report('warehouse', states.intrusionAlarmed);
  await expect.poll(() => mark(/./).elements()).toHaveLength(4);
});

test('on a small panel, the question mark of an open lock whose device is out of reach leaves the lock in sight', async () => {
  const { report, demo, depot } = await showCamera('Container Yard', false, 150);
  await report('sideGateLock', states.unlocked);
  // Unlike a failed fetch, this leaves the lock on the bar, with the age of its state and a
  // question mark of its own.
  await demo.setDevice(depot.id, deviceIds.yardGates, { connection: 'notConnected' });
  SecurityIntegrationsActions.fetchDevices(depot);
  const lock = mark(/^Unlocked \(as of .*Side Gate Lock$/);
  await expect.element(lock).toHaveTextContent('?');
  // Picks the icon and the question mark, two levels below the labelled element. If either is
  // missing, its default fails the test at once.
  const [icon = expect.fail(), doubt = expect.fail()] = lock.element().querySelectorAll(':scope > * > *');
  expect(icon.getBoundingClientRect().right).toBeLessThanOrEqual(doubt.getBoundingClientRect().left);
});
