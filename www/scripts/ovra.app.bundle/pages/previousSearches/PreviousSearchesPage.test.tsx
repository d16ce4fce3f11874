import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { AudioDevice } from '../../types/AudioDevice';
import { recorderCameraOf } from '../../types/Camera';
import { PreviousSearchesPage } from './PreviousSearchesPage';

beforeEach(() => ApplicationActions.resetAllData());

const nothing = page.getByText('No previous searches', { exact: true });
const rows = page.getByRole('listitem');

test('a previous search is set up again by a tap, with those of its sources that are known by now', async () => {
  const service = addService('https://gate.example');
  const { server, camera, audioDevice } = listRecorder(service);
  const record = (
    start: Date,
    useServerTime: boolean,
    ...items: Parameters<typeof SearchSelectionActions.setItems>[0]
  ) => {
    SearchSelectionActions.setSearchDate({ start, useServerTime });
    SearchSelectionActions.setItems(items);
    SearchSelectionActions.recordHistory();
  };
  const [early, late] = [new Date(2026, 0, 10, 14, 30), new Date(2026, 0, 11, 0, 5)];
  record(early, true, camera(1), camera(2), new AudioDevice(audioDevice));
  record(late, false, camera(3));

  // After a restart nothing is known at first, and a camera is gone for good.
  const stored = SearchSelectionStore.toStorageData();
  ApplicationActions.resetAllData();
  SearchSelectionActions.loadStorageData(stored);
  ApplicationActions.changePage('searchSelection');
  ApplicationActions.changePage('previousSearches');
  const { container } = render(<PreviousSearchesPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  await expect.element(nothing).toBeVisible();

  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice]);
  ServerActions.fetchCamerasSuccess(
    server,
    [1, 3].flatMap((index) => recorderCameraOf(camera(index)) ?? []),
  );
  await expect.poll(() => rows.elements()).toHaveLength(2);
  await expect.element(rows.first()).toHaveTextContent('Camera 3');
  await expect.element(rows.last()).toHaveTextContent('01/10/2026 02:30:00 PM');
  await page.getByRole('button', { name: 'Camera 1, Intercom' }).click();
  expect(SearchSelectionStore.getItems().map(({ name }) => name)).toEqual(['Camera 1', 'Intercom']);
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start: early, useServerTime: true });
  expect(ApplicationStore.getState().pageHistory).toEqual(['searchSelection']);

  await page.getByRole('button', { name: 'Clear All' }).click();
  await expect.element(nothing).toBeVisible();
});

test('a camera is never offered for a microphone with the same key, nor the other way round', async () => {
  const { server, camera, audioDevice } = listRecorder(addService('https://gate.example'));
  const { key } = camera(1);
  expect(new AudioDevice(audioDevice).key).toBe(key);
  SearchSelectionActions.setItems([new AudioDevice(audioDevice)]);
  SearchSelectionActions.recordHistory();
  const [current] = SearchSelectionStore.getHistory();
  // Earlier versions have stored no type.
  const older = ['Intercom', 'Camera 1', 'Deleted'].map((name, start) => ({ start, items: [{ name, key }] }));
  SearchSelectionActions.loadStorageData({ history: [current, ...older] });
  const { container } = render(<PreviousSearchesPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  const names = () => rows.elements().map(({ textContent }) => /Intercom|Camera 1/.exec(textContent)?.[0]);
  await expect.poll(names).toEqual(['Intercom', 'Intercom', 'Camera 1']);

  ServerActions.fetchAudioDevicesSuccess(server, []);
  await expect.poll(names).toEqual(['Camera 1']);
});
