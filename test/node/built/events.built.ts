/** Lets an event interrupt a tour, and sends a view from one device to another. */
import { expect, onTestFinished, test } from 'vitest';
import { addDemo } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { Device } from './Device';
import { button, enterAddress, openPage, openSettings, panel, title } from './user';

/** The depot, and the link by which motion at its main gate shows that camera. */
const DEPOT = 2;
const GATE = '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4';

test('an event takes the place of a tour, which then goes on', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  /** The bar of the tour, which names the view that is shown. */
  const tour = page
    .getByRole('contentinfo')
    .getByRole('button', { name: /^(Gates and Yard|Hall|Reception)/ });

  await openPage(page, 'Tours');
  await button(page, 'Quick Look').click();
  await tour.waitFor();
  await openPage(page, 'Events', 'Profiles');
  await checkAccessibility(page);
  await button(page, 'Night Watch').click();
  await tour.waitFor();

  demo.triggerLink(DEPOT, GATE);
  await tour.waitFor({ state: 'detached' });
  await panel(page, 'Main Gate').waitFor();
  await checkAccessibility(page);
  await button(page, 'Events').click();
  await page.getByText('Motion at the main gate', { exact: true }).waitFor();
  await checkAccessibility(page);
  await button(page, 'Clear').click();
  await page.getByText('No Available Events', { exact: true }).waitFor();
  await openPage(page, 'Live');
  await tour.waitFor();
  expect(device.crashes).toEqual([]);
});

test('a view that is sent to another device is seen there, and only then it is "Sent"', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  const wall = await Device.start(build);
  onTestFinished(() => wall.page.close());
  await wall.loadAfresh();
  await enterAddress(wall.page, new URL(demo.url).host);
  await button(wall.page, 'LOGIN').click();
  await title(wall.page, 'Servers').waitFor();
  await openSettings(wall.page, 'VIDEO PUSH');
  await wall.page.getByRole('switch', { name: 'Receive Display' }).click();
  await wall.page.getByLabel('Display Name', { exact: true }).fill('Wall');
  await button(wall.page, 'OK').click();

  await openPage(page, 'Cameras');
  await button(page, 'Container Yard').click();
  await title(page, 'Live').waitFor();
  await button(page, 'View More').click();
  await page.getByRole('menuitem', { name: 'Video Push' }).click();
  await title(page, 'VideoPush Send').waitFor();
  await page.getByText('Wall', { exact: true }).click();
  await checkAccessibility(page);
  await button(page, 'Send').click();
  await panel(wall.page, 'Container Yard').waitFor();
  await page.getByText('Wall: Sent', { exact: true }).waitFor();
  await checkAccessibility(wall.page);
  expect([...device.crashes, ...wall.crashes]).toEqual([]);
});
