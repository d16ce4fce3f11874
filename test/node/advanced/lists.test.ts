/*
 * Checks the lists in the left column: whether a view that was opened there can be rebuilt from
 * its address alone, and whether the sections stay accessible with awkward names. openDepot loads
 * the one listed system and switches to live video, after which the tests open sections and rows.
 * For views, panels, marked rows and addresses are compared between two browsers.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { readAddress } from '../../../www/scripts/advanced/address/readAddress';
import { checkAccessibility } from '../built/checkAccessibility';
import { openClient } from './openClient';
import { listIds, publish } from './systems';

/**
 * The exact name keeps "Office" from also matching "Office Corridor".
 */
const row = (page: Page, name: string) => page.getByRole('treeitem', { name, exact: true });
const marked = (page: Page) => page.getByRole('treeitem', { selected: true }).allInnerTexts();
const addressed = (page: Page) => readAddress(new URL(page.url()).hash.slice(1));

/** The names of what the panels show, and the kinds of their digital-PTZ views. */
const shown = (page: Page): Promise<string[]> =>
  page.evaluate(`KZ.controller.state.currentPanelItems.items.map((item) =>
    item === -1 ? '' : item.name + (item.digitalPtzType ? ', ' + item.digitalPtzType : ''))`);

/** Live video with all that one system lists. */
async function openDepot(hasMarkup = false) {
  const client = await openClient({ recorders: ['depot'], hasMarkup });
  // Just one system is listed, so the first id is the right one, whatever its name looks like.
  const [id] = Object.values(await listIds(client.page));
  await publish(client.page, 'loadServer', id);
  await client.page.locator('#live').click();
  return client;
}

test.each([
  {
    name: 'Office',
    items: ['Reception', 'Office Corridor', 'Server Room', 'Ground Floor'],
    audioInput: { itemId: '2' },
  },
  { name: 'Reception & Canteen', items: ['Reception', 'Canteen, panorama'] },
])(
  'the view $name comes back from an address, with the panel that fills the room',
  async ({ name, items, ...sound }) => {
    const { page, openElsewhere } = await openDepot();
    await page.locator('#sideBar4').click();
    await row(page, name).click();
    // "Canteen, panorama" is a name with its digitalPtzType, so the kind of the view has to come
    // back too.
    await expect.poll(() => shown(page)).toEqual(items);
    await publish(page, 'zoomPanel', 1);
    // Panel 1 is the second one: Office Corridor in the first case, the canteen in the other. Only
    // the first case has an audioInput, which "sound" adds to what is expected.
    await expect.poll(() => addressed(page)).toMatchObject({ view: { name }, zoomedPanel: 1, ...sound });

    const elsewhere = await openElsewhere(new URL(page.url()).hash);
    await expect.poll(() => shown(elsewhere)).toEqual(items);
    await expect.poll(() => marked(elsewhere)).toEqual(await marked(page));
    await expect.poll(() => addressed(elsewhere)).toEqual(addressed(page));
  },
);

test('all sections of the left column can be read by everybody, whatever names they list', async () => {
  const { page } = await openDepot(true);
  for (const [button, name] of [
    ['#sideBar1', 'Main Gate'],
    ['#sideBar2', 'Office'],
    ['#sideBar3', 'Basement'],
    ['#sideBar4', 'Hall'],
  ] as const) {
    // Each row is looked for by a name with a "<" in it. If markup in a name became elements, no
    // row would have such a name, and the wait would fail.
    await page.locator(button).click();
    await page
      .getByRole('treeitem', { name: new RegExp(`^${name}.*<`) })
      .first()
      .waitFor();
    await checkAccessibility(page);
  }
});
