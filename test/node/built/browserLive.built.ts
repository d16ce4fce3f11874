/** Takes the built browser client through an operator's shift at the live pictures. */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Locator, Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { EnginePage } from '../engines/EnginePage';
import { seeMotion } from '../seeMotion';
import {
  connectAll,
  hearOfAbsence,
  openAfresh,
  PATIENCE,
  panel,
  row,
  seeConnected,
  seeMoving,
  seePicture,
  serveClient,
} from './browserClient';
import { checkAccessibility } from './checkAccessibility';
import { button } from './user';

/**
 * The id of the depot in the demo, as a number. The address test passes it on as a string, and
 * expects it back as `s` in the query.
 */
const DEPOT = 2;

/**
 * `expect.poll` calls the function again and again until the matcher holds or the time in
 * `PATIENCE` is over. What it gives must be awaited, or the test runs on without the check.
 */
const until = (look: () => unknown) => expect.poll(look, PATIENCE);

/** Keeps whichever player has begun last. */
const KEEP_PLAYER = `{
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    globalThis.player = this;
    return play.call(this);
  };
}`;

/** The cameras of the test room are numbered, and their pictures differ from each other whatever happens there. */
async function watchTestRoom(page: Page): Promise<void> {
  // The panels come first, because the double click on one row then fills all four of them, Camera
  // 1 to Camera 4 in order.
  await button(page, '4 panels').click();
  await row(page, 'Camera 1').dblclick();
  const panels = [1, 2, 3, 4].map((number) => panel(page, number, `Camera ${number}`));
  await seeMoving(...panels);
  await checkAccessibility(page);

  // Dropping one panel on another exchanges their cameras, so Camera 1 ends in panel 4 and Camera
  // 4 in panel 1. The two panels between are not looked at again.
  await panel(page, 1).dragTo(panel(page, 4));
  const swapped = [panel(page, 1, 'Camera 4'), panel(page, 4, 'Camera 1')];
  await seeMoving(...swapped);

  // A double click leaves panel 4 alone in view. Panel 1 is looked for without a camera's name, so
  // that it counts as hidden only if no such panel is seen. Enter brings the others back, still
  // exchanged.
  await panel(page, 4).dblclick();
  await panel(page, 1).waitFor({ state: 'hidden' });
  await seeMoving(panel(page, 4, 'Camera 1'));
  await panel(page, 4).press('Enter');
  await seeMoving(...swapped);
}

/**
 * Leaves Container Yard in panel 1, which `steer` relies on when it presses there.
 */
async function callUpView(page: Page, demo: DemoService): Promise<void> {
  await button(page, 'Views').click();
  await checkAccessibility(page);
  await row(page, 'Gates and Yard').click();
  await panel(page, 1, 'Container Yard').waitFor();
  await panel(page, 4, 'Loading Dock').waitFor();
  // The script of `KEEP_PLAYER` sets `player` only once something plays. Until then the expression
  // gives 0, and the poll goes on instead of failing. A time above 1 means that more than a second
  // has been played.
  await until(() => page.evaluate('globalThis.player?.currentTime ?? 0')).toBeGreaterThan(1);
  // One sound is open, although the view shows at least two cameras.
  expect(demo.openSounds()).toBe(1);
}

/** Puts the pointer on a place of an element, whose sides count from 0 to 1. */
async function pointAt(page: Page, element: Locator, x: number, y: number): Promise<void> {
  // The box is null for an element that is not visible. Otherwise it is measured from the
  // viewport, as the mouse is: with a left side at 100 and a width of 400, an `x` of 0.95 leads to
  // 480.
  const box = await element.boundingBox();
  if (!box) throw new Error('The element is not to be seen.');
  await page.mouse.move(box.x + box.width * x, box.y + box.height * y);
}

/**
 * Steers the camera in panel 1 twice, by a held mouse button and by a held key. Whether it moves
 * is asked of the demo and not read from the page, so each press has to arrive there.
 */
