/*
 * Runs the panels in a browser against demo systems and checks what they hold, show and request. A
 * single StateManager, PanelManager and ThumbnailFrames serve all tests, so panels that one test
 * leaves filled would be met by the next; openDepot registers the clean-up for the tests that use
 * it. The tests steer by publishing bus messages and then read state.currentPanelItems, the
 * elements, or the demo's record of requests and views. Effects that come within a publish are
 * expected at once, while those that depend on an answer are polled.
 */
import { hurry } from '@brinmoor/chain';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes } from '../../../../test/browser/depot';
import { setPixelRatio } from '../../../../test/browser/setPixelRatio';
import { digitalPtzTypes, ptzDirections } from '../../api-v2/head/mediaTypes';
import { urls } from '../../api-v2/head/urls';
import { Camera } from '../../api-v2/video/Camera';
import { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { ThumbnailSearch } from '../../api-v2/video/ThumbnailSearch';
import { ThumbnailSearchInfo } from '../../api-v2/video/ThumbnailSearchInfo';
import { record } from '../address/testing/record';
import { publish } from '../core/bus';
import { getInterval } from '../core/dates';
import { layouts } from '../core/layouts';
import { ownId } from '../core/ownId';
import type { SystemRecord } from '../core/records';
import { mode, searchMode } from '../core/types';
import { checkViews, showDigitalView } from '../items/digitalViews';
import { isMade } from '../items/isView';
import { ThumbnailFrames } from '../search/ThumbnailFrames';
import { state } from '../state/state';
import { loadSystem } from '../systems/loadSystem';
import { logIn } from '../systems/logIn';
import { logOut } from '../systems/logOut';
import { StateManager } from '../systems/StateManager';
import { serviceLinks } from '../systems/serviceLinks';
import { keepSharedLists } from '../systems/sharedLists';
import { readCamerasAgain } from '../systems/systemLists';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { tellSearched } from '../systems/testing/tellSearched';
import { PanelManager } from './PanelManager';
import { Hold } from './steering/Hold';

/**
 * Picked by position, so another order of layouts would change which ones the tests get. Either
 * may be undefined for the type checker, hence the checks before they are published.
 */
const [, four, , , , , , , , sixteen] = layouts;
const { normal } = digitalPtzTypes;

new StateManager();
const room = document.createElement('div');
room.id = 'Right';
// An empty block has no height of its own, so without a fixed size there would be no room to
// divide among the panels.
Object.assign(room.style, { width: '1000px', height: '600px' });
const container = document.createElement('div');
container.className = 'panelContainer';
room.append(container);
document.body.append(room);
new PanelManager({ container });
new ThumbnailFrames();

const findCamera = ({ cameras }: SystemRecord, name: keyof typeof cameraIds): Camera => {
  // Compared as strings, so that an id matches whether it is a number or text.
  const camera = cameras.find(({ id }) => `${id}` === `${cameraIds[name]}`);
  if (!camera) throw new Error(`The depot has no ${name}.`);
  return camera;
};

/** Live mode with the depot, whose cameras fill four panels. The next test finds them empty again. */
async function openDepot() {
  const { demo, first: depot } = await startDemoSystems({ recorders: ['depot'] });
  await demo.setNaturalEvents(false);
  await loadSystem(depot);
  // The mode comes before the layout, because each mode keeps its own panels and the layout is
  // meant for those of live mode.
  publish('modeChange', mode.live);
  if (four) publish('changePanelLayout', four);
  onTestFinished(() => {
    // Emptied before the mode changes, since state.currentPanelItems follows the mode and would
    // then no longer mean these panels.
    for (let panel = 0; panel < state.currentPanelItems.layout.length; panel++)
      publish('detachItemPanel', panel);
    publish('modeChange', mode.configuration);
  });
  /** The digital-PTZ views so far: how often each was deleted. */
  const deletions = async () =>
    (await demo.madeViews(depot.server.id)).map(({ deletedAt }) => deletedAt.length);
  return { demo, depot, deletions };
}

/** The names of what the panels hold. */
const held = () =>
  state.currentPanelItems.items.map((item) =>
    item instanceof Camera || item instanceof RecorderMap ? item.name : '',
  );

test('a digital-PTZ view lasts as long as any panel or mode has it, and is deleted once', async () => {
  const { depot, deletions } = await openDepot();
  const camera = findCamera(depot, 'reception');
  const view = await showDigitalView({ panel: 1, camera, kind: normal });
  expect(state.currentPanelItems.items[1]).toBe(view);
  if (!view) throw new Error('There is no view.');

  // Forced, so the panel detaches the view and attaches the same one again. If each detach deleted
  // its view, it would be lost here.
  publish('attachItemPanel', 1, view, true);
  publish('swapPanelItems', 2, state.currentPanelItems.items[2] as Camera, 1, view);
  expect(state.currentPanelItems.items[2]).toBe(view);
  // Search mode has panels of its own. The view is off the screen there, but live mode still holds
  // it, so it must not be deleted.
  publish('modeChange', mode.search);
  publish('modeChange', mode.live);
  expect(state.currentPanelItems.items[2]).toBe(view);
  const second = await showDigitalView({ panel: 2, camera: view, kind: normal });
  // The second view has taken the place of the first, which no panel holds any more: one deletion
  // for the first, none for the second.
  await expect.poll(deletions).toEqual([1, 0]);
  publish('detachItemPanel', 2);
  await expect.poll(deletions).toEqual([1, 1]);
  expect(second).toBeDefined();
});

test('pictures are sharp on the screen to which the window has moved', async () => {
  await openDepot();
  const canvas = container.querySelector('canvas') as HTMLCanvasElement;
  const { innerWidth, innerHeight } = window;
  // The page is shared with the other tests, so its size is put back even where an expectation
  // fails.
  onTestFinished(() => page.viewport(innerWidth, innerHeight));
  for (const ratio of [2, 1, 3]) {
    await setPixelRatio(ratio);
    // Adding the ratio gives each round a width that differs from the one before (2, 1 and 3
    // pixels more than at first), so each is a real resize.
    await page.viewport(innerWidth + ratio, innerHeight); // without that, an emulated screen tells nobody
    // A canvas that is 400 CSS pixels wide needs 1200 pixels of its own at a ratio of 3.
    await expect.poll(() => canvas.width).toBe(ratio * canvas.offsetWidth);
  }
});

test('a renamed camera has its new name wherever panels say it, also where they show a view of it', async () => {
  const { demo, depot } = await openDepot();
  const camera = findCamera(depot, 'reception');
  publish('attachItemPanel', 0, camera);
  await showDigitalView({ panel: 1, camera, kind: normal });
  // The loss is there to show that a new name leaves the rest of the label alone, as name and
  // status are put together afresh each time.
  await demo.setCameraStatus(depot.server.id, cameraIds.reception, { loss: true });
  const panels = [...container.querySelectorAll<HTMLElement>('.VideoPanel')].slice(0, 2);
  const said = () => panels.map(({ ariaLabel }) => ariaLabel);
  await expect.poll(said).toEqual(['Panel 1, Reception, Video Loss', 'Panel 2, Reception, Video Loss']);

  // Awaited, so that the server has the new name before the cameras are read again.
  await answerOf((callback) => camera.setName(callback, 'Foyer'));
  readCamerasAgain(depot.server, 'name');
  await expect.poll(said).toEqual(['Panel 1, Foyer, Video Loss', 'Panel 2, Foyer, Video Loss']);
  for (const { textContent } of panels) expect(textContent).toContain('Foyer');
});

test('a panel tells that its camera has been deleted, and plays it once it is back', async () => {
  const { demo, depot } = await openDepot();
  const camera = findCamera(depot, 'reception');
  const [panel, other] = container.querySelectorAll('.VideoPanel');
  publish('attachItemPanel', 0, camera);
  await showDigitalView({ panel: 1, camera, kind: normal });
  for (const name of ['quality', 'size'] as const) publish('rangeSelectorValue', name, 50);
  await expect.poll(() => panel?.className).toContain('hasVideo');

  const { cameras } = depot;
  // The record is changed before the message goes out, so that a listener that looks at
  // depot.cameras finds the list that the message carries.
  const list = (listed: Camera[]) => {
    depot.cameras = listed;
    publish('serverCamerasUpdated', depot.server, listed);
  };
  list(cameras.filter((listed) => listed !== camera));
  await expect.poll(() => panel?.textContent).toContain('Not available on Harbour Depot.');
  expect(other?.textContent).toContain('Not available on Harbour Depot.');
  expect(panel?.className).not.toContain('hasVideo');
  // Many a system tells of no camera at all when it is asked for one that it hasn't.
  const listAsked = async () => (await demo.requests(urls.status)).map(({ query }) => `${query}`);
  // Requests up to here may still name the camera, so only later ones count. Waiting for at least
  // one more makes sure that the last request was sent after the deletion.
  const { length } = await listAsked();
  await expect.poll(async () => (await listAsked()).slice(length)).not.toEqual([]);
  expect((await listAsked()).at(-1)).not.toContain(`${camera.id}`);

  // The same camera object comes back, and the panel plays it without being told to attach it
  // again.
  list(cameras);
  await expect.poll(() => panel?.className).toContain('hasVideo');
  expect(panel?.textContent).not.toContain('Not available');
});

test('a view that the user has given up before it was made is deleted', async () => {
  const { demo, depot, deletions } = await openDepot();
  const [camera, other] = [findCamera(depot, 'reception'), findCamera(depot, 'yard')];
  // With the answers held back, the wishes below stay open while the panels change.
  await demo.hold(urls.digitalPtz);
  // Panel 0 is asked twice, so its second wish replaces the first. Panel 1 then gets another
  // camera and panel 2 is emptied, which leaves wishes[1] as the only one still wanted.
  const wishes = [0, 0, 1, 2].map((panel) => showDigitalView({ panel, camera, kind: normal }));
  await expect.poll(async () => (await demo.requests(urls.digitalPtz)).length).toBe(4);
  publish('attachItemPanel', 1, other);
  publish('detachItemPanel', 2);
  // A copy, because comparing the array with itself later would prove nothing if it were changed
  // in place.
  const before = [...state.currentPanelItems.items];
  // The three wishes that were given up settle while the server is still holding its answers, so
  // nobody waits for a view that isn't wanted.
  expect(await Promise.all([wishes[0], ...wishes.slice(2)])).toEqual([undefined, undefined, undefined]);
  await demo.release(urls.digitalPtz);
  expect(await wishes[1]).toBe(before[0]);
  expect(state.currentPanelItems.items).toEqual(before);
  // The server makes all four views in the end, and three of them are deleted once each. Sorted,
  // because the order in which they are made doesn't matter here.
  await expect.poll(async () => (await deletions()).toSorted()).toEqual([0, 1, 1, 1]);
});

test('a view stays in its panel through failures, other modes and other sessions, with what it shows', async () => {
  const { demo, depot, deletions } = await openDepot();
  const rectangle = new DigitalPtzRectangle(160, 90, 320, 180);
  const camera = findCamera(depot, 'reception');
  const creation = { path: urls.digitalPtz, method: 'GET' };
  await demo.answer(creation, { status: 503 });
  const wish = showDigitalView({ panel: 1, camera, kind: normal, start: { rectangle } });
  const getPanel = () => state.currentPanelItems.items[1] as Camera;
  // Read before the wish settles: the panel gets its view at once, and this same object has to
  // outlast the failure, the changes of mode and the new log-ins.
  const view = getPanel();
  expect(view).toMatchObject({ id: camera.id, digitalPtzType: normal }); // the whole camera
  await expect.poll(async () => (await demo.requests(urls.digitalPtz)).length).toBe(1);
  publish('modeChange', mode.search);
  // From here on the server answers as usual, and the wish that met the 503 is still fulfilled,
  // although the mode has changed meanwhile.
  await demo.release(creation);
  hurry(depot.server.id);
  expect(await wish).toBe(view);
  publish('modeChange', mode.live);
  expect(getPanel()).toBe(view);
  expect(view.digitalPtzView?.rectangle).toEqual(rectangle);

  const logInAgain = () => logIn(depot, { by: 'password', username: 'admin', password: 'harbour' });
  await logInAgain();
  // After the new log-in the first view is deleted and a second is made, while the panel keeps its
  // object.
  await expect.poll(deletions).toEqual([1, 0]);
  await expect.poll(() => isMade(view)).toBe(true);
  // These three steps end the session without logOut, which would empty the panels.
  depot.server.forgetLogin();
  depot.loaded = false;
  publish('serverLoaded', depot.server.id, false);
  expect(await demo.madeViews(depot.server.id)).toHaveLength(2); // until the next log-in, nothing can be made
  await logInAgain();
  await expect.poll(() => isMade(view)).toBe(true);
  expect(getPanel()).toBe(view);
  // The rectangle has to be there again on the view that was made last, not just on the first.
  await expect.poll(() => view.digitalPtzView?.rectangle).toEqual(rectangle);
});

test.each([
  { what: 'whose camera has been deleted', change: { cameras: [] } },
  { what: 'of a kind that its camera no longer offers', change: { digitalPtzTypes: [] } },
])('a view $what is asked for only when it may be had again', async ({ change }) => {
  const { demo, depot } = await openDepot();
  const camera = findCamera(depot, 'reception');
  const { cameras } = depot;
  const { digitalPtzTypes } = camera;
  const view = await showDigitalView({ panel: 1, camera, kind: normal });
  const tell = () => publish('serverCamerasUpdated', depot.server, depot.cameras);
  // An empty list is truthy, so the first row takes this way. The second row has no cameras and
  // changes the camera itself.
  if (change.cameras) depot.cameras = change.cameras;
  else Object.assign(camera, change);
  tell();
  // Deleted through a clone, so the view in the panel isn't the object that asked. The poll below
  // waits until it is known to be gone.
  await answerOf((callback) => view?.cloneCamera().deleteDigitalPtzCamera(callback));
  await expect.poll(() => view && isMade(view)).toBe(false);
  hurry(depot.server.id);
  // The list counts deleted views too, so a length of one means that no second view has been
  // requested.
  expect(await demo.madeViews(depot.server.id)).toHaveLength(1);
  depot.cameras = cameras;
  Object.assign(camera, { digitalPtzTypes });
  // Camera and kind are both back before the message goes out, since it is what prompts the next
  // try.
  tell();
  await expect.poll(() => view && isMade(view)).toBe(true);
});

test('views that the web service has lost are made anew, and a hand on one lets go', async () => {
  const { depot, deletions } = await openDepot();
  const camera = findCamera(depot, 'reception');
  const made = await Promise.all([1, 2].map((panel) => showDigitalView({ panel, camera, kind: normal })));
  const views = made.filter((view) => view !== undefined);
  const hold = new Hold(2, views[1] as Camera);
  // Ends the hold also where an expectation fails before the hold has let go.
  onTestFinished(() => hold.end());
  hold.move(ptzDirections.zoomIn);
  camera.digitalPtzTypes = []; // until it has them again, no other view is made
  // Both views go away on the server alone; the panels still hold them until checkViews finds out.
  for (const view of views) await answerOf((callback) => view.cloneCamera().deleteDigitalPtzCamera(callback));
  checkViews(views);
  await expect.poll(() => hold.signal.aborted).toBe(true);
  expect(document.querySelector('dialog[open]')).toBeNull();
  camera.digitalPtzTypes = [normal];
  publish('serverCamerasUpdated', depot.server, depot.cameras);
  await expect.poll(() => views.map(isMade)).toEqual([true, true]);
  // Four views were made in all. The first two have two deletions each, one of them from the loop
  // above, and the two that replaced them have none.
  expect(await deletions()).toEqual([2, 2, 0, 0]);
});

test('sixteen panels are filled with one question for the status of their system', async () => {
  const { demo } = await openDepot();
  /** How many cameras each request has named. */
  const asked = async () =>
    (await demo.requests(urls.status)).map(({ query }) => query.filter(([name]) => name === 'camera').length);
  // One request that names four cameras, and not four requests that name one each.
  await expect.poll(asked).toEqual([4]);
  if (sixteen) publish('changePanelLayout', sixteen);
  // Empty panels give an empty name and drop out. The number is counted here and not fixed at
  // sixteen, as the depot may have fewer cameras than there are panels.
  const { length } = held().filter(Boolean);
  expect(length).toBeGreaterThan(8);
  // The larger layout costs a single further request, which names as many cameras as the panels
  // now hold.
  await expect.poll(asked).toEqual([4, length]);
});

test('each mode keeps its panels, and a log-out empties them in all', async () => {
  const { depot } = await openDepot();
  const live = held();
  publish('zoomPanel', 2);
  // Recorded only after the zoom, so that the list starts with what the change of mode brings
  // about.
  const told = record('panelZoomed', 'panelDetachedItem');
  publish('modeChange', mode.configuration);
  publish('modeChange', mode.search);
  expect(held()).toEqual(['']);
  // Over both changes of mode, each of the four panels is named exactly once.
  expect(told.map(([, panel]) => panel)).toEqual([1, 2, 3, 0]);
  publish('attachItemPanel', 0, findCamera(depot, 'yard'));
  publish('modeChange', mode.live);
  expect(held()).toEqual(live);
  expect(told.at(-1)?.slice(0, 3)).toEqual(['panelZoomed', 2, false]);

  logOut(depot);
  expect(held()).toEqual(['', '', '', '']);
  // Search mode was off the screen during the log-out, yet the yard camera that it held has to be
  // gone as well.
  publish('modeChange', mode.search);
  expect(held()).toEqual(['']);
});

test.each([
  { how: 'disconnected', empty: () => publish('detachItemPanel', 2) },
  { how: 'taken by a log-out', empty: logOut },
])('all panels are back once the enlarged camera is $how', async ({ empty }) => {
  const { depot } = await openDepot();
  // Hidden panels stay in the page with the hidden attribute, so the selector counts those that
  // can be seen.
  const countSeen = () => container.querySelectorAll('.VideoPanel:not([hidden])').length;
  publish('zoomPanel', 2);
  expect(countSeen()).toBe(1);
  publish('attachItemPanel', 2, findCamera(depot, 'yard')); // another camera in its place stays enlarged
  // Emptying a panel other than the enlarged one must not end the enlargement.
  publish('detachItemPanel', 1);
  expect(countSeen()).toBe(1);
  // Only logOut uses the argument; the other row ignores it.
  empty(depot);
  expect(countSeen()).toBe(4);
  expect(state.currentPanelItems.zoomedPanel).toBeUndefined();
});

test('a map that systems share stays in its panel for as long as one of them is connected', async () => {
  // Two systems of the same kind both offer the map All Rooms, which the merged list then has only
  // once.
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['testRoom', 'testRoom'] });
  keepSharedLists(service);
  publish('modeChange', mode.live);
  const findShared = () => state.maps.filter(({ name }) => name === 'All Rooms');
  const shown = () => state.currentPanelItems.items[0];
  /** Who has it, by the last list; nothing where the panel shows another one than that. */
  const ownersOf = () => findShared().map((map) => map === shown() && map.servers.map(({ id }) => id));
  // The second system is loaded first, so that the map changes the system that answers for it when
  // the other one arrives.
  await loadSystem(second);
  await expect.poll(findShared).toHaveLength(1);
  publish('attachItemPanel', 0, findShared()[0] as RecorderMap);
  const told = record('setTextOsd');

  await loadSystem(first); // from now on, it answers for the map
  await expect.poll(ownersOf).toEqual([[first.server.id, second.server.id]]);

  // The other system has one of its own under the same number.
  const [shared] = findShared();
  const [one, other] = [first.server.sessionId, second.server.sessionId];
  const maps = [
    { id: `${other}_${ownId(shared?.id ?? '')}`, name: 'A Yard', items: [], servers: [other] },
    { id: shared?.id, name: 'All Rooms', items: [], servers: [one, other] },
  ];
  await demo.answer(urls.map, { body: { success: true, maps } });
  const listNames = async () => {
    await serviceLinks.maps?.join();
    return state.maps.map(({ name }) => name);
  };
  await expect.poll(listNames).toContain('A Yard');
  // The panel must still show All Rooms and not have moved to A Yard because of the equal number.
  expect(ownersOf()).toEqual([[first.server.id, second.server.id]]);
  await demo.release(urls.map);

  logOut(first);
  // Checked at once, before a new list can arrive: the log-out itself must not empty the panel, as
  // the second system still has the map.
  expect(shown()).toBeInstanceOf(RecorderMap);
  await expect.poll(ownersOf).toEqual([[second.server.id]]);
  // A detach on the way would have published the text for an empty panel. Blank texts are let
  // through, because attaching sends one.
  expect(told.filter(([, , text]) => text !== '')).toEqual([]);
  logOut(second);
  // With the last owner gone the panel is emptied, which the state writes as -1.
  expect(shown()).toBe(-1);
});

