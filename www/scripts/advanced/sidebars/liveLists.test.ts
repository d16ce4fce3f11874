/*
 * Drives the four lists of the side bar in a real browser, together with the panels they fill. A
 * test builds systems with `load`, announces lists over the bus and clicks rows; then it compares
 * the rows, the marks, the names on the panels or the messages that `record` has collected.
 * Widgets, panels and mode outlive each test, so `beforeEach` sets a common start. Rows may be
 * drawn later than the message that changes them, and so are polled; where a mark must stay as it
 * is, a timer is awaited first, since a poll would pass on the old state.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import * as KZWEB2 from '../../api-v2';
import { addSystem } from '../address/testing/addSystem';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { layouts } from '../core/layouts';
import type { SystemRecord } from '../core/records';
import { mode, sidebar, sort } from '../core/types';
import { PanelManager } from '../panels/PanelManager';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { beginStep } from '../systems/progress';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { LiveGroupsList } from './LiveGroupsList';
import { LiveInputsList } from './LiveInputsList';
import { LiveMapsList } from './LiveMapsList';
import { LiveViewsList } from './LiveViewsList';

// The widgets live as long as the page, so all tests share them.
const [one, four] = layouts as [KZWEB2.Layout, KZWEB2.Layout];
const room = document.createElement('div');
const container = document.createElement('div');
room.style.cssText = 'position: fixed; right: 0; width: 300px; height: 300px';
room.append(container);
document.body.append(room);
new StateManager();
new PanelManager({ container });
for (const List of [LiveInputsList, LiveViewsList, LiveMapsList, LiveGroupsList]) {
  const node = document.createElement('div');
  document.body.append(node);
  new List({ node });
}

beforeEach(() => {
  publish('modeChange', mode.live);
  publish('changePanelLayout', one);
  publish('changePanelLayout', four);
  for (let panel = 0; panel < 4; panel++) publish('detachItemPanel', panel);
  // Registered here, this runs after every test, also one that fails, and empties the lists for
  // the next.
  onTestFinished(() => {
    publish('serversViewsLoaded', [], [], []);
    publish('serverMapsLoaded', [], []);
    publish('serverGroupsLoaded', [], []);
  });
});

/**
 * The name must match in full, with its note: a camera without video is found as 'Lost - (Video
 * Loss)', not as 'Lost'. `nameOf` reads the label alone, so `listed` gives 'Lost' for the same
 * row.
 */
const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
const nameOf = (element: Element) => element.querySelector('.label')?.textContent;
const listed = () => page.getByRole('treeitem').elements().map(nameOf);
const marked = () => page.getByRole('treeitem', { selected: true }).elements().map(nameOf);
/** What the panels show, by name. */
const shown = () =>
  state.currentPanelItems.items.map((item) => (item !== -1 && 'name' in item ? item.name : '-'));

/** A loaded system whose cameras have these names, and all of them video unless told otherwise. */
function load(id: string, names: readonly string[], more: Partial<KZWEB2.Camera> = {}): SystemRecord {
  // Ids count from 1, so with ['Gate', 'Dock'] Gate is camera 1 and Dock camera 2. Views, maps and
  // groups below refer to cameras by these numbers. Two loaded systems therefore share ids.
  const system = addSystem(id, { cameras: names.map((_, index) => index + 1) });
  const rights = system.server.userPermissions?.livePermissions;
  Object.assign(rights ?? {}, { views: true, maps: true, groups: true });
  for (const [index, camera] of system.cameras.entries()) {
    Object.assign(camera, { name: names[index], video: true, ...more });
  }
  // Announced after names and rights are set, so that the lists draw them. Whoever changes a
  // camera of the result has to publish this again.
  publish('serverLoaded', id, true);
  return system;
}