async function steer(page: Page, demo: DemoService): Promise<void> {
  const position = () => demo.getPtzPosition(DEPOT, cameraIds.yard);
  const isMoving = () => position().isMoving;
  // Takes the number out before anything moves, to compare it with the position after the camera
  // has come to rest.
  const { pan } = position();
  await pointAt(page, panel(page, 1), 0.95, 0.5);
  await page.mouse.down();
  // The button is released only after the movement was seen. A shorter press could begin and end
  // between two looks of the poll.
  await until(isMoving).toBe(true);
  await seeMoving(panel(page, 1));
  await page.mouse.up();
  await until(isMoving).toBe(false);
  expect(position().pan).not.toBe(pan);

  await button(page, 'PTZ controls').click();
  const drawer = page.getByRole('dialog', { name: 'Container Yard' });
  // The drawer is checked once this button is in it, so that the check covers its contents too.
  await drawer.getByRole('button', { name: 'Weighbridge' }).waitFor();
  await checkAccessibility(page);
  // Without `exact`, the name would also match any longer one that contains it. The focus has to
  // be on the button before the key goes down, since the keyboard acts on whatever has the focus.
  await drawer.getByRole('button', { name: 'Left', exact: true }).focus();
  await page.keyboard.down('Space');
  await until(isMoving).toBe(true);
  await page.keyboard.up('Space');
  await until(isMoving).toBe(false);
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'hidden' });
}

/** Enlarges a part of a camera's picture, and then shows all of it again. */
async function enlarge(page: Page, demo: DemoService): Promise<void> {
  await button(page, 'Groups').click();
  await checkAccessibility(page);
  const reception = panel(page, 5, 'Reception');
  // The target is named by its number alone, because the panel carries the camera's name only
  // after the drop.
  await row(page, 'Reception').dragTo(panel(page, 5));
  await seePicture(reception); // it has its name before its picture, and only of that a part can be chosen

  // Control stays down from before the drag until after the mouse button is released. From 0.4 to
  // 0.6 the drag covers the middle fifth of each side, a twenty-fifth of the picture.
  await page.keyboard.down('Control');
  await pointAt(page, reception, 0.4, 0.4);
  await page.mouse.down();
  await pointAt(page, reception, 0.6, 0.6);
  await page.mouse.up();
  await page.keyboard.up('Control');
  // The whole list is compared, so a second open view would fail here as well as a missing one.
  await until(() => demo.openViews(DEPOT).map(({ camera }) => camera)).toEqual([cameraIds.reception]);

  await reception.click({ button: 'right' });
  // With `checked: true` the entry is found only while it is switched on. The click switches it
  // off, after which the demo must have no view left open, while the panel keeps its camera.
  const zoom = page.getByRole('menuitemcheckbox', { name: 'Digital PTZ', checked: true });
  await zoom.waitFor();
  await checkAccessibility(page);
  await zoom.click();
  await until(() => demo.openViews(DEPOT)).toEqual([]);
  await reception.waitFor();
}

async function exploreMap(page: Page): Promise<void> {
  await button(page, 'Maps').click();
  await checkAccessibility(page);
  await row(page, 'Yard').dblclick();
  const map = panel(page, 1, 'Yard');
  // Only the beginning of the name is matched, since names on a map can go on with a kind and a
  // state, as in "Yard Lights, Soft Trigger, Normal".
  const dock = map.getByRole('button', { name: /^Loading Dock/ });
  await dock.waitFor();
  await checkAccessibility(page);
  // This puts the camera in the place of the map, and the next double click brings the map back.
  // `dock` is looked for inside the panel named Yard, so seeing it again proves the return.
  await dock.dblclick();
  await panel(page, 1, 'Loading Dock').dblclick();
  await dock.waitFor();
}

async function switchTrigger(page: Page, demo: DemoService): Promise<void> {
  await button(page, 'Soft Triggers').click();
  const siren = page.getByRole('row').filter({ hasText: 'Siren' });
  await siren.getByText('Normal').waitFor();
  await checkAccessibility(page);
  // Each press waits for the state that the one before has brought about. Otherwise the second
  // could come while the first is still on its way.
  await siren.getByRole('checkbox').press('Space');
  await siren.getByText('Alarm').waitFor();
  await siren.getByRole('checkbox').press('Space');
  await siren.getByText('Normal').waitFor();
  expect(demo.triggerSwitches()).toHaveLength(1);
  await page.keyboard.press('Escape');
  await siren.waitFor({ state: 'hidden' });
}

/**
 * Gives the labels of the panels without the states that come and go by themselves: "Panel 5,
 * Reception, Motion" becomes "Panel 5, Reception". `all` does not wait for anything, so whoever
 * calls this during a load has to poll.
 */
const listPanels = async (page: Page): Promise<string[]> => {
  const panels = await page.getByRole('group', { name: /^Panel / }).all();
  const names = await Promise.all(panels.map((shown) => shown.getAttribute('aria-label')));
  return names.map((name) => `${name}`.replace(/, (Motion|Video Loss)$/, ''));
};

