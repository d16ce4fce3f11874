/*
 * Checks how `CurrentScreen` puts the shared state into the words of an address. Each test fills
 * that state directly, changes the mode over the bus, and compares what `describe` returns. The
 * first covers live panels and a view, the second how the cameras of a search are spread over
 * panel numbers.
 */
import { expect, test } from 'vitest';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { View } from '../../api-v2/video/View';
import { ViewSlotItem } from '../../api-v2/video/viewItems';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import { mode, searchMode, sidebar } from '../core/types';
import { state } from '../state/state';
import { tellSearched } from '../systems/testing/tellSearched';
import { CurrentScreen } from './CurrentScreen';
import { addSystem } from './testing/addSystem';

const [one, four] = layouts;
const HOUR = 3_600_000;

test('a screen names what outlives a session: cameras by their source, maps by their own id, a view with its systems', () => {
  const current = new CurrentScreen(() => {});
  expect(current.describe()).toBeUndefined();
  const { server, cameras } = addSystem('1', { cameras: [5] });
  const other = addSystem('2', {}).server;
  publish('modeChange', mode.live);
  // A digital view has an id of its own, but is described by its source: `cut-5` becomes camera 5.
  const digitalView = new Camera(server, 'cut-5');
  digitalView.sourceCamera = cameras[0] ?? digitalView;
  const map = new RecorderMap(server.service, '0x2a_/Yard', other);
  // -1 is an empty panel. It is left out, while the others keep their numbers, here 0 and 2.
  Object.assign(state.currentPanelItems, { layout: four, items: [map, -1, digitalView, -1] });
  const items = [new ViewSlotItem('5', server, Camera), new ViewSlotItem('/Yard', other, RecorderMap, 1)];
  state.shownView = new View('Yard', null, items, 4);

  const screen = {
    mode: 'live',
    layout: four,
    items: [
      { panel: 0, systemId: '2', itemId: '/Yard', kind: 2 },
      { panel: 2, systemId: '1', itemId: 5, kind: 1 },
    ],
  };
  // The view is already set, but is named only while the sidebar shows the views.
  expect(current.describe()).toEqual({ ...screen, sidebar: 'cameras' });
  publish('sideBarChange', sidebar.views);
  expect(current.describe()).toMatchObject({ ...screen, view: { name: 'Yard', systemIds: ['1', '2'] } });
});

test('a search has its span, and all its cameras, by their panels', () => {
  const current = new CurrentScreen(() => {});
  const { cameras } = addSystem('1', { cameras: [5, 6, 7] });
  const [, looked] = cameras;
  publish('modeChange', mode.search);
  Object.assign(state.currentPanelItems, { layout: one, items: [looked] });
  const instant = Date.UTC(2026, 4, 12, 9);
  tellSearched(cameras, { start: new Date(instant), end: new Date(instant + HOUR) });
  // Camera 6 is the one in panel 0. The others are numbered from the layout's length, 1, in the
  // order of the search: 5 gets panel 1, and 7 gets panel 2.
  expect(current.describe()).toMatchObject({
    searchMode: 'timeline',
    items: [
      { panel: 1, systemId: '1', itemId: 5, kind: 1 },
      { panel: 0, systemId: '1', itemId: 6, kind: 1 },
      { panel: 2, systemId: '1', itemId: 7, kind: 1 },
    ],
    span: { start: instant, end: instant + HOUR },
  });
  // Thumbnails are numbered by the search alone: camera 5 now gets panel 0, although 6 is still
  // attached there.
  state.modes.search = searchMode.thumbnail;
  tellSearched(cameras.slice(0, 1));
  expect(current.describe()).toMatchObject({ items: [{ panel: 0, systemId: '1', itemId: 5, kind: 1 }] });
});
