/*
 * Drives the store of the search that is being set up through its actions and reads the outcome
 * back through its getters. The choices are made with cameras and audio devices of recorders that
 * the test helpers list or connect, and those recorders are then switched off, listed anew or
 * deleted. The state lives in stores that the tests share, so everything is reset before a test
 * begins. Two readings of one choice matter throughout: `getChosen` tells what was kept,
 * `getItems` what of it is listed now and can be searched.
 */
import { Clock, Moment } from '@brinmoor/recordings';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { connectRecorder, copyToCloud, listRecorder } from '../../../../test/browser/knownRecorders';
import { setTimeZone } from '../../../../test/browser/setTimeZone';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SearchSelectionActions from '../actions/SearchSelectionActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { AudioDevice } from '../types/AudioDevice';
import { recorderCameraOf } from '../types/Camera';
import type { SearchItem } from '../types/SearchItem';
import CameraStore from './CameraStore';
import SearchSelectionStore from './SearchSelectionStore';

const { setInitialSearch, setItems, setSearchDate, recordHistory, applyInitialSearch } =
  SearchSelectionActions;
const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name);
const getNames = () => namesOf(SearchSelectionStore.getItems());
/**
 * Flattens a search to its start in milliseconds and the names of its items, so that one `toEqual`
 * checks content and order together.
 */
const getHistory = () =>
  SearchSelectionStore.getHistory().map(({ start, items }) => [start.instant.getTime(), ...namesOf(items)]);

beforeEach(() => ApplicationActions.resetAllData());

describe('the history', () => {
  // The items must be set first: `recordHistory` is handed only the start and takes the items from
  // the store.
  const record = (start: number, ...items: SearchItem[]) => {
    setItems(items);
    recordHistory(new Moment(new Date(start)));
  };

  test('holds twenty searches, newest first, each once and at its first place', () => {
    const { camera } = listRecorder(addService('https://gate.example'));
    record(1, camera(1), camera(2));
    record(1, camera(1), camera(3));
    // This is the first search again, as the order of the items doesn't count. It is neither added
    // nor moved to the front, so the one with Camera 3 stays ahead of it.
    record(1, camera(2), camera(1));
    expect(getHistory()).toEqual([
      [1, 'Camera 1', 'Camera 3'],
      [1, 'Camera 1', 'Camera 2'],
    ]);

    // Starts 2 to 20 add 19 searches to the two that are there. Of these 21 the oldest falls out,
    // which leaves the one with Camera 3 as the last.
    for (let start = 2; start < 21; start++) record(start, camera(1));
    expect(getHistory()).toHaveLength(20);
    expect(getHistory().at(-1)).toEqual([1, 'Camera 1', 'Camera 3']);
  });

  test('outlives a run and comes with a backup, and damaged records are left out', () => {
    const { camera } = listRecorder(addService('https://gate.example'));
    record(1, camera(1));
    // The round trip through JSON leaves plain data, as a later run would read it.
    const stored = JSON.parse(JSON.stringify(SearchSelectionStore.toStorageData()));
    const [whole] = stored.history;
    // Each entry breaks one thing that a record needs: being a record at all, a numeric start, a
    // start within the range of `Date` (1e300 is beyond it), a list of items, or at least one item
    // with a key.
    const damaged = [
      null,
      7,
      [],
      { ...whole, start: 'yesterday' },
      { ...whole, start: 1e300 },
      { ...whole, items: 'all' },
      { ...whole, items: [{ name: 'Gate' }, null] },
    ];
    const getStored = () => SearchSelectionStore.toStorageData().history;
    // The starts 0 to 29 make thirty different searches, ten more than are kept.
    const many = Array.from({ length: 30 }, (_, start) => ({ ...whole, start }));

    ApplicationActions.resetAllData();
    expect(getHistory()).toEqual([]);
    SearchSelectionActions.loadStorageData({ history: [...damaged, whole] });
    expect(getStored()).toEqual([whole]);
    // The damaged records are dropped before the list is cut, so the seven at the front take none
    // of the twenty places: the starts 0 to 19 remain.
    ApplicationActions.applyRestoreData({ searchSelection: { history: [...damaged, ...many] } });
    expect(getStored()).toEqual(many.slice(0, 20));
    // An object that merely has a length is no list. Loading it empties the history instead of
    // leaving the former one.
    SearchSelectionActions.loadStorageData({ history: { length: 1 } });
    expect(getHistory()).toEqual([]);
  });
});

test('a reset brings back the search that the page was opened for', () => {
  const { camera } = listRecorder(addService('https://gate.example'));
  const start = new Moment(new Date('2026-01-10T12:00Z'));
  setInitialSearch({ start, items: [camera(1)] });
  setItems([camera(2)]);
  // Both the items and the date are changed, since the reset has to bring back the two of them.
  setSearchDate({ start: new Moment(new Date()), useServerTime: true });
  applyInitialSearch();
  expect(SearchSelectionStore.getSearchDate()).toEqual({ start, useServerTime: false });
  expect(getNames()).toEqual(['Camera 1']);
});

