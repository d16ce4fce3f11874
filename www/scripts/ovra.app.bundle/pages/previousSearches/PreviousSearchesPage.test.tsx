import { Clock, Moment } from '@brinmoor/recordings';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import ApplicationActions from '../../actions/ApplicationActions';
import SearchSelectionActions from '../../actions/SearchSelectionActions';
import ServerActions from '../../actions/ServerActions';
import { MessageDialog } from '../../common/components/MessageDialog';
import ApplicationStore from '../../stores/ApplicationStore';
import SearchSelectionStore from '../../stores/SearchSelectionStore';
import { AudioDevice } from '../../types/AudioDevice';
import { recorderCameraOf } from '../../types/Camera';
import type { KeptItem } from '../../types/SearchItem';
import { PreviousSearchesPage } from './PreviousSearchesPage';

beforeEach(() => ApplicationActions.resetAllData());

const nothing = page.getByText('No previous searches', { exact: true });
const rows = page.getByRole('listitem');
const button = (name: string) => page.getByRole('button', { name, exact: true });
const open = () => {
  for (const id of ['searchSelection', 'previousSearches'] as const) ApplicationActions.changePage(id);
  const { container } = render(
    <>
      <PreviousSearchesPage />
      <MessageDialog />
    </>,
  );
  container.style.cssText = 'position: fixed; inset: 0';
};

test('a previous search waits for its recorder, and is set up again by a tap with what is left of it', async () => {
  const { server, camera, audioDevice } = connectRecorder();
  server.gmtOffset = 5.5;
  const left = [1, 3].flatMap((index) => recorderCameraOf(camera(index)) ?? []);
  const record = (start: Moment, ...items: readonly KeptItem[]) => {
    SearchSelectionActions.setItems(items);
    SearchSelectionActions.recordHistory(start);
  };
  const early = new Moment(new Date('2026-01-10T09:00Z'), new Clock(5.5));
  record(early, camera(1), camera(2), new AudioDevice(audioDevice));
  record(new Moment(new Date(2026, 0, 11, 0, 5)), camera(3));
  ServerActions.disableServer(server);
  ServerActions.enableServer(server);
  open();
  const first = button('Camera 1, Camera 2, Intercom');
  await expect.element(first).toHaveAttribute('aria-disabled', 'true');
  await expect
    .element(first)
    .toHaveAccessibleDescription('Waiting for Recorder 1 01/10/2026 02:30:00 PM (GMT+5:30)');

  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice]);
  ServerActions.fetchCamerasSuccess(server, left);
  await expect.element(button('Camera 3')).toHaveAccessibleDescription(/ 01\/11\/2026 12:05:00 AM$/);
  await button('Camera 1, Intercom').click();
  expect(SearchSelectionStore.getItems().map(({ name }) => name)).toEqual(['Camera 1', 'Intercom']);
  expect(SearchSelectionStore.getStart()).toEqual(early);
  expect(ApplicationStore.getState().pageHistory).toEqual(['searchSelection']);
});

test('all are cleared only after a question', async () => {
  const { camera } = connectRecorder();
  SearchSelectionActions.setItems([camera(1)]);
  SearchSelectionActions.recordHistory(new Moment(new Date()));
  open();
  await button('Clear All').click();
  await button('No').click();
  await expect.element(button('Camera 1')).toBeVisible();
  await button('Clear All').click();
  await button('Yes').click();
  await expect.element(nothing).toBeVisible();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe('searchSelection');
});

test('a camera is never offered for a microphone with the same key, nor the other way round', async () => {
  const { server, camera, audioDevice } = listRecorder(addService('https://gate.example'));
  const { key } = camera(1);
  expect(new AudioDevice(audioDevice).key).toBe(key);
  SearchSelectionActions.setItems([new AudioDevice(audioDevice)]);
  SearchSelectionActions.recordHistory(new Moment(new Date()));
  const { history } = JSON.parse(JSON.stringify(SearchSelectionStore.toStorageData()));
  // Earlier versions have stored no type.
  const older = ['Intercom', 'Camera 1', 'Deleted'].map((name, start) => ({ start, items: [{ name, key }] }));
  SearchSelectionActions.loadStorageData({ history: [...history, ...older] });
  open();
  const names = () => rows.elements().map(({ textContent }) => /Intercom|Camera 1/.exec(textContent)?.[0]);
  await expect.poll(names).toEqual(['Intercom', 'Intercom', 'Camera 1']);

  ServerActions.fetchAudioDevicesSuccess(server, []);
  await expect.poll(names).toEqual(['Camera 1']);
});
