/*
 * Checks that saved views fill up again when a recorder's camera list comes late. The tests hold
 * that list back at the demo, look at the unfinished view, reload the page, and release the list
 * while the search page is open. Going back to live video must then show the view complete,
 * without choosing it again.
 */
import { expect, test } from 'vitest';
import { audioIds } from '../../../demo/site/depot/audioAndTriggers';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { ViewSlotItemTypes } from '../../../www/scripts/api-v2/head/itemTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { type ClientOptions, openClient } from './openClient';
import { seen } from './seen';
import { publish, reloadAsShown } from './systems';

/**
 * Text, because the items of a view name their server that way.
 */
const DEPOT = '2';
const WAREHOUSE = '12';
const FRONT_DOOR = 771;

/**
 * Two slots side by side. Each item names its slot by index, so slot 1, at `x: 1`, puts the front
 * door on the right.
 */
const both = {
  id: 'v9',
  name: 'Both Sites',
  folder: 0,
  layout: 2,
  layout_info: {
    width: 2,
    height: 1,
    length: 2,
    slots: [
      { x: 0, y: 0, width: 1, height: 1 },
      { x: 1, y: 0, width: 1, height: 1 },
    ],
  },
  items: [
    { id: `${cameraIds.mainGate}`, server: DEPOT, type: ViewSlotItemTypes.camera, slot: 0 },
    { id: `${FRONT_DOOR}`, server: WAREHOUSE, type: ViewSlotItemTypes.camera, slot: 1 },
  ],
};

/** Two systems with one view of both, whose cameras the second one hasn't listed yet. */
const openHalf = (options: ClientOptions = {}) =>
  openClient({
    recorders: ['depot', 'warehouse'],
    // Only the warehouse's list is held, so the depot can fill its half. A `prepare` among the
    // options would replace this one.
    prepare(demo) {
      demo.answer(urls.getViewList, { body: { Folders: { id: 0, folders: null }, Views: [both] } });
      demo.hold({ path: urls.getCameraList, recorder: WAREHOUSE });
    },
    ...options,
  });

test('a view of two systems begins with the one that is there, and the other one completes it, also after a reload', async () => {
  const { page, demo } = await openHalf();
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.locator('#live').click();
  await publish(page, 'changeSideBar', 'views');
  await page.getByRole('treeitem', { name: 'Both Sites' }).click();
  const half = ['Main Gate', 'Connecting to Warehouse…'];
  await expect.poll(() => seen(page)).toEqual(half);
  await reloadAsShown(page);
  await expect.poll(() => seen(page)).toEqual(half);
  // The list is released away from live video, so the view has to be completed on the way back.
  await page.locator('#search').click();
  demo.release(urls.getCameraList);
  await page.locator('#live').click();
  await expect.poll(() => seen(page)).toEqual(['Main Gate', 'Front door']);
});

test('a view comes back with its sound and its fisheye picture when its system does, and a search takes nothing of it', async () => {
  const { page, demo } = await openClient({ recorders: ['depot', 'warehouse'] });
  demo.changeItem(DEPOT, 'views', 'Reception & Canteen', { microphone: audioIds.reception });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  await page.locator('#live').click();
  await publish(page, 'changeSideBar', 'views');
  // A fisheye item gives its `digitalPtzType` instead of its name, hence "panorama" in the middle.
  // The sound comes last, and is undefined while there is none.
  const listWhole = () =>
    page.evaluate(`(({ currentPanelItems: { items }, audioInput }) =>
      [...items.map((item) => item.digitalPtzType ?? item.name), audioInput?.name])(KZ.controller.state)`);
  const whole = ['Reception', 'panorama', 'Reception Intercom'];
  await page.getByRole('treeitem', { name: 'Reception & Canteen' }).click();
  await expect.poll(listWhole).toEqual(whole);
  demo.hold({ path: urls.getCameraList, recorder: DEPOT });
  await reloadAsShown(page);
  await expect
    .poll(() => seen(page))
    .toEqual(['Connecting to Harbour Depot…', 'Connecting to Harbour Depot…']);
  // A second start while the list is still held: the unfinished view must not have overwritten the
  // saved one.
  await page.reload();
  await page.locator('#search').click();
  demo.release(urls.getCameraList);
  // Proves that the cameras have arrived before live video is opened.
  await page.getByRole('treeitem', { name: 'Reception', exact: true }).waitFor();
  await page.locator('#live').click();
  await expect.poll(listWhole).toEqual(whole);
});