test('a map whose system is not listed any more stays when the user leaves another one', async () => {
  const { first, second } = await startDemoSystems({ recorders: ['testRoom', 'depot'] });
  publish('modeChange', mode.live);
  await loadSystem(second);
  // Made by hand, as the first system is never loaded here and so lists no map. It is the map's
  // only owner, which makes the log-out of the second none of its concern.
  const map = Object.assign(new RecorderMap(), { server: first.server, servers: [first.server] });
  publish('attachItemPanel', 0, map);
  logOut(second);
  expect(state.currentPanelItems.items[0]).toBe(map);
  // Nothing else empties this panel for the next test, since openDepot and its clean-up aren't
  // used here.
  publish('detachItemPanel', 0);
});

test('scripts of a host page hear which panel is meant, by whatever the user has chosen it', async () => {
  await openDepot();
  const heard = record('ptzPanelSelected');
  publish('selectedPanel', 1);
  // Only the number of rounds matters: the first zoomPanel enlarges the panel and the second ends
  // that, and both have to name panel 2.
  for (const _zoomed of [true, false]) publish('zoomPanel', 2);
  expect(heard.map(([, panel]) => panel)).toEqual([1, 2, 2]);
});

test('the components of a host page hear of a zoom, also of the first panel', async () => {
  await openDepot();
  const panelZoomed = vi.fn();
  globalThis.KZRC = { Actions: { PanelActions: { panelZoomed } } };
  onTestFinished(() => {
    globalThis.KZRC = undefined;
  });
  const { layout, items } = state.currentPanelItems;
  for (const zoomed of [true, false]) {
    // Index 0 is falsy, so code that tests it for truth would take the first panel for none.
    publish('zoomPanel', 0);
    const zoom = { zoomed, zoomedPanelId: 0 };
    const shown = { ...zoom, layout, items, view: undefined };
    // The outer layout is the whole state of the panels; the layout proper lies one level further
    // in.
    expect(panelZoomed).toHaveBeenLastCalledWith({ ...zoom, layout: shown });
  }
});

