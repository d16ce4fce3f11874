import { expect, test } from 'vitest';
import { STREAM_PASSWORD } from '../../../demo/site/depot/ipDevices';
import { openClient } from './openClient';
import { configuration } from './systems';

test('a camera is found in the tree, seen on its page, and renamed everywhere', async () => {
  const { page, demo } = await openClient({ recorders: ['depot'], address: configuration });
  await page.getByRole('button', { name: 'Connect All', exact: true }).click();
  const inTree = (name: string) => page.getByRole('treeitem', { name, exact: true });
  await inTree('IP Cameras').getByText('IP Cameras').click();
  await page.getByRole('row').filter({ hasText: '10.20.0.100' }).waitFor();
  await inTree('IP Cameras').press('ArrowRight');
  await inTree('Roof Stair').click();

  const settings = page.locator('.pageSystemCameraSettings');
  await settings.getByRole('heading', { name: 'Roof Stair Settings' }).waitFor();
  await settings.getByText('1080x1920').waitFor();
  await settings.getByText(/^\d+ Bytes$/).waitFor();
  expect(await settings.locator('.ipAddress').innerText()).toBe('10.20.0.140');
  expect(await page.content()).not.toContain(STREAM_PASSWORD);
  const preview = settings.locator('.VideoPanel');
  await preview.getByText('Roof Stair').waitFor();

  const name = settings.getByRole('textbox', { name: 'Camera name' });
  await name.fill('Attic');
  await preview.getByText('Attic').waitFor();
  await name.press('Enter');
  await settings.getByRole('heading', { name: 'Attic Settings' }).waitFor();
  await inTree('Attic').waitFor();
  expect(demo.changes()).toMatchObject([{ kind: 'camera', done: 'changed', fields: { name: 'Attic' } }]);

  await page.getByRole('button', { name: 'Live', exact: true }).click();
  await inTree('Attic').waitFor();
  expect(await preview.count()).toBe(0);
});
