import { beforeEach, describe, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { connectRecorder, copyToCloud, listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SearchSelectionActions from '../actions/SearchSelectionActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { AudioDevice } from '../types/AudioDevice';
import type { SearchItem } from '../types/SearchItem';
import SearchSelectionStore from './SearchSelectionStore';

const { setInitialSearch, setItems, setSearchDate, recordHistory, applyInitialSearch } =
  SearchSelectionActions;
const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name);
const getNames = () => namesOf(SearchSelectionStore.getItems());
const getHistory = () =>
  SearchSelectionStore.getHistory().map(({ start, items }) => [start, ...namesOf(items)]);

beforeEach(() => ApplicationActions.resetAllData());

describe('the history', () => {
  const record = (start: number, ...items: SearchItem[]) => {
    setSearchDate({ start: new Date(start) });
    setItems(items);
    recordHistory();
  };

  test('holds twenty searches, newest first, each once and at its first place', () => {
    const { camera } = listRecorder(addService('https://gate.example'));
    record(1, camera(1), camera(2));
    record(1, camera(1), camera(3));
    record(1, camera(2), camera(1));
    expect(getHistory()).toEqual([
      [1, 'Camera 1', 'Camera 3'],
      [1, 'Camera 1', 'Camera 2'],
    ]);

    for (let start = 2; start < 21; start++) record(start, camera(1));
    expect(getHistory()).toHaveLength(20);
    expect(getHistory().at(-1)).toEqual([1, 'Camera 1', 'Camera 3']);
  });

  test('outlives a run and comes with a backup, and damaged records are left out', () => {
    const { camera } = listRecorder(addService('https://gate.example'));
    record(1, camera(1));
    const stored = JSON.parse(JSON.stringify(SearchSelectionStore.toStorageData()));
    const [whole] = stored.history;
    const damaged = [
      null,
      7,
      [],
      { ...whole, start: 'yesterday' },
      { ...whole, start: 1e300 },
      { ...whole, items: 'all' },
      { ...whole, items: [{ name: 'Gate' }, null] },
    ];
    const many = Array.from({ length: 30 }, (_, start) => ({ ...whole, start }));

    ApplicationActions.resetAllData();
    expect(getHistory()).toEqual([]);
    SearchSelectionActions.loadStorageData({ history: [...damaged, whole] });
    expect(SearchSelectionStore.getHistory()).toEqual([whole]);
    ApplicationActions.applyRestoreData({ searchSelection: { history: [...damaged, ...many] } });
    expect(SearchSelectionStore.getHistory()).toEqual(many.slice(0, 20));
    SearchSelectionActions.loadStorageData({ history: { length: 1 } });
    expect(getHistory()).toEqual([]);
  });
});

test('a reset brings back the search that the page was opened for', () => {
  const { camera } = listRecorder(addService('https://gate.example'));
  const start = new Date('2026-01-10T12:00Z');
  setInitialSearch({ start, items: [camera(1)] });
  setItems([camera(2)]);
  setSearchDate({ start: new Date(), useServerTime: true });
  applyInitialSearch();
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start, useServerTime: false });
  expect(getNames()).toEqual(['Camera 1']);
});

test('cameras stay chosen while their recorder is away, are searched as it lists them then, and go when deleted', () => {
  const { server, camera, audioDevice } = connectRecorder();
  const { service } = server;
  setItems([camera(1), camera(2), new AudioDevice(audioDevice)]);

  // As when the user saves another address.
  ServiceActions.disableService(service);
  ServiceActions.setUserData({ service, userData: {} });
  ServiceActions.enableService(service);
  expect(namesOf(SearchSelectionStore.getChosen())).toEqual(['Camera 1', 'Camera 2', 'Intercom']);
  expect(getNames()).toEqual([]);

  const anew = new KZWEB2.Server(service, server.name, server.id);
  ServiceActions.fetchServersSuccess(service, [anew]);
  ServerActions.fetchCamerasSuccess(anew, [new KZWEB2.Camera(anew, 2, 0, 'Gate')]);
  expect(SearchSelectionStore.getItems()).toMatchObject([{ name: 'Gate', source: { server: anew } }]);
  expect(namesOf(SearchSelectionStore.getChosen())).toEqual(['Camera 2', 'Intercom']);
});

test.each<{ event: string; end: (server: KZWEB2.Server) => void; left: string[] }>([
  {
    event: 'its recorder is switched off',
    end: (server) => ServerActions.disableServer(server),
    left: ['Camera 1'], // its copy in the cloud
  },
  {
    event: 'its web service is deleted',
    end: ({ service }) => ServiceActions.deleteService(service),
    left: [],
  },
  {
    event: 'another recorder is switched off',
    end: ({ service }) => ServerActions.disableServer(listRecorder(service, '12').server),
    left: ['Camera 1', 'Intercom'],
  },
])('when $event, $left stays chosen', ({ end, left }) => {
  const { server, camera, audioDevice } = connectRecorder();
  copyToCloud(server);
  setItems([camera(1), new AudioDevice(audioDevice)]);
  end(server);
  expect(namesOf(SearchSelectionStore.getChosen())).toEqual(left);
});
