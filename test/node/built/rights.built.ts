/** Somebody may search one recorder and watch the other one, and is offered just that. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { seeMoving } from '../witness';
import { addDemo } from './addDemo';
import { build } from './build';
import { button, openPage, panel } from './user';

/**
 * The numbers by which `takeRights` is told which recorder is meant.
 */
const [DEPOT, WAREHOUSE] = [2, 12];

/**
 * Waits for the notice about the missing right because callers go on with `count()`, which doesn't
 * wait: on a page that is still empty it would give 0 and prove nothing.
 */
async function openGate(page: Page): Promise<void> {
  await openPage(page, 'Doors');
  await button(page, 'Main Gate').click();
  await page.getByText('No permission to watch live.').first().waitFor();
}

test('whoever may search one recorder and watch the other is offered just that, also once it changes', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot', 'warehouse'] });
  // Each recorder loses the right that the other one keeps. The client has connected with all
  // rights by then, so it is loaded again to start with the new ones.
  demo.takeRights(DEPOT, 'watch');
  demo.takeRights(WAREHOUSE, 'search');
  await device.load();
  await seeMoving(page, 'Front door');
  // Counted only after a picture of the other recorder moves, when the panels are there.
  expect(await panel(page, 'Car Park West').count()).toBe(0);

  await openGate(page);
  expect(await button(page, 'View in Live').count()).toBe(0);
  // The camera that may not be watched live must still play what it has recorded.
  await button(page, 'Search').click();
  await page.getByRole('menuitem', { name: '5 minutes', exact: true }).click();
  await seeMoving(page, 'Main Gate');

  // Each page that opens asks for the recorders, and hears of it with them, unless the last list has only just come.
  demo.takeRights(DEPOT, 'search');
  // Goes back after counting, so that the next try opens the page anew. The count may still be 1
  // at first, and has to reach 0 within the time given below.
  const countOffers = async () => {
    await openGate(page);
    const offers = await button(page, 'Search').count();
    await button(page, 'Back').click();
    return offers;
  };
  await expect.poll(countOffers, { timeout: 30_000 }).toBe(0);
  expect(device.crashes).toEqual([]);
});

test('whoever has only the views of a recorder watches the cameras in them, and finds them in no other list', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['warehouse'] });
  // Takes away the list of cameras but not the views, so that the views are the one way left to a
  // picture.
  demo.takeRights(WAREHOUSE, 'listCameras');
  await device.load();
  await openPage(page, 'Views');
  for (const name of ['Site', 'Entrance']) await page.getByText(name, { exact: true }).click();
  await seeMoving(page, 'Front door');
  await openPage(page, 'Cameras');
  expect(await page.getByText('Front door').count()).toBe(0);
  expect(device.crashes).toEqual([]);
});