test('a double click fills the layout with the camera and those that follow it, or the panel that fills the room', async () => {
  publish('sideBarChange', sidebar.cameras);
  const [, , lost] = load('1', ['Gate', 'A & B <b>', 'Lost', 'Dock']).cameras;
  if (lost) lost.video = false;
  load('2', ['Mill', 'Off'], {}).cameras.splice(1, 1);
  // `load` has announced both systems before Lost lost its video and Off was removed; this makes
  // the lists look again.
  publish('serverLoaded', '1', true);
  await expect.poll(listed).toEqual(['System 1', 'Gate', 'A & B <b>', 'Lost', 'Dock', 'System 2', 'Mill']);

  await row('Dock').dblClick();
  // Filling starts with Dock, goes on to Mill in the next system and starts again from the top
  // with Gate. The four panels are full before it comes to Lost.
  expect(shown()).toEqual(['Dock', 'Mill', 'Gate', 'A & B <b>']);
  await row('Lost - (Video Loss)').dblClick();
  expect(shown()[0]).toBe('Dock');
  if (lost) lost.ptz = true; // a camera that may be moved back to where it sees something
  await row('Lost - (Video Loss)').dblClick();
  // Lost takes the first panel from Dock, and the other three stay. Filling on from Lost would
  // have put Dock second.
  expect(shown()).toEqual(['Lost', 'Mill', 'Gate', 'A & B <b>']);

  // Panel 1 fills the room from here to the second 'zoomPanel', so Dock replaces Mill there, and
  // the other panels neither change nor count for the marks.
  publish('zoomPanel', 1);
  await row('Dock').dblClick();
  expect(shown()).toEqual(['Lost', 'Dock', 'Gate', 'A & B <b>']);
  await expect.poll(marked).toEqual(['Dock']);
  publish('zoomPanel', 1);
  // In the order of the list, not of the panels.
  await expect.poll(marked).toEqual(['Gate', 'A & B <b>', 'Lost', 'Dock']);

  publish('sortSidebarSection', mode.live, sidebar.cameras, sort.ZtoA);
  onTestFinished(() => publish('sortSidebarSection', mode.live, sidebar.cameras, sort.None));
  await expect.poll(listed).toEqual(['System 2', 'Mill', 'System 1', 'Lost', 'Gate', 'Dock', 'A & B <b>']);
});

test('a camera has video when its system has last said so, whatever the list has said before', async () => {
  publish('sideBarChange', sidebar.cameras);
  const { demo, first } = await startDemoSystems({ recorders: ['testRoom'] });
  await demo.setNaturalEvents(false);
  await loadSystem(first);
  const { id } = first.server;
  const [camera, second] = first.cameras;
  if (!camera || !second) throw new Error('The test room lacks cameras.');
  // This is what the list says; the row loses its note once the camera is on a panel.
  camera.video = false;
  publish('serverLoaded', id, true);
  await expect.element(row('Camera 1 - (Video Loss)')).toBeVisible();

  publish('attachItemPanel', 0, camera);
  await expect.element(row('Camera 1')).toBeVisible();
  await row('Camera 1').dblClick();
  expect(shown()).toEqual(['Camera 1', 'Camera 2', 'Camera 3', 'Camera 4']);

  await demo.setCameraStatus(id, second.id, { loss: true });
  await expect.element(row('Camera 2 - (Video Loss)')).toBeVisible();
  await row('Camera 1').dblClick();
  expect(shown()).toEqual(['Camera 1', 'Camera 3', 'Camera 4', 'Camera 5']);
  await row('Camera 2 - (Video Loss)').dblClick();
  expect(shown()[0]).toBe('Camera 1');
});

