/*
 * Drives the tool bar of a search through the clicks and bus messages that a page would send. One
 * set of widgets is made when the module loads and serves all tests, so the mode is put back
 * before each test, and a search made by the helper is taken back when its test ends. The tests
 * record messages by name and compare their order, or read the buttons, the rows and the shared
 * state.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import * as KZWEB2 from '../../api-v2';
import { addSystem } from '../address/testing/addSystem';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import { mode, playState, searchMode } from '../core/types';
import { PanelManager } from '../panels/PanelManager';
import { state } from '../state/state';
import { StateManager } from '../systems/StateManager';
import { tellSearched } from '../systems/testing/tellSearched';
import { ThumbnailPanels } from './bar/ThumbnailPanels';
import { ExportButtons } from './export/ExportButtons';
import { SearchModeToggle } from './SearchModeToggle';

// The widgets live as long as the page, so all tests share them.
const createButton = () => document.createElement('button');
const [timeline, thumbnail] = [createButton(), createButton()];
const [downloadAndExport, saveImage] = [createButton(), createButton()];
const rows = document.createElement('div');
const room = document.createElement('div');
const panels = document.createElement('div');
room.style.cssText = 'position: fixed; right: 0; width: 300px; height: 300px';
room.append(panels);
// The room gets its 300 by 300 pixels only once it is in the document, and the panels lie within
// it.
document.body.append(room);
// No reference is kept: the tests reach these objects through the bus, the shared state and the
// buttons.
new StateManager();
new PanelManager({ container: panels });
new ExportButtons({ container: room, downloadAndExport, saveImage });
new SearchModeToggle({ timeline, thumbnail });
new ThumbnailPanels(rows);

beforeEach(() => {
  // The mode comes first, because outside of a search a new kind is merely remembered and would
  // not take effect at once.
  publish('modeChange', mode.search);
  publish('searchModeChange', searchMode.timeline);
});

/** A system that may be searched, with a camera in the first two panels of the search. */
function search() {
  const system = addSystem('1', { cameras: [1, 2] });
  const [gate, dock] = system.cameras;
  if (!gate || !dock) throw new Error('The system has no cameras.');
  for (const camera of [gate, dock]) Object.assign(camera, { video: true, formats: ['jpeg'] });
  const { server } = system;
  const rights = { base: true, cameras: true, saveImage: true, exportVideo: true };
  const searchRights = Object.assign(new KZWEB2.SearchUserPermissions(), rights);
  // Only the rights for searching are granted here; those for live video keep their defaults.
  server.passthroughPermissions = new KZWEB2.UserPermissions(new KZWEB2.LiveUserPermissions(), searchRights);
  // Laid out before the cameras are attached, so that panels 0 and 1 belong to this layout. A test
  // below expects it back as layouts[1].
  const [, four] = layouts;
  if (four) publish('changePanelLayout', four);
  publish('attachItemPanel', 0, gate);
  publish('attachItemPanel', 1, dock);
  publish('searchCreated', new KZWEB2.Search('7', system.cameras));
  // Registered here, so that a test which fails halfway still leaves no search or system to the
  // next one.
  onTestFinished(() => {
    publish('searchDestroyed');
    publish('serverLoggedOut', system);
  });
  return { system, gate, dock };
}

/** The tool bar may have moved by the second click, which then meets another button. */
function clickTwice(first: HTMLElement, second = first): void {
  // The detail of a click counts the presses in a row, which is how the second half of a double
  // click is told from a new click. A plain click() reports 0.
  first.dispatchEvent(new MouseEvent('click', { detail: 1 }));
  second.dispatchEvent(new MouseEvent('click', { detail: 2 }));
}

