import { beforeEach, describe, expect, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { setTimeZone } from '../../../../test/browser/setTimeZone';
import { createSearchResult } from '../../../../test/browser/showSearch';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SearchActions, { type SearchRequest } from '../actions/SearchActions';
import SearchSelectionActions from '../actions/SearchSelectionActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { ArchiveCamera } from '../types/ArchiveCamera';
import { AudioDevice } from '../types/AudioDevice';
import { Camera } from '../types/Camera';
import type { SearchItem } from '../types/SearchItem';
import SearchSelectionStore from './SearchSelectionStore';

const { setInitialSearch, setItems, setSearchDate, recordHistory, applyInitialSearch } =
  SearchSelectionActions;
const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name);
const getNames = () => namesOf(SearchSelectionStore.getItems());
const getHistory = () =>
  SearchSelectionStore.getHistory().map(({ start, items }) => [start, ...namesOf(items)]);

beforeEach(() => ApplicationActions.resetAllData());

/** A camera, one that is known from the cloud alone, and a microphone. */
function createSources() {
  const service = addService('https://gate.example');
  const { server, camera, audioDevice } = listRecorder(service);
  server.macAddress = '00-16-3E';
  const copy = ArchiveCamera.fromCamera(new KZWEB2.Camera(server, 2, 0, 'Camera 2'), { id: 1 });
  return { service, server, camera, cloud: new Camera(copy), microphone: new AudioDevice(audioDevice) };
}

function search(request: Pick<SearchRequest, 'items' | 'start'> & Partial<SearchRequest>): void {
  const whole = { end: new Date(), ...request };
  SearchActions.setOptions({ useServerTime: request.gmtOffset !== undefined });
  SearchActions.getSearch(whole);
  SearchActions.searchRetrieved(createSearchResult(whole));
}

describe('the history', () => {
  const record = (start: number, ...items: SearchItem[]) => {
    setSearchDate({ start: new Date(start) });
    setItems(items);
    recordHistory();
  };

  test('holds twenty searches, newest first, each once and at its first place', () => {
    const { camera } = createSources();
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
    const { camera } = createSources();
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

test('a reset brings back the search that the page was opened for, or that was made last', () => {
  const { camera } = createSources();
  const start = new Date('2026-01-10T12:00Z');
  setInitialSearch({ start, items: [camera(1)] });
  setItems([camera(2)]);
  setSearchDate({ start: new Date(), useServerTime: true });
  applyInitialSearch();
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start, useServerTime: false });
  expect(getNames()).toEqual(['Camera 1']);

  search({ items: [camera(3)], start });
  search({ items: [camera(4)], start: new Date(), isContinousSearch: true });
  expect(getNames()).toEqual(['Camera 3']);
  setItems([]);
  applyInitialSearch();
  expect(getNames()).toEqual(['Camera 3']);
});

test('a search in server time can be made again and again, and always begins at the same instant', async () => {
  await setTimeZone('America/New_York');
  const { server, camera } = createSources();
  server.gmtOffset = 5.5;
  const start = new Date(2026, 0, 10, 14, 30);
  setItems([camera(1)]);
  setSearchDate({ start, useServerTime: true });
  for (let run = 0; run < 3; run++) {
    expect(SearchSelectionStore.getStart()).toEqual(new Date('2026-01-10T09:00Z'));
    search({ items: [camera(1)], start: SearchSelectionStore.getStart(), gmtOffset: 5.5 });
    expect(SearchSelectionStore.getSearchDate()).toEqual({ start, useServerTime: true });
  }

  // One that was made elsewhere, in the device's own time, reads the same here as there.
  const instant = new Date('2026-01-10T10:00Z');
  search({ items: [camera(2)], start: instant });
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start: instant, useServerTime: false });
});

test('a late result leaves the next search alone that is being set up', () => {
  const { camera } = createSources();
  setItems([camera(1)]);
  const request = { items: [camera(1)], start: new Date(), end: new Date() };
  SearchActions.getSearch(request);
  setItems([camera(2)]);
  SearchActions.searchRetrieved(createSearchResult(request));
  expect(getNames()).toEqual(['Camera 2']);
  applyInitialSearch();
  expect(getNames()).toEqual(['Camera 1']);
});

test.each<{ event: string; end: (sources: ReturnType<typeof createSources>) => void; left: string[] }>([
  {
    event: 'its recorder is switched off',
    end: ({ server }) => ServerActions.disableServer(server),
    left: ['Camera 2'],
  },
  {
    event: 'its web service is switched off',
    end: ({ service }) => ServiceActions.disableService(service),
    left: ['Camera 2'],
  },
  {
    event: 'its web service is deleted',
    end: ({ service }) => ServiceActions.deleteService(service),
    left: [],
  },
  {
    event: 'another recorder is switched off',
    end: ({ service }) => ServerActions.disableServer(listRecorder(service, '12').server),
    left: ['Camera 1', 'Camera 2', 'Intercom'],
  },
])('when $event, $left stays chosen', ({ end, left }) => {
  const sources = createSources();
  const onChange = vi.fn();
  const unsubscribe = SearchSelectionStore.listen(onChange);
  end(sources);
  expect(onChange).not.toHaveBeenCalled();
  unsubscribe();

  setItems([sources.camera(1), sources.cloud, sources.microphone]);
  end(sources);
  expect(getNames()).toEqual(left);
});