test('a row is marked for as long as any panel shows its camera, or a view of it, and not for that of another system', async () => {
  publish('sideBarChange', sidebar.cameras);
  const [gate] = load('1', ['Gate']).cameras;
  load('2', ['Mill']);
  if (!gate) return;
  // The view is an item of its own, with its own id, and leads to the row of Gate through
  // `sourceCamera`. Mill has the same camera id as Gate, 1, in the other system, and must stay
  // unmarked.
  const view = Object.assign(gate.cloneCamera(), { id: 'view', sourceCamera: gate });
  publish('attachItemPanel', 0, gate);
  publish('attachItemPanel', 2, view);
  await expect.poll(marked).toEqual(['Gate']);
  publish('detachItemPanel', 0);
  await new Promise((resolve) => setTimeout(resolve));
  expect(marked()).toEqual(['Gate']);
  publish('detachItemPanel', 2);
  await expect.poll(marked).toEqual([]);
});

test('microphones say whether they are heard', async () => {
  publish('sideBarChange', sidebar.cameras);
  const system = load('1', []);
  const microphone = new KZWEB2.AudioDevice(system.server, '1', 'Hall', true, true);
  system.audio = [microphone, new KZWEB2.AudioDevice(system.server, '2', 'Speaker', true, false)];
  publish('serverAudioInputsLoaded', system);
  const asked = record('attachAudioInput', 'detachAudioInput');
  await row('Hall').dblClick();
  publish('audioInputAttached', microphone);
  await expect.poll(marked).toEqual(['Hall']);
  // An interrupted microphone still counts as attached: the double click that follows asks to
  // detach it, not to attach it again.
  publish('audioInputInterrupted', microphone, 'Connecting…');
  await row('Hall - (Connecting…)').dblClick();
  expect(asked).toEqual([['attachAudioInput', microphone], ['detachAudioInput']]);
  publish('audioInputDetached', microphone);
  await expect.poll(marked).toEqual([]);
});

const { ViewSlotItem, View } = KZWEB2;

/** A view of four panels, each item of which is a camera by its number, or a map by its id. */
function createView(name: string, { server }: SystemRecord, items: readonly (number | string)[], id = name) {
  const slots = items.map(
    (item, slot) =>
      new ViewSlotItem(item, server, typeof item === 'number' ? KZWEB2.Camera : KZWEB2.Map, slot),
  );
  // Every view made here refers to the audio device '1'. A test that gives the system one later
  // can see it being attached.
  const sound = new KZWEB2.ViewAudioInputInfo('1', server);
  // The id falls back to the name, so two views of one name in one system need ids of their own.
  return new View(name, null, slots, 4, four, -1, sound, '', id);
}

test('of two views with one name, the row that is clicked applies its own, and what comes late follows', async () => {
  publish('sideBarChange', sidebar.views);
  const system = load('1', ['Gate', 'Dock']);
  const { server } = system;
  const views = [createView('Yard', system, [1], 'a'), createView('Yard', system, [2, 'session_/Plan'], 'b')];
  publish('serversViewsLoaded', [system], views, []);
  await expect.poll(listed).toEqual(['Yard', 'Yard']);
  const seen = record('viewSet', 'viewRemoved', 'attachAudioInput');
  await row('Yard').nth(1).click();
  await expect.poll(shown).toEqual(['Dock', '-', '-', '-']);

  // The view names the map 'session_/Plan', the list 'other_/Plan'. The part before '_/' differs
  // from one session to the next, so 'Plan' alone has to match.
  const map = new KZWEB2.Map(server.service, 'other_/Plan', server, '0', 'Plan');
  publish('serverMapsLoaded', [system], [map]);
  system.audio = [new KZWEB2.AudioDevice(server, '1', 'Hall', true, true)];
  publish('serverAudioInputsLoaded', system);
  expect(shown()).toEqual(['Dock', 'Plan', '-', '-']);
  // The late items are filled in without setting the view again, and without 'viewRemoved'.
  expect(seen).toEqual([
    ['viewSet', views[1]],
    ['attachAudioInput', system.audio[0]],
  ]);
});