test('each kind of search gets back its layout, and whoever hears of the change finds the panels laid out', () => {
  const { gate } = search();
  const seen = record('changePlayState', 'searchModeChange', 'destroyThumbnailSearch');
  // The second half lands on the timeline button and must not switch back. The plain click after
  // it asks for the kind that is already on, and must add nothing to the three messages.
  clickTwice(thumbnail, timeline);
  thumbnail.click();
  expect(seen).toEqual([
    ['changePlayState', playState.pause],
    ['searchModeChange', searchMode.thumbnail],
    ['destroyThumbnailSearch', 9],
  ]);
  expect(state.currentPanelItems.layout).toBe(layouts[5]);
  expect([timeline.ariaPressed, thumbnail.ariaPressed]).toEqual(['false', 'true']);
  timeline.click();
  // The camera comes back with the layout, not just empty panels.
  expect(state.currentPanelItems.items[0]).toBe(gate);
  expect(state.currentPanelItems.layout).toBe(layouts[1]);
});

test('outside of a search, its kind is remembered and the panels stay as they are', () => {
  publish('modeChange', mode.live);
  const seen = record('changePanelLayout', 'changePlayState', 'searchModeUpdated');
  publish('searchModeChange', searchMode.thumbnail);
  // Not even searchModeUpdated is sent yet: it follows when the search mode is entered again.
  expect(seen).toEqual([]);
  publish('modeChange', mode.search);
  expect(seen.at(-1)).toEqual(['searchModeUpdated', searchMode.thumbnail]);
});

test('thumbnails have a row once one camera is chosen, and panels without any say nothing', () => {
  const { gate, dock } = search();
  tellSearched([gate, dock]);
  const seen = record('setTextOsd');
  thumbnail.click();
  expect(rows.classList.contains('hide')).toBe(true);
  expect(seen.filter(([, , text]) => text === '')).toHaveLength(9);
  tellSearched([gate]);
  expect(rows.classList.contains('hide')).toBe(false);

  // The message carries a number of panels, so 2 stands for panels 0 and 1, and the other seven
  // stay silent.
  publish('thumbnailSearchDestroyed', 2);
  expect(seen.filter(([, , text]) => text === 'Acquiring').map(([, panel]) => panel)).toEqual([0, 1]);
});

test('the picture that is saved is that of the panel which fills the room, or was chosen, and only one that the search has', async () => {
  const { gate, dock } = search();
  const seen = record('startImageDownload');
  clickTwice(saveImage);
  for (const panel of [1, 0]) {
    // Filling the room outweighs being selected: in the second round panel 1 is selected while
    // panel 0 is enlarged, and gate is saved.
    publish('zoomPanel', panel);
    publish('selectedPanel', 1);
    saveImage.click();
    // The title is read only after waiting microtasks have run.
    await Promise.resolve();
    expect(saveImage.title).toBe(`Save Image: Camera ${panel + 1}`);
    // The same message again ends the enlargement. Otherwise panel 0 would still win over panel 1,
    // which is selected after the loop.
    publish('zoomPanel', panel);
  }
  publish('selectedPanel', 1);
  dock.video = false; // by now, it has no live video any more
  saveImage.click();
  // One from the double click, two from the loop, and the last from the selected panel.
  expect(seen.map(([, camera]) => camera)).toEqual([gate, dock, gate, dock]);
  publish('searchDestroyed');
  expect(saveImage.hasAttribute('disabled')).toBe(true);
  expect(saveImage.title).toBe('Save Image - No image available at current position.');
});

test('what lies between two marks can be exported, where any system allows it', () => {
  const { system } = search();
  const isDisabled = () => downloadAndExport.hasAttribute('disabled');
  // One mark alone spans nothing, so the button needs both.
  publish('videoExportStartTimeSet', new Date());
  expect(isDisabled()).toBe(true);
  publish('videoExportEndTimeSet', new Date());
  expect([isDisabled(), downloadAndExport.title]).toEqual([false, 'Export and Download Video']);
  publish('videoExportStartTimeSet', null);
  expect(isDisabled()).toBe(true);
  publish('videoExportEndTimeSet', null);

  Object.assign(system.server.passthroughPermissions?.searchPermissions ?? {}, { exportVideo: false });
  // Changing the rights sends no message, so the mode is published again to have the buttons look
  // at them.
  publish('modeChange', mode.search);
  expect(downloadAndExport.classList.contains('hide')).toBe(true);
  expect(saveImage.classList.contains('hide')).toBe(false);
});