describe('the start', () => {
  const atNoon = new Date('2026-01-10T12:00Z');

  // Noon UTC reads 17:30 on the first recorder, at +5:30. A start that was found keeps its
  // instant. One that was picked keeps its digits, and 17:30 at -3:30 is 21:00 UTC.
  test.each([
    { kind: 'was found', isPicked: false, instant: '2026-01-10T12:00Z', zone: 'GMT-3:30' },
    { kind: 'was picked', isPicked: true, instant: '2026-01-10T21:00Z', zone: 'GMT-3:30' },
  ])(
    'that $kind by the clock of one recorder goes on to another one as $instant',
    ({ isPicked, instant, zone }) => {
      const { server, camera } = connectRecorder();
      const other = listRecorder(server.service, '2');
      [server.gmtOffset, other.server.gmtOffset] = [5.5, -3.5];
      const start = new Moment(atNoon, new Clock(5.5), isPicked);
      setInitialSearch({ start, useServerTime: true, items: [camera(1)] });
      expect(SearchSelectionStore.getStart()).toEqual(start);
      setItems([other.camera(1)]);
      const { instant: moved, clock } = SearchSelectionStore.getStart();
      expect([moved, clock.zoneText(moved)]).toEqual([new Date(instant), zone]);
      // Going back gives the very first start, because `getStart` converts the stored moment when
      // asked and never writes the result back. Otherwise repeated changes could shift it.
      setItems([camera(1)]);
      expect(SearchSelectionStore.getStart()).toEqual(start);
    },
  );

  test('that nobody has chosen is an hour ago, whenever that is', () => {
    // Registered before the clock is replaced, so that the real one returns even if an expectation
    // fails.
    onTestFinished(() => void vi.useRealTimers());
    vi.useFakeTimers({ now: atNoon, toFake: ['Date'] });
    expect(SearchSelectionStore.getStart().instant).toEqual(new Date('2026-01-10T11:00Z'));
    vi.setSystemTime(new Date('2026-01-12T08:00Z'));
    // The usual start is kept as a number of milliseconds to count back from now, not as an
    // instant. Therefore the reset two days later gives 07:00 of that day, not 11:00 of the first.
    applyInitialSearch();
    expect(SearchSelectionStore.getStart().instant).toEqual(new Date('2026-01-12T07:00Z'));
  });

  test('of a previous search is its instant; earlier versions have stored what the recorder showed', async () => {
    // The zone has to differ from the recorder's, or the two ways of storing a start would give
    // the same number.
    await setTimeZone('America/New_York');
    const { server, camera } = connectRecorder();
    server.gmtOffset = 5.5;
    setItems([camera(1)]);
    recordHistory(new Moment(atNoon, new Clock(5.5)));
    const [{ gmtOffset, ...latest }] = JSON.parse(
      JSON.stringify(SearchSelectionStore.toStorageData().history),
    );
    expect(gmtOffset).toBe(5.5);
    // Noon UTC is 17:30 on the recorder. The older form holds the instant at which this device
    // reads 17:30, which in New York is 22:30 UTC, and it has no `gmtOffset` to tell it apart.
    const earlier = { ...latest, start: new Date(2026, 0, 10, 17, 30).getTime() };
    SearchSelectionActions.loadStorageData({ history: [{ gmtOffset, ...latest }, earlier] });

    const stored = SearchSelectionStore.toStorageData();
    // Both forms are written back as they were read. If the older one gained a `gmtOffset`, the
    // next run would take its 22:30 UTC for the true instant.
    expect(stored).toEqual({ history: [{ gmtOffset, ...latest }, earlier] });
    for (const { start, useServerTime } of SearchSelectionStore.getHistory()) {
      setSearchDate({ start, useServerTime });
      expect(SearchSelectionStore.getStart().instant).toEqual(atNoon);
    }
    // The start now comes from the older record, yet it is recognised as a known search and adds
    // nothing.
    recordHistory(SearchSelectionStore.getStart());
    expect(SearchSelectionStore.getHistory()).toHaveLength(2);
  });
});

test('a camera that is chosen as its copy, while its recorder is away, is searched on both as soon as that is there', () => {
  const { server, camera } = connectRecorder();
  copyToCloud(server);
  // Taken while the recorder still lists them, to serve as its answer further down.
  const cameras = [0, 1].flatMap((index) => recorderCameraOf(camera(index)) ?? []);
  ServerActions.disableServer(server);
  // The recorder is on again but hasn't listed its cameras, so the copy is all there is to choose.
  ServerActions.enableServer(server);
  const [copy] = CameraStore.getCameras();
  if (!copy) throw new Error('There is no copy.');
  expect(copy.sourceType).toBe('cloud');
  setItems([copy]);
  expect(SearchSelectionStore.getItems()).toEqual([copy]);

  // Nothing is chosen anew here: `getItems` looks the kept item up in the current list, and now
  // finds the recorder's camera with the copy beneath it.
  ServerActions.fetchCamerasSuccess(server, cameras);
  expect(SearchSelectionStore.getItems()).toMatchObject([
    { sourceType: 'nvr', children: [{ sourceType: 'cloud' }] },
  ]);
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

  // The same id in a new object, so the kept items have to be matched by key and not by identity.
  const anew = new KZWEB2.Server(service, server.name, server.id);
  ServiceActions.fetchServersSuccess(service, [anew]);
  // Camera 2 comes back under another name, and Camera 1 is missing from the list, which counts as
  // deleted. Audio devices haven't been listed yet, so the intercom stays chosen although it can't
  // be searched.
  ServerActions.fetchCamerasSuccess(anew, [new KZWEB2.Camera(anew, 2, 0, 'Gate')]);
  expect(SearchSelectionStore.getItems()).toMatchObject([{ name: 'Gate', source: { server: anew } }]);
  // The kept item still bears the name it had when it was chosen; only `getItems` shows the new
  // one.
  expect(namesOf(SearchSelectionStore.getChosen())).toEqual(['Camera 2', 'Intercom']);
});

test.each<{ event: string; end: (server: KZWEB2.Server) => void; left: string[] }>([
  {
    event: 'its recorder is switched off',
    // The intercom has no copy to fall back on, so it goes with the recorder.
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