test('of two views or groups with one name, each row says its system, where that is another one', async () => {
  const systems = ['1', '2'].map((id) => load(id, ['Gate']));
  // Yard occurs in both systems and needs the note; 'Dock 1' and 'Dock 2' differ already and get
  // none.
  const views = systems.flatMap((system) => [
    createView('Yard', system, [1], system.server.id),
    createView(`Dock ${system.server.id}`, system, [1], `dock ${system.server.id}`),
  ]);
  publish('sideBarChange', sidebar.views);
  publish('serversViewsLoaded', systems, views, []);
  const notes = () =>
    page
      .getByRole('treeitem')
      .elements()
      .flatMap((row) => row.querySelector('small')?.textContent ?? []);
  const expected = systems.map(({ server }) => `- ${server.name}`);
  await expect.poll(notes).toEqual(expected);

  const groups = systems.map(
    ({ server: { sessionId } }) =>
      new KZWEB2.Group(`${sessionId}_/Tills`, 'Tills', '', 0, [new KZWEB2.GroupItemInfo('1', sessionId, 1)]),
  );
  publish('sideBarChange', sidebar.groups);
  publish('serverGroupsLoaded', systems, groups);
  await expect.poll(notes).toEqual(expected);
});

test('the mark of a view goes when the user changes a panel, and neither with a zoom nor in another mode', async () => {
  publish('sideBarChange', sidebar.views);
  const system = load('1', ['Gate', 'Dock']);
  publish('serversViewsLoaded', [system], [createView('Yard', system, [1])], []);
  await row('Yard').click();
  await expect.poll(marked).toEqual(['Yard']);
  const seen = record('viewRemoved');
  publish('zoomPanel', 0);
  publish('zoomPanel', 0);
  publish('modeChange', mode.search);
  publish('modeChange', mode.live);
  publish('detachItemPanel', 3); // it was empty
  expect(seen).toEqual([]);
  // Filling an empty panel is a change by the user, unlike emptying an empty one. The -1 would
  // mean no item, but `load` has made a second camera, so it isn't used.
  publish('attachItemPanel', 3, system.cameras[1] ?? -1);
  expect(seen).toEqual([['viewRemoved']]);
  await expect.poll(marked).toEqual([]);
});

test('a view that somebody renames stays on the panels, and everybody knows it by its new name', async () => {
  publish('sideBarChange', sidebar.views);
  const system = load('1', ['Gate', 'Dock']);
  // Each call makes a new view object with the same id. The id, not the object or the name, has to
  // tell that it is still the one on the panels.
  const list = (name: string) =>
    publish('serversViewsLoaded', [system], [createView(name, system, [1], 'the same')], []);
  list('Yard');
  await row('Yard').click();
  const seen = record('viewSet', 'attachItemPanel', 'changePanelLayout');
  list('Yard');
  list('Garden');
  await expect.poll(marked).toEqual(['Garden']);
  // The unchanged list causes no message, the new name just one 'viewSet', and the panels are
  // neither filled nor laid out again.
  expect(seen).toEqual([['viewSet', expect.objectContaining({ name: 'Garden' })]]);
});

test('what a view still waits for comes with live video, and never into a search', () => {
  const system = load('1', ['Gate', 'Dock']);
  const { server } = system;
  const views = [createView('Yard', system, [2, 'session_/Plan']), createView('Hall', system, [1])];
  publish('serversViewsLoaded', [system], views, []);
  publish('setView', 'Yard');
  publish('modeChange', mode.search);
  // Search has panels of its own. Gate in its panel 1 shows whether anything meant for live video
  // lands here.
  publish('changePanelLayout', four);
  publish('attachItemPanel', 1, system.cameras[0] ?? -1);
  const seen = record('attachAudioInput', 'viewRemoved');

  publish('serverMapsLoaded', [system], [new KZWEB2.Map(server.service, 'other_/Plan', server, '0', 'Plan')]);
  system.audio = [new KZWEB2.AudioDevice(server, '1', 'Microphone', true, true)];
  publish('serverAudioInputsLoaded', system);
  expect(shown()).toEqual(['-', 'Gate', '-', '-']);
  expect(seen).toEqual([]);
  publish('modeChange', mode.live);
  // What came during the search was kept: back in live video, Plan joins Dock and the microphone
  // is attached.
  expect(shown()).toEqual(['Dock', 'Plan', '-', '-']);
  expect(seen).toEqual([['attachAudioInput', system.audio[0]]]);

  publish('modeChange', mode.search);
  publish('setView', 'Hall');
  // A view set during a search waits, too, and a new list must not bring it in early.
  publish('serversViewsLoaded', [system], views, []);
  expect(shown()).toEqual(['-', 'Gate', '-', '-']);
  publish('modeChange', mode.live);
  expect(shown()).toEqual(['Gate', '-', '-', '-']);
});

