/*
 * Shows maps in a real browser against demo systems. A shared setup loads a system and builds one
 * panel; the tests put markers on a map there, publish messages or use mouse, finger and keys, and
 * then read positions, labels and the messages that follow. Unless a test brings another picture,
 * 400 x 100 pixels are shown in 800 x 600, so the map is twice its size and starts 200 pixels from
 * the top. One test calls the fetching of pictures alone, without a panel.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { triggerIds } from '../../../../../demo/site/depot/audioAndTriggers';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import type { DemoOptions } from '../../../../../demo/steering';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { finger, mouse } from '../../../../../test/browser/finger';
import * as KZWEB2 from '../../../api-v2';
import { mapItemCaptionPositionTypes } from '../../../api-v2/head/itemTypes';
import { record } from '../../address/testing/record';
import { publish } from '../../core/bus';
import type { Cargo } from '../../kit/drag/Cargo';
import { makeDropTarget } from '../../kit/drag/dropTargets';
import { loadSystem } from '../../systems/loadSystem';
import { logOut } from '../../systems/logOut';
import { StateManager } from '../../systems/StateManager';
import { listsOf } from '../../systems/systemLists';
import { startDemoSystems } from '../../systems/testing/startDemoSystems';
import { PanelContent } from '../steering/PanelContent';
import { moveMap } from '../steering/steerMap';
import { fetchPicture } from './fetchPicture';
import { MapItem } from './MapItem';

const { urls } = KZWEB2;
const { camera, softTrigger, group } = KZWEB2.mapItemTypes;
const { balloon, pin } = KZWEB2.mapItemShapeTypes;

new StateManager();

type Place = { type: number; id: number | string; x: number; y: number; shape?: number; caption?: number };

/** In place of an address: the picture is that of the web service. */
const FROM_SERVICE = '';

async function createPicture(width = 400, height = 100): Promise<string> {
  const picture = new OffscreenCanvas(width, height);
  // Nothing is drawn, since only the size matters, but some browsers refuse to make a blob of a
  // canvas that has no context.
  picture.getContext('2d');
  return URL.createObjectURL(await picture.convertToBlob());
}

/** A loaded system, and a panel of 800 x 600 pixels for maps of it. */
async function prepare(options: DemoOptions = {}) {
  const { demo, service, first } = await startDemoSystems(options);
  await loadSystem(first);
  const { server } = first;
  // The first of these maps is the one that the tests show, with pins of their own; the second is
  // where their group markers lead.
  const [listed] = await resultsOf<[KZWEB2.Map[]]>((callback) => service.getMaps(callback, [server], false));
  publish('serverMapsLoaded', [first], listed);
  const picture = await createPicture();

  const node = document.createElement('div');
  node.className = 'VideoPanel';
  node.style.cssText = 'top: 0; left: 0; width: 800px; height: 600px';
  const canvas = document.createElement('canvas');
  node.append(canvas);
  document.body.append(node);
  const shown: MapItem[] = [];
  // Once the items are uninitialized, only the canvas may be left in the panel, so a marker that
  // stays behind fails the test.
  onTestFinished(() => {
    for (const item of shown) item.uninitialize();
    expect(node.childElementCount).toBe(1);
    node.remove();
  });

  const show = (places: readonly Place[], address = picture) => {
    const items = places.map(({ id, type, shape = balloon, x, y, caption }) =>
      Object.assign(new KZWEB2.MapItemInfo(`${id}`, server.sessionId, type, shape, x, y), {
        caption: new KZWEB2.MapItemCaptionInfo(caption),
      }),
    );
    // A copy, so that a test's own pins and address don't change the listed map, from which some
    // tests build further listings.
    const map = Object.assign(new KZWEB2.Map(), listed[0], { items });
    // With the web service's own address, a test can have the demo hold or fail the request.
    if (address !== FROM_SERVICE) map.getImageUrl = () => address;
    const item = new MapItem({ node, index: 3, item: map, streamId: '1', canvas });
    shown.push(item);
    // The height comes first here.
    item.setPosition(600, 800);
    return { map, item };
  };
  return { demo, server, system: first, listed, node, show };
}

const marker = (name: string | RegExp) => page.getByRole('button', { name });