test('an operator watches, steers, enlarges, listens, explores a map and switches a trigger', async () => {
  const { demo, address } = await serveClient({
    recorders: ['depot', 'testRoom'],
    hasSlowMp3: true,
  });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  // An init script runs only in documents that are loaded after it was added. The page is already
  // open by now, hence the reload.
  await page.addInitScript(KEEP_PLAYER);
  await page.reload();
  await connectAll(page);
  for (const name of ['Harbour Depot', 'Test Room']) await seeConnected(page, name);
  await hearOfAbsence(page);
  await button(page, 'Live').click();

  // The order matters, as the steps share one page and each goes on from what the last one has
  // left in the panels.
  await watchTestRoom(page);
  await callUpView(page, demo);
  await steer(page, demo);
  await enlarge(page, demo);
  await exploreMap(page);
  await switchTrigger(page, demo);

  const shown = await listPanels(page);
  await page.reload();
  await until(() => listPanels(page)).toEqual(shown);
  await row(page, 'Ground Floor').waitFor();
});

/** Milliseconds after which a second tap is one of its own. */
const DOUBLE_TAP = 400;

test('the system that an address names is asked before all others', async () => {
  const { demo, address } = await serveClient({ recorders: ['warehouse', 'warehouse', 'depot'] });
  const page = await openAfresh(address, { viewport: { width: 1440, height: 900 } });
  await connectAll(page);
  await seeConnected(page, 'Harbour Depot');
  // Going from an address to the same one with another hash would load nothing. The blank page
  // between makes it a real start, and the requests are forgotten only when the old page can add
  // no more.
  await page.goto('about:blank');
  demo.forgetRequests();
  await page.goto(`${address}#${writeCameraAddress(`${DEPOT}`, [`${cameraIds.workshop}`])}`);
  await seePicture(panel(page, 1, 'Workshop'));
  const [first] = demo.requests(urls.getCameraList);
  // If nothing was requested, this compares an empty object and fails as an expectation, not as an
  // error on `undefined`.
  expect(Object.fromEntries(first?.query ?? [])).toMatchObject({ s: `${DEPOT}` });
});

/** WebKit's driver has only a mouse, which says from now on that it is a finger. */
const TAP = `Object.defineProperty(PointerEvent.prototype, 'pointerType', { get: () => 'touch' }) && undefined`;

test('a tablet with WebKit is used by taps, and comes back to its panels', async () => {
  const { demo, address } = await serveClient({ recorders: ['depot'] });
  await EnginePage.use('webkit', { width: 1024, height: 768 }, async (page) => {
    const tapRow = (name: string) => page.click({ selector: '[role="treeitem"]', name });
    const tapButton = (name: string) => page.click({ selector: 'button', name });
    const seePanel = (label: string) => page.waitFor({ selector: `[role="group"][aria-label^="${label}"]` });
    await page.goto(address);
    // This has to follow the load, because each document has its own `PointerEvent`. The reload
    // near the end undoes it, and nothing is tapped after that.
    await page.evaluate(TAP);
    await tapButton('Configuration');
    await tapButton('Disconnected by user.');
    await page.click({ name: 'Connect' });
    await page.waitFor({ name: 'Connected' });

    await tapButton('Live');
    await page.click({ selector: '#layout4' });
    // One tap on the row fills the panels from the first on, so the next camera, Server Room,
    // stands in panel 2.
    await tapRow('Workshop');
    await seePanel('Panel 1, Workshop');
    await seePanel('Panel 2, Server Room');
    await seeMotion(() =>
      page.evaluate(`document.querySelector('[aria-label^="Panel 1,"] canvas').toDataURL()`),
    );
    await checkAccessibility(page);

    await tapButton('Maps');
    await tapRow('Yard');
    await tapButton('Yard Lights, Soft Trigger, Normal');
    await sleep(DOUBLE_TAP); // a double tap counts as one
    await tapButton('Yard Lights, Soft Trigger, Alarm');
    await page.waitFor({ name: 'Yard Lights, Soft Trigger, Normal' });
    expect(demo.triggerSwitches()).toHaveLength(1);
    await tapButton('Views');
    await tapRow('Hall');
    await seePanel('Panel 2, Aisle 3');

    await page.reload();
    await seePanel('Panel 1, Packing Hall');
    await seePanel('Panel 2, Aisle 3');
    // Asked last, so that errors from the steps before count too.
    expect(await page.listErrors()).toEqual([]);
  });
});
