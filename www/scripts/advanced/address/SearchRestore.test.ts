/*
 * Checks how a stored search is run again once the search page, the system and its cameras are
 * there, and how late microphones join it. `restore()` starts a `SearchRestore`. The tests then
 * publish what the page and the systems would, call `review()` by hand after a change to a system,
 * and compare the recorded bus events in order. Most systems are made up by `addSystem`; the tests
 * about late microphones use demo systems whose audio list can be held back.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { urls } from '../../api-v2/head/urls';
import { publish, subscribe } from '../core/bus';
import { layouts } from '../core/layouts';
import { maximumInputsAllowed } from '../core/limits';
import { mode, panelItem, playState, searchMode } from '../core/types';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { beginStep } from '../systems/progress';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { tellSearched } from '../systems/testing/tellSearched';
import type { SearchScreen } from './Screen';
import { SearchRestore } from './SearchRestore';
import { addSystem } from './testing/addSystem';
import { record } from './testing/record';

const start = Date.UTC(2026, 4, 12, 12);
/**
 * One hour, so that the zooms used below, from 30 to 330 seconds after the start, lie within it.
 */
const span = { start, end: start + 3_600_000 };

new StateManager();
beforeEach(() => {
  state.modes.main = mode.search;
  state.modes.search = searchMode.timeline;
});

const inPanel = (panel: number, systemId: string, itemId: number) => ({
  panel,
  systemId,
  itemId,
  kind: panelItem.camera,
});

function restore(screen: Partial<SearchScreen>) {
  const wanted: SearchScreen = {
    mode: 'search',
    items: [],
    audioInputs: [],
    searchMode: 'timeline',
    span,
    ...screen,
  };
  const restoring = new SearchRestore(wanted);
  onTestFinished(() => restoring.end());
  restoring.start();
  // The shown screen passed in has no items and no span. If the result has them, the restore put
  // them back; once it is done, the empty ones come through.
  return { restoring, complete: () => restoring.complete({ ...wanted, items: [], span: undefined }) };
}

