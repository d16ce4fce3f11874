/*
 * Checks what a page does when parts that it loads later cannot be had, and when its system
 * refuses everything for a while. The tests cut off the scripts, by routes in the browser or by
 * another web root in the demo service, and watch how the page goes on. openYard brings the page
 * to its first screen, so the cutting off has to come after it; done earlier, it could stop the
 * page from starting at all.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { refuseFailedScripts } from '../built/refuseFailedScripts';
import { openClient } from './openClient';
import { listIds, listLoaded } from './systems';

/**
 * Fits scripts that lie directly in a folder named "advanced", as a single * does not cross a
 * slash. A route acts on new requests only, so what has loaded keeps working.
 */
const SCRIPTS = '**/advanced/*.js';

const modeButton = (page: Page, name: string) =>
  page.getByRole('group', { name: 'Mode' }).getByRole('button', { name });

/** Live video of one camera of the depot, before anything but the first screen has loaded. */
async function openYard() {
  const address = `#${writeCameraAddress('2', [cameraIds.yard])}`;
  const { demo, page } = await openClient({ recorders: ['depot'], address });
  await refuseFailedScripts(page);
  await listIds(page);
  const panel = page.getByRole('group', { name: 'Panel 1, Container Yard' });
  await panel.waitFor();
  await expect.poll(() => demo.requests(urls.legacyWebsocketStatus)).not.toEqual([]); // its subscriptions have loaded, too
  return { page, panel };
}

test('search mode comes after a dead spot with the camera that it was opened for', async () => {
  const { page, panel } = await openYard();
  await panel.click({ button: 'right' });
  const search = page.getByRole('menuitem', { name: 'Search This Camera' });
  await search.waitFor();
  // The menu is open before the scripts are cut off, since a right click without them brings no
  // menu, as the next test shows. So search mode is the part that is missing here.
  await page.route(SCRIPTS, (route) => route.abort('internetdisconnected'));
  await search.click();
  await page.getByText('Connection Error').waitFor();
  // Nobody clicks again after this. Search mode has to come by itself and still know which camera
  // it was meant for.
  await page.unroute(SCRIPTS);
  await page.getByRole('treeitem', { name: 'Container Yard', checked: true }).waitFor();
});

test('a page whose files are gone since an update offers to load itself anew, and comes back as it was', async () => {
  const { page, panel } = await openYard();
  // A 404 means that the server answers but the file is gone. The aborted requests of the test
  // above look like a lost network and lead to another message.
  await page.route(SCRIPTS, (route) => route.fulfill({ status: 404 }));
  const question = page.getByText(
    'A part of this page is missing, perhaps since an update. Load this page anew now?',
  );
  await panel.click({ button: 'right' });
  await question.waitFor();
  // Cancelling leaves the page in use, and the next part that is missing has to raise the question
  // again.
  await page.getByRole('button', { name: 'Cancel' }).click();
  await modeButton(page, 'Search').click();
  await question.waitFor();
  // The scripts are back before "OK", because the reload needs them.
  await page.unroute(SCRIPTS);
  await page.getByRole('button', { name: 'OK' }).click();
  await page.locator('#SearchButton').waitFor();
  expect(await modeButton(page, 'Search').getAttribute('aria-pressed')).toBe('true');
});

test('a system that refuses its log-in while it starts comes back by itself, with all that its panels say, also after an update has removed all files', async () => {
  const address = `#${writeCameraAddress('3', [257, 513])}`;
  const { demo, page } = await openClient({ recorders: ['oldMill'], address });
  await page.getByRole('group', { name: 'Panel 2, Archive Room' }).waitFor();

  // From here on no script can be fetched, so the recovery and the notice of lost video have to
  // work with what the page has already loaded.
  demo.setWebRoot(import.meta.dirname); // which has no script of the client
  const all = { path: '*', recorder: 3 };
  // Set before the sessions end, so that no log-in can succeed in between.
  demo.answer(all, { body: { success: false, errorText: 'The recorder is off.' } });
  demo.endSessions();
  const question = page.getByRole('dialog', { name: 'Log in to Old Mill' });
  await question.waitFor();
  demo.release(all);
  const lookAgain = async () => {
    await page.evaluate(`dispatchEvent(new Event('online'))`);
    return listLoaded(page);
  };
  await expect.poll(lookAgain).toEqual(['Old Mill']);
  demo.setCameraStatus(3, 513, { loss: true });
  await page.getByRole('group', { name: 'Panel 2, Archive Room' }).getByText('VIDEO LOSS').waitFor();
  // Nobody has answered the question that came up, so it has to close by itself when the system is
  // back.
  expect(await page.locator('dialog[open]').allInnerTexts()).toEqual([]);
});
