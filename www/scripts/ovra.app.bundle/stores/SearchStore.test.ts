/*
 * Sends requests through `SearchActions.getSearch` and checks which sources the search keeps, and
 * what the store has to tell the user about it. Where a test needs an answer, it hands a made-up
 * result to `searchRetrieved`. An extension of a search goes the same way, but joins the running
 * one instead of replacing it. What an earlier test has left behind is forgotten before the next
 * one.
 */
import { beforeEach, expect, test } from 'vitest';
import { forgetRun } from '../../../../test/browser/forgetRun';
import { createSearchResult } from '../../../../test/browser/showSearch';
import * as KZWEB2 from '../../api-v2';
import SearchActions from '../actions/SearchActions';
import { RequestStatusTypes } from '../libs/RequestStatusTypes';
import { ArchiveMetadata } from '../libs/search/ArchiveMetadata';
import { ArchiveCamera } from '../types/ArchiveCamera';
import { AudioDevice } from '../types/AudioDevice';
import { Camera } from '../types/Camera';
import type { SearchItem } from '../types/SearchItem';
import SearchStore from './SearchStore';

beforeEach(forgetRun);

/**
 * Built in UTC, so the zone of the machine doesn't matter. Months count from 0, so 11 is December.
 */
const at = (hour: number) => new Date(Date.UTC(2025, 11, 4, hour));
const span = { start: at(8), end: at(12) };

const service = new KZWEB2.Service('https://gate.example');
service.setVersion(new KZWEB2.ServiceVersion(8, 7, 12), new KZWEB2.ServiceVersion());
/**
 * The MAC address is there for `copyOf`, as a recorder without one has no copies in the cloud.
 */
const createServer = (id: string, loginRequired = true) =>
  Object.assign(new KZWEB2.Server(service, `Recorder ${id}`, id, loginRequired), { macAddress: `00-0${id}` });
const [gate, yard, open] = [createServer('1'), createServer('2'), createServer('3', false)];

const createCamera = (server: KZWEB2.Server, id: number, children: readonly Camera[] = []) =>
  new Camera(new KZWEB2.Camera(server, id), children);
const copyOf = (server: KZWEB2.Server, id: number) => {
  const copy = ArchiveCamera.fromCamera(new KZWEB2.Camera(server, id), { id: 1 });
  if (!copy) throw new Error('A recorder without an address has no copies.');
  return new Camera(copy);
};

const LEFT_OUT = 'Some sources were left out of this search.';

// `kept` is how many of the items remain. All of them lie on one recorder in the end, and 17
// cameras are cut to 16.
test.each<{ what: string; items: SearchItem[]; kept: number }>([
  { what: 'all of one recorder', items: [createCamera(gate, 1), createCamera(gate, 2)], kept: 2 },
  { what: 'cameras of two recorders', items: [createCamera(gate, 1), createCamera(yard, 1)], kept: 1 },
  {
    what: 'more cameras than there are panels',
    items: Array.from({ length: 17 }, (_, id) => createCamera(gate, id)),
    kept: 16,
  },
  {
    what: 'sound, which this web service can not search',
    items: [new AudioDevice(new KZWEB2.AudioDevice(gate, '1')), createCamera(gate, 1)],
    kept: 1,
  },
])('of $what, $kept are searched', ({ items, kept }) => {
  SearchActions.getSearch({ ...span, items });
  expect(SearchStore.getItems()).toHaveLength(kept);
  // The user is warned only if something was dropped: 2 of 2 says nothing, 16 of 17 does.
  expect(SearchStore.getWarningMessage()).toBe(kept < items.length ? LEFT_OUT : null);
});

test('a camera is searched with its own copy alone, and without one where anybody may look', () => {
  // Only the second child is a copy of camera 1. The others are another camera of the recorder and
  // the copy of that one.
  const children = [createCamera(gate, 2), copyOf(gate, 1), copyOf(gate, 2)];
  const items = [createCamera(gate, 1, children), createCamera(open, 1, [copyOf(open, 1)])];
  // One search for each, because cameras of two recorders in one request would lose one of them.
  for (const item of items) SearchActions.getSearch({ ...span, items: [item] });
  // Read from the cameras that were passed in: `getSearch` changes their `children` in place, so a
  // caller sees the change too.
  expect(items.map((item) => item.children)).toEqual([[children[1]], []]);
});

test('what lies in cold storage is told once, and nothing of a search is there any more after it', () => {
  const camera = copyOf(gate, 1);
  const clip = { start: at(9), end: at(10), type: 'none', clipId: 'a', blobTier: 3 };
  const id = camera.source instanceof ArchiveCamera ? camera.source.id : '';
  const metadata = { [id]: new ArchiveMetadata('https://cloud.example', '1', [clip]) };
  // The failure and the cold clip are both in one result, so that two different warnings come of
  // it.
  const cloudArchive = {
    success: false,
    unanswered: [],
    refused: [],
    metadata,
    target: null,
    macToIdMap: null,
  };
  const request = { ...span, items: [camera] };
  SearchActions.getSearch(request);
  SearchActions.searchRetrieved(createSearchResult(request, { cloudArchive }));
  expect(SearchStore.getSearchRequestState()).toBe(RequestStatusTypes.noResults);

  // Begins at 12, where the first span ends. The shown span grows to 8 to 16, and the result is
  // joined to what was found.
  const extension = { ...request, start: at(12), end: at(16), isContinousSearch: true };
  SearchActions.getSearch(extension);
  SearchActions.searchRetrieved(createSearchResult(extension, { cloudArchive }));
  expect(SearchStore.getDisplayEnd()).toEqual(at(16));
  const warnings: (string | null)[] = [];
  // `getWarningMessage` shows the oldest warning and clearing it uncovers the next, until there is
  // none. Both results report the same two troubles, yet each is told once.
  while (SearchStore.getWarningMessage()) {
    warnings.push(SearchStore.getWarningMessage());
    SearchActions.clearWarningMessage();
  }
  expect(warnings).toEqual([
    'An error occurred while searching the cloud archive.',
    expect.stringContaining('cold storage'),
  ]);

  SearchActions.clearSearch();
  SearchActions.getSearch(extension); // asked for just before the end
  // The extension comes too late: without an active search the store ignores it, or a cleared
  // search would come back to life.
  expect(SearchStore.isActive()).toBe(false);
  // The items are gone, but the end of the shown span stays, since the timeline of the next search
  // begins from there.
  expect([SearchStore.getItems(), SearchStore.getDisplayEnd()]).toEqual([[], at(16)]);
});
