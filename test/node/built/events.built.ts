/** Lets an event interrupt a tour, hears an alarm, and sends a view from one device to another. */
import { expect, onTestFinished, test } from 'vitest';
import { bundleScript } from '../bundleScript';
import { addDemo, enableRecorders } from './addDemo';
import { build } from './build';
import { checkAccessibility } from './checkAccessibility';
import { Device } from './Device';
import { button, enterAddress, openPage, openSettings, panel, title } from './user';

/** The depot, and the links by which motion at its main gate shows that camera, and its siren plays a chime. */
const DEPOT = 2;
const GATE = '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4';
const SIREN = '7ad35e06-928b-4c1f-b4e0-3f96c1d8a572';

test('an event takes the place of a tour, which then goes on', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  // Only the links that the test triggers may interrupt the tour, at the moments it chooses.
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
  // The profile must start without ending the tour. Otherwise the absence of the bar below would
  // say nothing about the event.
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
  // Nobody starts the tour again by hand: once the event is cleared, going back to Live has to be
  // enough.
  await openPage(page, 'Live');
  await tour.waitFor();
  expect(device.crashes).toEqual([]);
});

test('an alarm is heard once while its profile runs, also after a call, and not at all while that is paused', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] }, { platform: 'iOS' });
  demo.setNaturalEvents(false);
  // An init script runs only in pages that are loaded after it was added, hence the load that
  // follows.
  await page.addInitScript(await bundleScript('test/inside/listSounds.ts'));
  await device.load();
  await title(page, 'Live').waitFor();
  const listSounds = () => page.evaluate('listSounds()');

  await openPage(page, 'Events', 'Profiles');
  await button(page, 'Day Watch').click();
  await button(page, 'Pause').click();
  demo.triggerLink(DEPOT, SIREN);
  // The event still comes in while the profile is paused. Only once it is counted does the empty
  // list of sounds below mean that it was kept silent, and not that it was late.
  await page.getByRole('button', { name: 'Events 1', exact: true }).click();
  await page.getByText('The siren was switched on', { exact: true }).waitFor();
  expect(await listSounds()).toEqual([]);

  // Without this, the next event would make the button count 2, and the wait for a 1 would fail.
  await button(page, 'Clear').click();
  await openPage(page, 'Live');
  await button(page, 'Play').click();
  await page.evaluate('device.beginCall()');
  demo.triggerLink(DEPOT, SIREN);
  await page.getByRole('button', { name: /^Events\s*1$/ }).waitFor();
  expect(await listSounds()).toEqual([]);
  await page.evaluate("device.endCall('suspended')");
  // One entry in all: the alarm from the call is heard after it, and the one from the pause is not
  // made up for.
  await expect.poll(listSounds, { timeout: 30_000 }).toEqual([{ file: 'chime.mp3', isHeard: true }]);
  expect(device.crashes).toEqual([]);
});

test('a view that is sent to another device is seen there, also after an update has removed its files, and only then it is "Sent"', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  const wall = await Device.start(build);
  onTestFinished(() => wall.page.close());
  await wall.loadAfresh();
  await enterAddress(wall.page, new URL(demo.url).host);
  await button(wall.page, 'LOGIN').click();
  await title(wall.page, 'Servers').waitFor();
  await enableRecorders(wall.page, 3);
  await openSettings(wall.page, 'VIDEO PUSH');
  await wall.page.getByRole('switch', { name: 'Receive Display' }).click();
  await wall.page.getByLabel('Display Name', { exact: true }).fill('Wall');
  await button(wall.page, 'OK').click();
  await wall.load();
  // Requests up to now must not count: the poll below waits for a fresh one to `videopush.web/`,
  // for up to a minute.
  demo.forgetRequests();
  const hasChecked = () => demo.requests().some(({ path }) => path.startsWith('videopush.web/'));
  await expect.poll(hasChecked, { timeout: 60_000 }).toBe(true);
  // From here on, the wall gets a 404 for whatever it asks for under `assets/`, as after an
  // update. This comes after the poll, so that the wall can still load what it needs to start and
  // to listen.
  await wall.page.route('**/assets/*', (route) => route.fulfill({ status: 404 }));

  await openPage(page, 'Cameras');
  await button(page, 'Container Yard').click();
  await title(page, 'Live').waitFor();
  await button(page, 'View More').click();
  await page.getByRole('menuitem', { name: 'Video Push' }).click();
  await title(page, 'VideoPush Send').waitFor();
  await page.getByText('Wall', { exact: true }).click();
  await checkAccessibility(page);
  await button(page, 'Send').click();
  // The picture is looked for on the wall, and the word "Sent" on the device that sends.
  await panel(wall.page, 'Container Yard').waitFor();
  await page.getByText('Wall: Sent', { exact: true }).waitFor();
  await checkAccessibility(wall.page);
  // A count does not wait, so it is taken only after the panel was seen on the wall, when the view
  // is already there.
  expect(await wall.page.getByText('A part of this page is missing').count()).toBe(0);
  expect([...device.crashes, ...wall.crashes]).toEqual([]);
});
