/** Puts cameras together on the live page, looks at others in between, starts the phone's application anew, and finds one's own each time. */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { profiles } from '../../../demo/site/depot/eventProfiles';
import { addDemo } from './addDemo';
import { build } from './build';
import type { Device } from './Device';
import { dragWithFinger } from './finger';
import { button, chooseLayout, openPage, panel, pick, title } from './user';

/** The depot, and the link by which motion at its main gate shows that camera. */
const DEPOT = 2;
const PROFILE = 'Night Watch';
const GATE = '4b9d2f7e-18a6-4c53-9e0b-7d3c5a81f6e4';

/** Milliseconds. */
const PATIENCE = { timeout: 30_000 };

/** The cameras of the page in the order of its panels, without what they report. A free panel has a text in place of one. */
const SHOWN = `[...document.querySelectorAll('main [data-slot]')].map(({ ariaLabel }) => ariaLabel.split(',')[0])`;

const anyCamera = expect.not.stringMatching(/^(Empty panel|Loading…|Not available)$/);

const expectPanels = (page: Page, cameras: readonly string[]) =>
  expect.poll(() => page.evaluate(SHOWN), PATIENCE).toEqual(cameras);

async function expectAfterRestart(device: Device, cameras: readonly string[]): Promise<void> {
  await device.load();
  await expectPanels(device.page, cameras);
}

const left = { x: 60, y: 300 };
const right = { x: 300, y: 300 };
const turnForward = (page: Page) => dragWithFinger(page, right, left);
const turnBack = (page: Page) => dragWithFinger(page, left, right);

const seePageNumber = (page: Page, text: string) =>
  page.getByRole('status').getByText(text, { exact: true }).waitFor();

/** Names the view that the tour shows. */
const tourBar = (page: Page) =>
  page.getByRole('contentinfo').getByRole('button', { name: /^(Deliveries|Hall)$/ });

async function startTour(page: Page): Promise<void> {
  await openPage(page, 'Tours');
  await button(page, 'Deliveries and Hall').click();
  await tourBar(page).waitFor();
}

async function viewDoorInLive(page: Page): Promise<void> {
  await openPage(page, 'Doors');
  await button(page, 'Main Gate').click();
  const cameras = ['Main Gate', 'Container Yard'];
  await expectPanels(page, cameras); // on the door's own page they come one by one
  await button(page, 'View in Live').click();
  await title(page, 'Live').waitFor();
  await expectPanels(page, cameras);
}

test('cameras that were picked one after the other stay together, whatever layout is tried', async () => {
  const { device, page } = await addDemo(build, { recorders: ['depot'] });
  await pick(page, 'Canteen');
  await expectPanels(page, ['Canteen', 'Front Door', 'Loading Dock', 'Aisle 3']);
  await pick(page, 'Workshop');
  await expectPanels(page, ['Canteen', 'Workshop', 'Loading Dock', 'Aisle 3']);
  await expectAfterRestart(device, ['Canteen', 'Workshop', 'Loading Dock', 'Aisle 3']);
  await pick(page, 'Packing Hall');
  const own = ['Canteen', 'Workshop', 'Packing Hall', 'Aisle 3'];
  await expectPanels(page, own);

  await chooseLayout(page, '1 panel');
  await expectPanels(page, ['Canteen']);
  await expectAfterRestart(device, ['Canteen']);
  await chooseLayout(page, '6 panels');
  await expectPanels(page, [...own, anyCamera, anyCamera]);

  await chooseLayout(page, 'Scrollable Panels');
  await panel(page, 'Car Park West').waitFor();
  await device.load();
  await panel(page, 'Car Park West').waitFor();
  await chooseLayout(page, '4 panels');
  await expectPanels(page, own);
  await expectAfterRestart(device, own);
  expect(device.crashes).toEqual([]);
});

test('one’s own cameras are back after other pages, a tour, an event and the cameras of a door', async () => {
  const { demo, device, page } = await addDemo(build, { recorders: ['depot'] });
  demo.setNaturalEvents(false);
  const links = profiles().find(({ name }) => name === PROFILE)?.events ?? [];
  // Its events stay until somebody has dealt with them, however slow the machine is.
  demo.changeItem(DEPOT, 'profiles', PROFILE, { events: links.map((link) => ({ ...link, timeout: 0 })) });

  await pick(page, 'Canteen');
  const own = ['Canteen', 'Front Door', 'Loading Dock', 'Aisle 3'];
  const firstPage = ['Front Door', 'Loading Dock', 'Aisle 3', 'Main Gate'];
  await expectPanels(page, own);

  await turnForward(page);
  await expectPanels(page, firstPage);
  await seePageNumber(page, '2 of 6');
  await turnBack(page);
  await expectPanels(page, own);
  await seePageNumber(page, '1 of 6');
  await turnForward(page);
  await expectPanels(page, firstPage);
  await expectAfterRestart(device, own);

  await startTour(page);
  await device.load();
  await tourBar(page).waitFor();
  await button(page, 'Close').click();
  await expectPanels(page, own);
  await expectAfterRestart(device, own);

  await openPage(page, 'Events', 'Profiles');
  await button(page, PROFILE).click();
  await title(page, 'Live').waitFor();
  await startTour(page);
  demo.triggerLink(DEPOT, GATE);
  await expectPanels(page, ['Main Gate']);
  await turnForward(page);
  await tourBar(page).waitFor();
  await turnForward(page);
  await expectPanels(page, own);
  await button(page, 'End event monitoring').click(); // it would show the event again after a restart
  await expectAfterRestart(device, own);

  await viewDoorInLive(page);
  await turnBack(page);
  await expectPanels(page, own);
  await viewDoorInLive(page);
  await expectAfterRestart(device, own);
  expect(device.crashes).toEqual([]);
});
