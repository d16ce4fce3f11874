/*
 * Runs the camera list in a real browser page and drives it through the actions that also feed the
 * stores in the app, with no recorder behind them. The tests cover taps on rows, the sign for lost
 * video, and the selection while recorders come and go. Within a test the steps build on each
 * other, since each action changes the stores that the rendered list is reading, so their order
 * matters.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ArchiveActions from '../../actions/ArchiveActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import UiStateActions from '../../actions/UiStateActions';
import CameraStore from '../../stores/CameraStore';
import { ArchiveCamera } from '../../types/ArchiveCamera';
import { fromTarget } from '../../types/ArchiveTarget';
import type { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { CamerasList } from './CamerasList';

/**
 * With two types the list shows source indicators, which is why the row names below end in the
 * words Server and Cloud.
 */
const TYPES = [KZWEB2.Camera, ArchiveCamera];

/**
 * The name must match in full, so finding a row also proves which source indicators it has.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });

test('a page decides which rows are disabled, and hears of taps on them too', async () => {
  const { server, camera } = listRecorder(addService('https://gate.example'));
  server.macAddress = '00-16-3E-00-00-01';
  const target = new KZWEB2.ArchiveTarget(server, 1, true, KZWEB2.archiveTargetType.cloud);
  ArchiveActions.fetchArchiveTargetsSuccess(server, [fromTarget(target)]);
  const onItemTap = vi.fn();
  // Camera 1 is both disabled and selected, while Camera 2 is only selected, so the two flags of a
  // tap can be told apart.
  const isItemDisabled = ({ name }: Camera) => name === 'Camera 1';
  render(
    <CamerasList
      id="search"
      types={TYPES}
      selectedItems={[camera(1), camera(2)]}
      isItemDisabled={isItemDisabled}
      onItemTap={onItemTap}
    />,
  );
  // Clicking Camera 1 works because a row with a tap handler is only dimmed and not really
  // disabled.
  for (const name of ['Camera 0', 'Camera 1', 'Camera 2']) await row(`${name} Server Cloud`).click();
  // Reduces each call to the camera's name and the two flags, disabled first and selected second.
  const taps = onItemTap.mock.calls.map(([{ name }, ...flags]) => [name, ...flags]);
  expect(taps).toEqual([
    ['Camera 0', false, false],
    ['Camera 1', true, true],
    ['Camera 2', false, true],
  ]);

  // The copies stay within reach, each in a row of its own.
  ServerActions.performLogout(server, 0);
  // After the logout the word Server is gone from the name, so only the cloud copy is left as a
  // source.
  await row('Camera 3 Cloud').click();
  const filter = page.getByLabelText('Filter', { exact: true });
  await userEvent.fill(filter, 'camera 3');
  await expect.element(row('Camera 0 Cloud')).not.toBeInTheDocument();
  ServiceActions.performAddressSelectionError(server.service, 'silent');
  // No camera has this number, so the filter leaves no rows and the list shows its replacement
  // text.
  await userEvent.fill(filter, 'camera 9');
  await expect.element(page.getByText('No available Cameras')).toBeVisible();
});

test('a row says that there is no video as soon as the recorder reports it, and takes it back', async () => {
  const { server, camera } = listRecorder(addService('https://gate.example'));
  render(<CamerasList id="live" types={[KZWEB2.Camera]} selectedItems={[]} onItemTap={vi.fn()} />);
  // The third round shows that the sign comes back after it has been taken away.
  for (const loss of [true, false, true]) {
    // All six cameras are reported each time, but only those with index 0 and 1 lose their video,
    // hence two signs or none.
    const status = [0, 1, 2, 3, 4, 5].map(
      (index) => new KZWEB2.StatusCameraItem(camera(index).source as KZWEB2.Camera, false, loss && index < 2),
    );
    ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, status));
    await expect
      .poll(() => page.getByRole('img', { name: 'No video' }).elements())
      .toHaveLength(loss ? 2 : 0);
  }
});

test('a list stays with the recorder that the user has chosen for as long as that is in use', async () => {
  const service = addService('https://gate.example');
  // Each recorder brings six cameras, so the list starts with 12 for both together.
  const [gate, yard] = ['1', '2'].map((id) => {
    const recorder = listRecorder(service, id);
    ServerActions.enableServer(recorder.server);
    ServerActions.performLoginSuccess(recorder.server, ServerLoginTypes.none);
    return recorder;
  });
  // Destructuring an array may give undefined as far as the types know; this narrows both for the
  // rest of the test.
  if (!gate || !yard) throw new Error('There are two recorders.');
  const { server } = gate;
  // Taken before the first logout, because the cameras are handed back to the stores twice further
  // down.
  const cameras = CameraStore.getSourceCameras(server);
  render(<CamerasList id="live" types={[KZWEB2.Camera]} selectedItems={[]} onItemTap={vi.fn()} />);
  // Checks the selection and the number of rows together. The menu's button starts with another
  // word, so the pattern for rows doesn't count it.
  const expectShown = async (choice: string, count: number) => {
    await expect.element(page.getByRole('button', { name: `Viewing: ${choice}` })).toBeVisible();
    await expect.poll(() => page.getByRole('button', { name: /^Camera/ }).elements()).toHaveLength(count);
  };
  await expectShown('All', 12);
  UiStateActions.setListSelection({ id: 'live', selected: getServerKey(server) });
  await expectShown('Recorder 1', 6);

  // The selection must outlast the logout: the recorder stays chosen with 0 rows instead of giving
  // way to all cameras.
  ServerActions.performLogout(server, ServerLoginTypes.none);
  await expectShown('Recorder 1', 0);
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  ServerActions.fetchCamerasSuccess(server, cameras);
  await expectShown('Recorder 1', 6);

  // As when the address of the web service changes. Another one goes on meanwhile.
  const other = listRecorder(addService('https://port.example'), '3');
  ServiceActions.disableService(service);
  // Both recorders of the first service are gone, so the list falls back to all, which is now the
  // six cameras of the other one.
  await expectShown('All', 6);
  ServiceActions.enableService(service);
  // The service is back before its recorders are, so the menu names the service until they are
  // fetched again.
  await expectShown(service.name, 0);
  ServiceActions.fetchServersSuccess(service, [server, yard.server]);
  ServerActions.fetchCamerasSuccess(server, cameras);
  // The old choice takes effect again by itself, with no new selection having been made.
  await expectShown('Recorder 1', 6);

  ServerActions.disableServer(server);
  ServerActions.disableServer(other.server);
  // The second recorder was listed again but got no cameras back, so nothing is left to show once
  // the other two are disabled.
  await expectShown('All', 0);
});