test('a view is given up with a system that it needs, in any mode, and the next log-in brings back no more than its items', async () => {
  publish('sideBarChange', sidebar.views);
  const system = load('1', ['Gate', 'Dock']);
  publish('serversViewsLoaded', [system], [createView('Yard', system, [1, 'session_/Plan'])], []);
  await row('Yard').click();
  await expect.poll(marked).toEqual(['Yard']);
  publish('modeChange', mode.configuration);
  const seen = record('viewRemoved');
  publish('serverLoggedOut', system);
  expect(seen).toEqual([['viewRemoved']]);
  publish('serverLoaded', '1', true);
  publish('modeChange', mode.live);
  publish(
    'serverMapsLoaded',
    [system],
    [new KZWEB2.Map(system.server.service, 'other_/Plan', system.server)],
  );
  // Gate and the late map return to their panels; the map was made without a name, hence
  // 'Unnamed'. The row stays unmarked, since the view itself has been given up.
  expect(shown()).toEqual(['Gate', 'Unnamed', '-', '-']);
  await expect.poll(marked).toEqual([]);
});

test('a view that is asked for before it is listed comes with the list, unless the user has changed something', () => {
  const system = load('1', ['Gate', 'Dock']);
  const views = [createView('Yard', system, [1])];
  const seen = record('viewSet');
  publish('setView', 'Yard');
  // This change voids the request for Yard, so the list that comes next sets nothing.
  publish('attachItemPanel', 2, system.cameras[1] ?? -1);
  publish('serversViewsLoaded', [system], views, []);
  expect(seen).toEqual([]);
  // Takes Yard off the list, so that the second request has to wait as the first did. Of the two
  // lists that follow, the first fulfils it and the second sets nothing more.
  publish('serversViewsLoaded', [], [], []);
  publish('setView', 'Yard');
  publish('serversViewsLoaded', [system], views, []);
  publish('serversViewsLoaded', [system], views, []);
  expect(seen).toEqual([['viewSet', views[0]]]);
});

// Where the layout has no panels to offer, the slots decide: five get six panels and one gets
// four. A layout of 100 is cut to 48.
test.each([
  { title: 'none', layout: null, slots: 5, panels: 6 },
  { title: 'one without panels', layout: new KZWEB2.Layout('', 2, 2, 4, []), slots: 1, panels: 4 },
  {
    title: 'one with too many',
    layout: new KZWEB2.Layout(
      '',
      100,
      1,
      100,
      Array.from({ length: 100 }, (_, left) => ({ top: 0, left, width: 1, height: 1 })),
    ),
    slots: 1,
    panels: 48,
  },
])('a view whose layout is $title gets $panels panels', ({ layout, slots, panels }) => {
  const system = load('1', ['Gate']);
  const view = createView('Odd', system, Array(slots).fill(1));
  publish('serversViewsLoaded', [system], [Object.assign(view, { layoutInfo: layout })], []);
  publish('setView', 'Odd');
  expect(state.currentPanelItems.layout).toHaveLength(panels);
});