test('one system is searched once its page and its cameras are there, and the others are told of', async () => {
  const [one, other] = [addSystem('1', { progress: 'loading' }), addSystem('2', { cameras: [5] })];
  const seen = record('changePlayState', 'searchModeChange', 'changePanelLayout', 'retrieveSearchMetadata');
  // Both systems have a camera 5. The first reference whose system is listed decides, so system 1
  // is searched although only system 2 is ready.
  const items = [inPanel(0, '1', 5), inPanel(1, '2', 5)];
  const { restoring, complete } = restore({ items, layout: layouts[1], searchMode: 'thumbnail' });
  expect(seen.splice(0)).toEqual([
    ['changePlayState', 'pause'],
    ['searchModeChange', 'thumbnail'],
    ['changePanelLayout', layouts[1]],
  ]);
  one.cameras = other.cameras.map((camera) => camera.cloneCamera());
  beginStep(one, 'loaded');
  one.loaded = true;
  // The system is ready but the page isn't: until `searchModeChanged`, the panels are still being
  // laid out and nothing may be searched.
  restoring.review(one);
  expect(seen).toEqual([]);

  publish('searchModeChanged', 'thumbnail');
  // The event has already started the search by itself. This second review must not start another.
  restoring.review();
  expect(seen).toEqual([
    [
      'retrieveSearchMetadata',
      one.server,
      one.cameras,
      [],
      new Date(span.start),
      new Date(span.end),
      false,
      true,
    ],
  ]);
  expect(complete()).toMatchObject({ items, span });
  tellSearched(one.cameras);
  expect(complete()).toMatchObject({ items: [], span: undefined });

  // One of two cameras was found, so the search is incomplete and the user is told.
  await expect.element(page.getByText('Some sources were left out of this search.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
});

test('the replay of a layout with more cameras than can be searched together says so', async () => {
  const cameras = Array.from({ length: maximumInputsAllowed + 1 }, (_, id) => id);
  addSystem('6', { cameras });
  // Every camera is found, so the count matches. It is the limit, exceeded by one, that makes the
  // search incomplete.
  restore({ items: cameras.map((id) => inPanel(id, '6', id)), layout: layouts.at(-1), isQuickReplay: true });
  publish('searchModeChanged', 'timeline');
  await expect.element(page.getByText('Some sources were left out of this search.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
});

test('what the user has looked at and was about to export is there again, once, when the search is in effect', async () => {
  const { cameras } = addSystem('3', { cameras: [5, 6] });
  const seen = record(
    'updateSearchInputsSelections',
    'setVideoExportStartTime',
    'setVideoExportEndTime',
    'showVideoExportDialog',
  );
  const videoExport = { systemId: '3', cameraIds: [5, 6], start: span.start, format: 'mp4' };
  const marks = { end: span.start + 60_000 };
  // Camera 5 sits in panel 1, beyond the layout, so it comes back deselected. The searched cameras
  // are in the order 5, 6, which gives `[false, true]`.
  restore({ items: [inPanel(0, '3', 6), inPanel(1, '3', 5)], layout: layouts[0], marks, videoExport });
  state.exportFormats = ['ps', 'mp4'];
  publish('searchModeChanged', 'timeline');
  // The first result ends the restore and its subscriptions, so the second must change nothing.
  for (let time = 0; time < 2; time++) tellSearched(cameras);
  // Selection, marks and dialog follow in a microtask after the result, which has to run before
  // the comparison.
  await Promise.resolve();
  // The marks come first, with only an end. Opening the dialog then sets its own times: the stored
  // start, and null for the end that is missing.
  expect(seen).toEqual([
    ['updateSearchInputsSelections', [false, true], []],
    ['setVideoExportEndTime', new Date(marks.end)],
    ['setVideoExportStartTime', new Date(span.start)],
    ['setVideoExportEndTime', null],
    ['showVideoExportDialog', 'mp4'],
  ]);
});

test('a search begins without microphones whose list is late, and goes on with them where the user is by then', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  // Held before the system loads, so that its cameras are known while the microphones are still
  // unlisted.
  await demo.hold(urls.audio);
  await loadSystem(first);
  const seen = record('playStateChange', 'retrieveSearchMetadata');
  const [camera] = first.cameras;
  if (!camera) throw new Error('The test room has no camera.');
  const audioInputs = [{ systemId: first.server.id, itemId: 1 }];
  const items = [inPanel(0, first.server.id, Number(camera.id))];
  const moment = span.start + 60_000;
  const { restoring, complete } = restore({ items, audioInputs, moment, isQuickReplay: true });
  expect(state.moment).toEqual(new Date(moment));
  publish('searchModeChanged', 'timeline');
  expect(seen.splice(0)).toEqual([
    [
      'retrieveSearchMetadata',
      first.server,
      [camera],
      [],
      new Date(span.start),
      new Date(span.end),
      false,
      true,
    ],
    ['playStateChange', playState.play],
  ]);
  // With the cameras found and the sound still missing, the restore now listens for the
  // microphones instead of ending.
  tellSearched([camera]);
  expect(complete()).toMatchObject({ audioInputs });
  const zoomed = [new Date(span.start + 30_000), new Date(span.start + 330_000)] as const;
  // A zoom by the user over the same inputs. The restore keeps waiting and takes over this span
  // and its server time; other inputs would have ended it.
  publish('retrieveSearchMetadata', first.server, [camera], [], ...zoomed, true);
  seen.length = 0;

  // The review is put off to a microtask, after the listeners that hear of the list directly.
  subscribe('serverAudioInputsLoaded', () => queueMicrotask(() => restoring.review()));
  await demo.release(urls.audio);
  await expect.poll(() => seen).toHaveLength(2);
  // Event name and server are cut off. The rest must have the microphone, the zoomed span and the
  // user's server time.
  expect(seen[0]?.slice(2)).toEqual([[camera], [first.audio[0]], ...zoomed, true, true]);
  // The second search plays on because the first one was playing.
  expect(seen[1]).toEqual(['playStateChange', playState.play]);
});

test('microphones that are listed while the first search loads belong to it, also after a zoom', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await demo.hold(urls.audio);
  await loadSystem(first);
  const cameras = first.cameras.slice(0, 1);
  const systemId = first.server.id;
  const items = cameras.map(({ id }) => inPanel(0, systemId, Number(id)));
  const { restoring } = restore({ items, audioInputs: [{ systemId, itemId: 1 }] });
  publish('searchModeChanged', 'timeline');
  const zoomed = [new Date(span.start + 30_000), new Date(span.start + 330_000)] as const;
  // No result has been told yet, so this zoom comes while the first search still loads.
  publish('retrieveSearchMetadata', first.server, cameras, [], ...zoomed, true);

  const seen = record('retrieveSearchMetadata');
  subscribe('serverAudioInputsLoaded', () => queueMicrotask(() => restoring.review()));
  await demo.release(urls.audio);
  // Just one event: the search is repeated with sound, and without a quick replay nothing starts
  // to play.
  await expect.poll(() => seen).toHaveLength(1);
  expect(seen[0]?.slice(2)).toEqual([cameras, [first.audio[0]], ...zoomed, true, true]);
});

test('a search of the user takes the place of one that waits', () => {
  const system = addSystem('5', { cameras: [5], progress: 'loading' });
  const { restoring } = restore({ items: [inPanel(0, '5', 5)] });
  publish('searchModeChanged', 'timeline');
  // The inputs differ from what was asked, and no sound is awaited, so the restore gives up.
  publish('retrieveSearchMetadata', system.server, [], [], new Date(span.start), new Date(span.end), false);
  // Recording begins after the user's search, so only a search by the restore could appear in it.
  const seen = record('retrieveSearchMetadata');
  beginStep(system, 'loaded');
  restoring.review();
  expect(seen).toEqual([]);
});