test.each([
  { motion: true, frame: 'var(--frame-motion)', state: ', Motion' },
  { motion: false, frame: undefined, state: '' },
])('live video and a search each tell the state of their own time, with motion $motion', async (live) => {
  const { demo, depot } = await openDepot();
  const camera = findCamera(depot, 'yard');
  const panel = container.querySelector<HTMLElement>('.VideoPanel');
  const read = () => ({
    frame: panel?.querySelector<HTMLElement>('.frameBorder')?.style.borderColor,
    name: panel?.ariaLabel,
  });
  const name = `Panel 1, ${camera.name}`;
  const shown = { frame: live.frame, name: name + live.state };
  await demo.setCameraStatus(depot.server.id, camera.id, { motion: live.motion, loss: false });
  publish('attachItemPanel', 0, camera);
  await expect.poll(read).toEqual(shown);

  publish('modeChange', mode.search);
  publish('attachItemPanel', 0, camera);
  // Right after the attach, the label and frame of the search have nothing of the live motion.
  expect(read()).toEqual({ frame: undefined, name });
  // Marks set by hand, in place of those a search would set. A live status that reached the panel
  // would change the frame, the label or the text.
  publish('setFrameBorderPanel', 0, 'red');
  publish('setTextOsd', 0, 'No Video');
  await demo.forgetRequests();
  publish('serverLoaded', depot.server.id, true); // whoever follows a status would ask for it now
  await demo.setCameraStatus(depot.server.id, camera.id, { motion: false, loss: true });
  // Lets tasks that are already waiting run first, so that a request sent by a panel would be
  // counted below.
  await new Promise((resolve) => setTimeout(resolve));
  await answerOf((callback) => depot.server.getStatus(callback, [camera]));
  // The only request is the one that the test has just made itself, so no panel follows the live
  // status during a search.
  expect(await demo.requests(urls.status)).toHaveLength(1);
  expect(read()).toEqual({ frame: 'red', name });
  expect(panel?.textContent).toContain('No Video');

  await demo.setCameraStatus(depot.server.id, camera.id, { motion: live.motion, loss: false });
  publish('modeChange', mode.configuration);
  publish('modeChange', mode.search);
  expect(read()).toEqual({ frame: 'red', name });
  publish('modeChange', mode.live);
  // Straight after the change, live video has neither the frame of the search nor its own earlier
  // status. It waits for the next answer, which the poll below awaits.
  expect(read()).toEqual({ frame: undefined, name });
  await expect.poll(read).toEqual(shown);
});