test('views lie in their folders, and in the root when there is no such folder or its parents form a circle', async () => {
  publish('sideBarChange', sidebar.views);
  const system = load('1', ['Gate']);
  // Folder 0 is the root. Loop and Pool name each other as parents, and Empty holds no view.
  const folders = [
    new KZWEB2.ViewFolder('0', '', '0'),
    new KZWEB2.ViewFolder('1', 'Site', '0'),
    new KZWEB2.ViewFolder('2', 'Yard', '1'),
    new KZWEB2.ViewFolder('3', 'Loop', '4'),
    new KZWEB2.ViewFolder('4', 'Pool', '3'),
    new KZWEB2.ViewFolder('5', 'Empty', '0'),
  ];
  const viewIn = (name: string, folder?: KZWEB2.ViewFolder) =>
    Object.assign(createView(name, system, [1]), { folder: folder ?? null });
  const views = [
    viewIn('B'),
    viewIn('C', folders[2]),
    viewIn('D', new KZWEB2.ViewFolder('9', 'Gone', '0')),
    viewIn('E', folders[3]),
  ];
  publish('serversViewsLoaded', [system], views, folders);
  // Loop goes to the root because its parents lead back to it, and D because folder 9 isn't among
  // the folders. Pool and Empty have no row: no view lies directly in them.
  await expect.poll(listed).toEqual(['Site', 'Yard', 'C', 'Loop', 'E', 'B', 'D']);
  publish('sortSidebarSection', mode.live, sidebar.views, sort.ZtoA);
  onTestFinished(() => publish('sortSidebarSection', mode.live, sidebar.views, sort.None));
  // Views now come before the folders; in the list above they came after.
  await expect.poll(listed).toEqual(['D', 'B', 'Site', 'Yard', 'C', 'Loop', 'E']);
});

test('each map lies below its own, whatever the order of the list, and fills the panels with what is on it', async () => {
  publish('sideBarChange', sidebar.maps);
  const system = load('1', ['Gate', 'Dock', 'Recordings']);
  Object.assign(system.cameras[2] ?? {}, { isSearchOnly: true });
  const closed = load('2', []).server;
  // Map 4 below holds a camera of this system, and without these permissions it must get no row.
  closed.passthroughPermissions = null;
  const { server } = system;
  const { camera, group } = KZWEB2.mapItemTypes;
  const mapOf = (id: string, parent: string, items: readonly [number, string][] = [], of = server) =>
    new KZWEB2.Map(
      server.service,
      id,
      server,
      parent,
      `Map ${id}`,
      '',
      items.map(([type, item]) => new KZWEB2.MapItemInfo(item, of.sessionId, type)),
    );
  const top = mapOf('7', '0', [
    [camera, '3'],
    [camera, '2'],
    [group, '4'],
    [group, '3'],
    [group, '9'],
    [camera, '1'],
    [camera, '2'],
  ]);
  const hidden = mapOf('4', '7', [[camera, '1']], closed);
  publish(
    'serverMapsLoaded',
    [system],
    [mapOf('5', '12'), mapOf('3', '7'), hidden, mapOf('12', '7'), mapOf('9', '9'), top],
  );
  // Map 9 is its own parent and so stands in the root. Map 5 comes in the list before its parent,
  // Map 12, and still lies below it.
  await expect.poll(listed).toEqual(['Map 9', 'Map 7', 'Map 12', 'Map 5', 'Map 3']);

  await row('Map 7').dblClick();
  // Follow the items of Map 7: camera 3 is for searches only, Map 4 is hidden and Map 9 lies
  // elsewhere, so Dock, Map 3 and Gate come after the map itself. The second camera 2 adds
  // nothing, the four panels being full.
  expect(shown()).toEqual(['Map 7', 'Dock', 'Map 3', 'Gate']);
  await expect.poll(marked).toEqual(['Map 7', 'Map 3']);

  state.failedLists.add('maps');
  onTestFinished(() => void state.failedLists.delete('maps'));
  publish('serverMapsLoaded', [system], []);
  await expect.element(page.getByText('The maps could not be loaded.')).toBeVisible();
  // The failure is still noted in `failedLists`, but as soon as there are maps the section shows
  // them, and no sentence.
  publish('serverMapsLoaded', [system], [top]); // it was listed before
  await expect.poll(listed).toEqual(['Map 7']);
  expect(page.getByText('The maps could not be loaded.').elements()).toEqual([]);
});

