/*
 * Opens the settings page of a camera from the tree and checks that it shows, saves and keeps what
 * belongs to that camera. The tests begin with openCamera, which connects the depot, opens the
 * branch of cameras and selects one by name, and which also returns the demo service, where the
 * changes that were saved can be read. The tests differ in what they put the page through: a
 * rename, a low window, and a recorder that for a while reports only part of its devices.
 */
import type { Locator } from 'playwright';
import { expect, test } from 'vitest';
import { STREAM_PASSWORD } from '../../../demo/site/depot/ipDevices';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { openClient } from './openClient';
import { configuration } from './systems';

/** The page of a camera, by way of the tree. */
async function openCamera(name: string) {
  const client = await openClient({ recorders: ['depot'], address: configuration });
  const { page } = client;
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  const inTree = (name: string) => page.getByRole('treeitem', { name, exact: true });
  await inTree('IP Cameras').getByText('IP Cameras').click();
  // The row shows that the list of devices has arrived, so the branch has something to open when
  // the arrow key is pressed.
  await page.getByRole('row').filter({ hasText: '10.20.0.100' }).waitFor();
  await inTree('IP Cameras').press('ArrowRight');
  await inTree(name).click();
  return { ...client, inTree };
}

test('a camera is found in the tree, seen on its page, and renamed everywhere', async () => {
  const { page, demo, inTree } = await openCamera('Roof Stair');
  const settings = page.locator('.pageSystemCameraSettings');
  await settings.getByRole('heading', { name: 'Roof Stair Settings' }).waitFor();
  await settings.getByText('1080x1920').waitFor();
  await settings.getByText(/^\d+ Bytes$/).waitFor();
  expect(await settings.locator('.ipAddress').innerText()).toBe('10.20.0.140');
  // Looks through the markup of the whole page, so the password may not stand in an attribute
  // either, not just in visible text.
  expect(await page.content()).not.toContain(STREAM_PASSWORD);
  const preview = settings.locator('.VideoPanel');
  await preview.getByText('Roof Stair').waitFor();

  const name = settings.getByRole('textbox', { name: 'Camera name' });
  await name.fill('Attic');
  // The preview follows the typing before anything is saved. The heading and the tree are looked
  // at after Enter.
  await preview.getByText('Attic').waitFor();
  await name.press('Enter');
  await settings.getByRole('heading', { name: 'Attic Settings' }).waitFor();
  await inTree('Attic').waitFor();
  // Matches a list of exactly one change, so typing must not have saved anything by itself.
  expect(demo.changes()).toMatchObject([{ kind: 'camera', done: 'changed', fields: { name: 'Attic' } }]);

  await page.getByRole('button', { name: 'Live', exact: true }).click();
  await inTree('Attic').waitFor();
  expect(await preview.count()).toBe(0);
});

test('in a low window, all that is set of a camera comes into sight at once, with the buttons', async () => {
  const { page } = await openCamera('Roof Stair');
  await page.setViewportSize({ width: 1280, height: 520 });
  const settings = page.locator('.pageSystemCameraSettings');
  // The wheel turns whatever lies under the mouse, so the mouse is first moved over the settings.
  await settings.getByRole('heading', { name: 'Roof Stair Settings' }).hover();
  await page.mouse.wheel(0, 1000);
  // Turns a box into its edges in pixels from the top of the window: a part at 300 with a height
  // of 40 ends at 340.
  const edgesOf = async (part: Locator) => {
    const { y = 0, height = 0 } = (await part.boundingBox()) ?? {};
    return { top: y, bottom: y + height };
  };
  const apply = settings.getByRole('button', { name: 'Apply', exact: true });
  // Scrolling goes on after the wheel call returns, hence the poll. The other edges are measured
  // once the buttons are in place.
  await expect.poll(async () => (await edgesOf(apply)).bottom).toBeLessThanOrEqual(520);
  const fields = await edgesOf(settings.locator('.osdSettings'));
  expect(fields.top).toBeGreaterThanOrEqual(48); // below the toolbar
  expect(fields.bottom).toBeLessThanOrEqual((await edgesOf(apply)).top);
});

test('an edit outlives a recorder that lists half of what it has for a while', async () => {
  const { page, demo, inTree } = await openCamera('Roof Stair');
  const name = page.getByRole('textbox', { name: 'Camera name' });
  await name.fill('Attic');
  for (const path of [urls.devices, urls.getCameraList]) demo.answer(path, { lists: 'half' });
  // Starts the count anew, so the more than five requests awaited next were all made after the
  // answers had been cut to half.
  demo.forgetRequests();
  await expect.poll(() => demo.requests(urls.devices).length).toBeGreaterThan(5);
  expect(await inTree('Roof Stair').count()).toBe(1);
  for (const path of [urls.devices, urls.getCameraList]) demo.answer(path);
  await name.press('Enter');
  await expect.poll(() => demo.changes()).toMatchObject([{ fields: { name: 'Attic' } }]);
});