test('a thumbnail search spreads its frames over the panels, and follows their number', async () => {
  const { depot } = await openDepot();
  const [start, end] = recordedMinutes(90);
  const interval = getInterval(start, end, { length: 9 });
  const camera = findCamera(depot, 'mainGate');
  const [search] = await resultsOf<[ThumbnailSearch | null]>((callback) =>
    camera.getThumbnailSearch(callback, start, end, interval),
  );
  if (!search) throw new Error('Nothing was recorded.');
  tellSearched([camera], { start, end });
  // It comes while the user looks at live video once more.
  const live = held();
  publish('thumbnailSearchCreated', search, start, end, interval);
  // Live panels keep their cameras, although the frames of the search have arrived.
  expect(held()).toEqual(live);
  publish('modeChange', mode.search);
  publish('searchModeChange', searchMode.thumbnail);
  onTestFinished(() => publish('searchModeChange', searchMode.timeline));
  // Anything other than a thumbnail counts as 0, which would fail the lower bound below.
  const times = state.currentPanelItems.items.map((item) =>
    item instanceof ThumbnailSearchInfo ? item.frameTimestamp : 0,
  );
  expect(times).toHaveLength(9);
  for (const [panel, time] of times.entries()) {
    // The interval is in seconds. If it were 600, panel 2 would have to show a frame from 1200 to
    // 1800 seconds after the start.
    const from = start.getTime() / 1000 + panel * interval;
    expect(time).toBeGreaterThanOrEqual(from);
    expect(time).toBeLessThanOrEqual(from + interval);
  }

  const told = record('destroyThumbnailSearch', 'createThumbnailSearch');
  if (four) publish('changePanelLayout', four);
  // Four panels need longer steps than nine for the same time, so the old search is dropped and
  // one with a new interval is requested.
  expect(told).toEqual([
    ['destroyThumbnailSearch', 4],
    ['createThumbnailSearch', camera, start, end, getInterval(start, end, { length: 4 })],
  ]);
  const readFirst = () => container.querySelector('.timestamp')?.textContent;
  // Two days of 86,400,000 milliseconds each are added at the front, so the search spans several
  // dates and the timestamp has to say which one it means.
  tellSearched([camera], { start: new Date(+start - 2 * 86_400_000), end });
  publish('thumbnailSearchCreated', search, start, end, interval);
  expect(readFirst()).toMatch(/^\d\d\/\d\d\/\d{4} [\d:]+ [AP]M$/);
  tellSearched([]);
  logOut(depot);
  expect(state.currentPanelItems.items).toEqual([-1, -1, -1, -1]);
  if (four) publish('changePanelLayout', four);
  // The first two messages were checked above. With no camera searched any more, the layout only
  // drops the search, and no createThumbnailSearch follows.
  expect(told.slice(2)).toEqual([['destroyThumbnailSearch', 4]]);
});