test('a camera that a group has brought is marked there alone, and any other in all groups', async () => {
  publish('sideBarChange', sidebar.groups);
  const system = load('1', ['Gate', 'Dock']);
  const groupOf = (name: string, ...ids: number[]) => {
    const items = ids.map((id) => new KZWEB2.GroupItemInfo(`${id}`, system.server.sessionId, 1));
    return new KZWEB2.Group(`${system.server.sessionId}_/${name}`, name, '', 0, items);
  };
  publish('serverGroupsLoaded', [system], [groupOf('Yard', 1), groupOf('Doors', 2, 1), groupOf('Empty')]);
  await expect.poll(listed).toEqual(['Doors', 'Dock', 'Gate', 'Yard', 'Gate']);
  publish('attachItemPanel', 0, system.cameras[0] ?? -1);
  // This Gate came from no group, so both its rows bear the mark.
  await expect.poll(marked).toEqual(['Gate', 'Gate']);
  publish('changePanelLayout', one);
  await row('Gate').first().dblClick();
  expect(shown()).toEqual(['Gate']);
  await expect.poll(marked).toEqual(['Gate']);
  publish('modeChange', mode.search);
  // Dock in the panels of the search must not make live video forget which group has brought Gate.
  publish('attachItemPanel', 0, system.cameras[1] ?? -1);
  publish('modeChange', mode.live);
  await new Promise((resolve) => setTimeout(resolve));
  expect(marked()).toEqual(['Gate']);

  // The next log-in gives the groups other ids.
  await row('Yard').click();
  // The click has folded Yard, so its Gate is no longer listed.
  await expect.poll(listed).toEqual(['Doors', 'Dock', 'Gate', 'Yard']);
  system.server.sessionId = 'next';
  publish('serverGroupsLoaded', [system], [groupOf('Yard', 1), groupOf('Doors', 2, 1)]);
  await new Promise((resolve) => setTimeout(resolve));
  // Yard is still folded and the mark still in Doors, although the ids now begin with 'next_/'.
  expect(listed()).toEqual(['Doors', 'Dock', 'Gate', 'Yard']);
  expect(marked()).toEqual(['Gate']);
});

test('lists wait for a system that has been away since the start, unless another one is there', async () => {
  const { demo, first, second } = await startDemoSystems({ recorders: ['depot', 'warehouse'] });
  // With status 500 for its cameras, the first system has none to show, and both sections say that
  // they are waiting.
  await demo.answer(KZWEB2.urls.getCameraList, { status: 500 });
  await loadSystem(first);
  for (const [section, text] of [
    [sidebar.cameras, 'Connecting…'],
    [sidebar.groups, 'Loading…'],
  ] as const) {
    publish('sideBarChange', section);
    await expect.element(page.getByText(text)).toBeVisible();
  }

  await demo.release(KZWEB2.urls.getCameraList);
  await loadSystem(second);
  publish('serverGroupsLoaded', [second], []);
  await expect.element(page.getByText('No available groups')).toBeVisible();
  // Nor does one count that was there before, and may be gone for good.
  first.cameras = second.cameras;
  for (const step of ['loggingIn', 'failed'] as const) {
    beginStep(first, step);
    publish('serverGroupsLoaded', [second], []);
    await new Promise((resolve) => setTimeout(resolve));
    expect(document.body.textContent).toContain('No available groups');
  }
});