/** The middle of an element, in pixels of the window. */
function middleOf(element: Element) {
  const { x, y, width, height } = element.getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

test('whoever clicks on a camera, be it on its name, switches no trigger whose name lies over it', async () => {
  const { show } = await prepare();
  // The two are 22 pixels apart on the map and so 44 in the panel. The trigger's name is on its
  // right, and thus reaches over the camera.
  show([
    { type: camera, id: cameraIds.reception, x: 82, y: 50, caption: mapItemCaptionPositionTypes.top },
    { type: softTrigger, id: triggerIds.gate, x: 60, y: 50, caption: mapItemCaptionPositionTypes.right },
  ]);
  const reception = marker(/Reception/);
  await expect.element(reception).toBeVisible();
  const { x, y } = middleOf(reception.element());
  const name = document.querySelector('.mapItem.trigger > .caption')?.getBoundingClientRect();
  // Makes sure that the names do overlap; without that, the checks below would pass for no reason.
  expect(name && name.left < x && x < name.right && name.top < y && y < name.bottom).toBe(true);
  const own = middleOf(document.querySelector('.mapItem.camera > .caption') ?? document.body);
  for (const place of [{ x, y }, own])
    expect(reception.element().contains(document.elementFromPoint(place.x, place.y))).toBe(true);
});

test('everything stands on its place, also where digital PTZ shows a part of the map', async () => {
  const { listed, show } = await prepare();
  const { map } = show([
    { type: camera, id: cameraIds.reception, x: 50, y: 20 },
    { type: camera, id: cameraIds.mainGate, x: 200, y: 20, shape: pin },
    { type: group, id: listed[1]?.id ?? '', x: 400, y: 0 },
    { type: group, id: 'a map that nobody knows', x: 10, y: 10 },
    { type: softTrigger, id: 2, x: 300, y: 50 },
  ]);
  const heard = record('mapDigitalPtzCreated', 'mapDigitalPtzUpdated', 'mapDigitalPtzDestroyed');

  // The picture is 800 x 200 pixels large, and has 200 pixels above it.
  await expect.poll(() => middleOf(marker(/^Reception/).element())).toEqual({ x: 100, y: 240 });
  // The point of this one is at (400, 240), but a pin stands on its point, so its middle is 20
  // pixels higher. The balloon above has its middle on the point itself.
  expect(middleOf(marker(/^Main Gate/).element())).toEqual({ x: 400, y: 220 });
  // The corner of the picture is at (800, 200). A marker there is moved inwards, which puts its
  // middle 15 pixels from both edges.
  expect(middleOf(marker(/, Map/).element())).toEqual({ x: 785, y: 215 });
  expect(marker(/Siren/).elements()).toHaveLength(1);
  // Five places make four markers, as the unknown map gets none.
  expect(document.querySelectorAll('.mapItem')).toHaveLength(4);

  publish('createMapDigitalPtz', 3, map);
  publish('updateMapDigitalPtz', 3, map, new KZWEB2.DigitalPtzRectangle(100, 0, 200, 50));
  expect(marker(/^Reception/).elements()).toHaveLength(0);
  // The part of 200 x 50 fills the same 800 x 200 pixels, four for one: x is (200 - 100) * 4 =
  // 400, and the point is at 200 + 20 * 4 = 280, with the pin's middle 20 above it. Reception, at
  // 50, is left of the part, which begins at 100.
  expect(middleOf(marker(/^Main Gate/).element())).toEqual({ x: 400, y: 260 });
  publish('destroyMapDigitalPtz', 3, map);
  expect(middleOf(marker(/^Main Gate/).element())).toEqual({ x: 400, y: 220 });
  expect(heard.map(([name, , , part]) => [name, part])).toEqual([
    ['mapDigitalPtzCreated', new KZWEB2.DigitalPtzRectangle(0, 0, 400, 100)],
    ['mapDigitalPtzUpdated', new KZWEB2.DigitalPtzRectangle(100, 0, 200, 50)],
    ['mapDigitalPtzDestroyed', undefined],
  ]);
});

test('each item tells how it is, and a soft trigger of the same number is another one', async () => {
  const { demo, server, system, show } = await prepare();
  await demo.addItem(server.id, 'cameras', 'Twin');
  // Camera and trigger now share a number, so whoever looks things up by number alone would give
  // one the name or the state of the other.
  await demo.changeItem(server.id, 'cameras', 'Twin', { id: triggerIds.siren });
  await demo.setCameraStatus(server.id, triggerIds.siren, { motion: false, loss: false });
  // The camera was added after the system had loaded, so the list has to be asked for again.
  await listsOf(system).cameras.ask();
  await demo.setCameraStatus(server.id, cameraIds.reception, { motion: true, loss: false });
  // Both at once: the label expected below tells of the loss alone.
  await demo.setCameraStatus(server.id, cameraIds.mainGate, { motion: true, loss: true });
  await demo.setCameraStatus(server.id, cameraIds.yard, { motion: false, loss: false });
  await demo.setTrigger(server.id, triggerIds.siren, true);
  const cameras = [triggerIds.siren, cameraIds.reception, cameraIds.mainGate, cameraIds.yard];
  show([
    { type: softTrigger, id: triggerIds.siren, x: 10, y: 50 },
    ...cameras.map((id, index) => ({ type: camera, id, x: 50 + 80 * index, y: 50 })),
  ]);

  const listNames = () => [...document.querySelectorAll('.mapItem')].map(({ ariaLabel }) => ariaLabel);
  await expect
    .poll(listNames)
    .toEqual([
      'Siren, Soft Trigger, Alarm',
      'Twin, Camera',
      'Reception, Camera, Motion',
      'Main Gate, Camera, Video Loss',
      'Container Yard, Camera',
    ]);
  // Held on to from before the change, so the test also shows that a new status changes the label
  // of the same element instead of replacing it.
  const element = marker('Container Yard').element();
  await demo.setCameraStatus(server.id, cameraIds.yard, { motion: true, loss: false });
  await expect.poll(() => element.ariaLabel).toBe('Container Yard, Camera, Motion');
});

test('a lost session leaves on the map what is there, and a log-out takes it away', async () => {
  const { server, system, listed, show } = await prepare();
  show([
    { type: camera, id: cameraIds.reception, x: 50, y: 50 },
    { type: softTrigger, id: triggerIds.siren, x: 200, y: 50 },
    { type: group, id: listed[1]?.id ?? '', x: 300, y: 50 },
  ]);
  const count = () => document.querySelectorAll('.mapItem').length;
  await expect.poll(count).toBe(3);
  // Acts out the loss of a session: another session id, a system that is no longer loaded, and
  // then an empty listing.
  server.sessionId = 'the next one';
  system.loaded = false;
  publish('serverLoaded', server.id, false);
  // No system was asked, so the empty list doesn't mean that the map has been deleted, and its
  // markers stay.
  publish('serverMapsLoaded', [], []);
  expect(count()).toBe(3);
  logOut(system);
  // Read without polling: the markers have to be gone by the time the log-out returns.
  expect(count()).toBe(0);
});

test('new pins come with the new picture, which digital PTZ goes on to show', async () => {
  const { demo, system, listed, show } = await prepare();
  const { map } = show([{ type: camera, id: cameraIds.reception, x: 50, y: 50 }]);
  await expect.element(marker(/^Reception/)).toBeVisible();
  const leaving = new AbortController();
  onTestFinished(() => leaving.abort());
  // Follows the digital PTZ of panel 3, which lets the test read the part on show and steer it.
  const content = new PanelContent(3, () => undefined, leaving.signal);
  publish('createMapDigitalPtz', 3, map);
  // Keeps the new picture on its way for as long as the test needs to look at the old pins.
  await demo.hold({ path: urls.map, action: 'picture' });
  const [info] = map.items;
  const list = (changes: Partial<KZWEB2.MapItemInfo>) => {
    const items = [Object.assign(new KZWEB2.MapItemInfo(), info, changes)];
    // This map isn't given the address of the test's own picture, so its picture comes from the
    // web service, where the request can be held and counted.
    publish('serverMapsLoaded', [system], [Object.assign(new KZWEB2.Map(), listed[0], { items })]);
  };
  const countRequests = async () => (await demo.requests(urls.map)).length;
  const before = await countRequests();
  list({}); // the same plan
  list({ id: `${cameraIds.mainGate}`, x: 60 });
  // One request for two listings: the first changed nothing, and only the second moved and renamed
  // a pin.
  await expect.poll(countRequests).toBe(before + 1);
  expect(marker(/^Reception/).elements()).toHaveLength(1);
  expect(marker(/^Main Gate/).elements()).toHaveLength(0);

  await demo.release({ path: urls.map, action: 'picture' });
  await expect.element(marker(/^Main Gate/)).toBeVisible();
  expect(marker(/^Reception/).elements()).toHaveLength(0);
  // The picture has grown from 400 x 100 to 2000 x 1400, so digital PTZ has started over with the
  // whole of the new one.
  expect(content.map?.zoom?.part).toEqual(new KZWEB2.DigitalPtzRectangle(0, 0, 2000, 1400));
  moveMap(content, KZWEB2.ptzDirections.zoomIn);
  // A step takes 5 percent off both sides and keeps the middle: 2000 becomes 1900 with 50 cut off
  // at the left, and 1400 becomes 1330 with 35 cut off at the top.
  expect(content.map?.zoom?.part).toEqual(new KZWEB2.DigitalPtzRectangle(50, 35, 1900, 1330));
});

test('a map that has been deleted is gone, also where another one has its name, and may come back as it was', async () => {
  const { system, server, show } = await prepare();
  const { map, item } = show([{ type: camera, id: cameraIds.reception, x: 50, y: 50 }]);
  await expect.element(marker(/^Reception/)).toBeVisible();
  publish('createMapDigitalPtz', 3, map);
  const part = new KZWEB2.DigitalPtzRectangle(0, 0, 300, 100);
  publish('updateMapDigitalPtz', 3, map, part);
  const heard = record('setTextOsd');
  const shown = record('mapDigitalPtzUpdated');
  // Like the shown map in everything but its id, so only the id can tell that this is another one.
  const twin = Object.assign(new KZWEB2.Map(), map, { id: `${server.sessionId}_/another` });
  publish('serverMapsLoaded', [system], [twin]);
  expect(heard.at(-1)).toEqual(['setTextOsd', 3, 'Not available on Harbour Depot.', 'middle-center']);
  expect(marker(/^Reception/).elements()).toHaveLength(0);
  // The deleted map remains the panel's item, and by it the map is recognized when it is listed
  // again.
  expect(item.item()).toBe(map);

  publish('serverMapsLoaded', [system], [twin, map]);
  await expect.element(marker(/^Reception/)).toBeVisible();
  expect(heard.at(-1)).toEqual(['setTextOsd', 3, '']);
  // The part from before the deletion has been kept and is shown again. Taking the entries out
  // empties the record for the second round.
  expect(shown.splice(0)).toEqual([['mapDigitalPtzUpdated', 3, map, part]]);

  // Its new picture is smaller than the part that was shown.
  publish('serverMapsLoaded', [system], [twin]);
  const smaller = Object.assign(new KZWEB2.Map(), map);
  const address = await createPicture(200, 100);
  smaller.getImageUrl = () => address;
  publish('serverMapsLoaded', [system], [twin, smaller]);
  await expect.element(marker(/^Reception/)).toBeVisible();
  // A picture of 200 x 100 fills 800 x 400 pixels, 100 from the top, so the pin at (50, 50) is at
  // (50 * 4, 100 + 50 * 4).
  expect(middleOf(marker(/^Reception/).element())).toEqual({ x: 200, y: 300 });
  // The kept part is 300 wide and the picture only 200, so the whole is shown and no part is
  // announced.
  expect(shown).toEqual([]);
});

test('a map that leaves its panel while its picture fails says nothing there any more', async () => {
  const leaving = new AbortController();
  const onFailure = vi.fn();
  let attempts = 0;
  const getAddress = () => {
    attempts += 1;
    // Leaves in the middle of an attempt, after the address has been asked for, so that the
    // failure comes when the map is already gone.
    if (attempts === 3) leaving.abort();
    // Can be fetched without a network, but is text, which can't be decoded as a picture.
    return 'data:,no picture';
  };
  await fetchPicture({ getAddress, onFailure, signal: leaving.signal });
  expect(attempts).toBe(3);
  expect(onFailure).not.toHaveBeenCalled();
});

test('a picture that fails is told of, and comes with the network; digital PTZ waits for it', async () => {
  const { demo, show } = await prepare();
  const heard = record('setTextOsd', 'mapDigitalPtzCreated', 'mapDigitalPtzUpdated');
  await demo.answer({ path: urls.map, action: 'picture' }, { status: 500 });
  // Needs the web service's address, or the failure ordered above would not be met. Pins don't
  // matter here.
  const { map } = show([], FROM_SERVICE);
  await expect
    .poll(() => heard.at(-1))
    .toEqual(['setTextOsd', 3, 'The map could not be loaded.', 'middle-center']);

  const part = new KZWEB2.DigitalPtzRectangle(10, 20, 300, 200);
  // There is no picture yet, so both messages only leave a wish, and nothing is announced until
  // the picture comes.
  publish('createMapDigitalPtz', 3, map);
  publish('updateMapDigitalPtz', 3, map, part);
  // Emptied in place, because the recorder goes on adding to this same array.
  heard.length = 0;
  await demo.release({ path: urls.map, action: 'picture' });
  // Acts out the return of the network, upon which the picture is tried again.
  dispatchEvent(new Event('online'));
  // The complaint goes first. Then the wish is granted in the usual order, the whole picture
  // before the part, which lies inside it.
  await expect
    .poll(() => heard)
    .toEqual([
      ['setTextOsd', 3, ''],
      ['mapDigitalPtzCreated', 3, map, expect.objectContaining({ x: 0, y: 0 })],
      ['mapDigitalPtzUpdated', 3, map, part],
    ]);
});

test('a finger that goes from one soft trigger to the next switches both', async () => {
  const { show } = await prepare();
  show([
    { type: softTrigger, id: triggerIds.siren, x: 50, y: 50 },
    { type: softTrigger, id: triggerIds.gate, x: 90, y: 50 },
  ]);
  const clicks = record('mapTriggerNodeChecked');
  await expect.element(marker(/^Siren/)).toBeVisible();
  await finger.tap(marker(/^Siren/).element());
  // The second tap follows at once, 80 pixels further on. Were the two taken for one double tap, a
  // click would be missing.
  await finger.tap(marker(/^Open Main Gate/).element());
  await expect.poll(() => clicks).toHaveLength(2);
});

test('a double-click on a soft trigger is one click, and the end of a drag is none', async () => {
  const { node, show } = await prepare();
  const { item } = show([
    { type: camera, id: cameraIds.reception, x: 50, y: 50 },
    { type: softTrigger, id: triggerIds.siren, x: 200, y: 50 },
  ]);
  const clicks = record('mapTriggerNodeChecked');
  const opened: unknown[] = [];
  // Collects what a double tap on the panel would open, as the item tells it from the element that
  // was hit.
  node.addEventListener('doubletap', ({ target }) => opened.push(item.itemAt(target as Element)));
  const drops: Cargo[] = [];
  const away = new AbortController();
  onTestFinished(() => away.abort());
  makeDropTarget(node, { accepts: () => true, onDrop: (cargo) => drops.push(cargo) }, away.signal);

  await marker(/^Siren/).dblClick();
  // The second press of the double-click adds nothing, or the trigger would be switched twice.
  expect(clicks).toHaveLength(1);
  (marker(/^Siren/).element() as HTMLElement).focus();
  // The keyboard makes a click of its own, which brings the count to two.
  await userEvent.keyboard('{Enter}');
  expect(clicks).toHaveLength(2);
  expect(item.itemAt(marker(/^Siren/).element())).toBe('trigger');

  const reception = marker(/^Reception/).element() as HTMLElement;
  reception.focus();
  await userEvent.keyboard('{Enter} {Escape}'); // the space bar picks up
  // Only Enter on the camera has come this far: the double-click and Enter on the trigger have
  // reached the panel as no double tap.
  expect(opened).toEqual([expect.objectContaining({ name: 'Reception' })]);
  const { x, y } = middleOf(reception);
  await mouse.down({ x, y });
  await mouse.move({ x: x + 50, y });
  await mouse.up({ x: x + 50, y });
  // What is dragged is the camera under the pointer and not the whole panel, and it tells from
  // which panel it comes.
  await expect.poll(() => drops).toEqual([{ kind: 'camera', camera: opened[0], from: 3 }]);
  expect(clicks).toHaveLength(2);
});
