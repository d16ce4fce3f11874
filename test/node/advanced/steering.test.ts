/*
 * Steers mechanical and digital-PTZ cameras through a browser page and judges the outcome by what
 * the demo service has received. Tests put cameras into panels over the page's message bus, then
 * press the mouse or keys at places given as fractions of an element. `told` and `rectangles` turn
 * the service's records into short lists that can be compared whole, and the position of a camera
 * tells whether it still moves. Commands reach the service some time after the input, so tests
 * poll for them before they go on.
 */
import type { Locator, Page } from 'playwright';
import { expect, test } from 'vitest';
import type { DemoService } from '../../../demo/DemoService';
import { cameraIds } from '../../../demo/site/depot/cameras';
import { digitalPtzTypes } from '../../../www/scripts/api-v2/head/mediaTypes';
import { urls } from '../../../www/scripts/api-v2/head/urls';
import { operator } from '../../browser/operator';
import { checkAccessibility } from '../built/checkAccessibility';
import { type ClientOptions, openClient } from './openClient';
import { askForPassword, listIds, listLoaded, publish, typeLogin } from './systems';

/**
 * Tests count panels from 1, the page from 0: `panel(page, 1)` finds the id 0. Messages on the bus
 * take the page's count, so `zoomPanel` with 1 is about panel 2.
 */
const panel = (page: Page, number: number) => page.locator(`.VideoPanel[data-panel-id="${number - 1}"]`);
/** The mechanical camera of North Gate. */
const frontDoor = 771;

const drawer = (page: Page) => page.locator('#ptzControlsDialog');

/** What the cameras were told, in its order, such as "yard right". A stop may come twice, where it could overtake its move. */
function told(demo: DemoService, ...kinds: string[]): string[] {
  // Turns the table of names around, from id to name. A command for a number that isn't in it
  // reads as "view", which is how those to a digital-PTZ view show up.
  const names = new Map(Object.entries(cameraIds).map(([name, id]) => [id as number, name]));
  // The kinds are filtered before repeats are dropped, so two lines count as neighbours even if a
  // command of another kind came between them. "yard right", "yard none", "yard none" becomes two
  // lines, but a repeat that follows another camera's line stays.
  return demo
    .ptzCommands()
    .filter(({ kind }) => kinds.length === 0 || kinds.includes(kind))
    .map(({ camera, value }) => `${names.get(camera) ?? 'view'} ${value}`)
    .filter((line, index, all) => line !== all[index - 1]);
}

/** What one camera was told last. The stop of another one may come once more meanwhile. */
const lastTold = (demo: DemoService, camera: string) =>
  told(demo)
    .filter((line) => line.startsWith(camera))
    .at(-1);

/**
 * The lookup runs in the page because the bus needs the camera object itself, while `publish` can
 * only hand over JSON. The loose comparison finds the camera whether its id is text or a number.
 */
const show = (page: Page, number: number, id: number) =>
  page.evaluate(`{
    const cameras = KZ.controller.state.serversInfo.flatMap(({ instance }) => instance.cameras);
    KZ.publish('attachItemPanel', ${number - 1}, cameras.find((camera) => camera.id == ${id}));
  }`);

/** Live video of the depot: a mechanical camera, one with digital PTZ, and another mechanical one. */
async function openPanels(options: ClientOptions = {}) {
  // The options come last, so a caller's own `recorders` replace the depot.
  const client = await openClient({ recorders: ['depot'], ...options });
  const { page } = client;
  const { 'Harbour Depot': id } = await listIds(page);
  await publish(page, 'loadServer', id);
  await page.getByRole('button', { name: 'Live', exact: true }).click();
  await page.getByRole('button', { name: '4 panels', exact: true }).click();
  await show(page, 1, cameraIds.yard);
  await show(page, 2, cameraIds.reception);
  await show(page, 3, cameraIds.fence);
  // `listIds` may lack a name as far as types go, so the id is made text here for those who pass
  // it on.
  return { ...client, id: `${id}` };
}

/** Puts the pointer on a place of an element, whose sides count from 0 to 1. */
async function pointAt(page: Page, element: Locator, x: number, y: number): Promise<void> {
  // The mouse moves to bare coordinates and doesn't wait for the element as a click on a locator
  // would, so an element without a box has to fail here.
  const box = await element.boundingBox();
  if (!box) throw new Error('The element is not to be seen.');
  await page.mouse.move(box.x + box.width * x, box.y + box.height * y);
}

/**
 * The event is made up: neither the focus nor the visibility of the page really changes, so what
 * is tested is the answer to the event alone.
 */
const tell = (target: 'window' | 'document', event: string) => (page: Page) =>
  page.evaluate(`${target}.dispatchEvent(new Event('${event}'))`);

test('a camera stops however a press on its panel ends, and the release after that moves nothing', async () => {
  const { page, demo, id } = await openPanels();
  // Each `end` has to stop the camera while the left button is still down, except for the release
  // itself. `restore` is there for endings that leave the page changed, since the next round needs
  // the yard in panel 1 again.
  const endings: { what: string; end: (page: Page) => Promise<unknown>; restore?: () => Promise<unknown> }[] =
    [
      { what: 'the release', end: () => page.mouse.up() },
      { what: 'a pointer that leaves the panel', end: () => pointAt(page, panel(page, 2), 0.5, 0.5) },
      { what: 'a window without the focus', end: tell('window', 'blur') },
      { what: 'a hidden tab', end: tell('document', 'visibilitychange') },
      {
        what: 'a menu',
        // The press of the right button has to be enough for the stop; its release comes with
        // `restore`, after the stop has been seen.
        end: () => page.mouse.down({ button: 'right' }),
        restore: async () => {
          // The menu has to be open before Escape can close it, and closed before the next round
          // presses on the panel.
          await page.mouse.up({ button: 'right' });
          await page.getByRole('menu').waitFor();
          await page.keyboard.press('Escape');
        },
      },
      {
        what: 'another panel that fills the room',
        // The same message fills the room with panel 2 and, sent again, brings the others back.
        end: () => publish(page, 'zoomPanel', 1),
        restore: () => publish(page, 'zoomPanel', 1),
      },
      {
        what: 'another camera in the panel',
        end: () => show(page, 1, cameraIds.reception),
        restore: () => show(page, 1, cameraIds.yard),
      },
      {
        what: 'another mode',
        end: () => publish(page, 'modeChange', 'search'),
        restore: () => publish(page, 'modeChange', 'live'),
      },
    ];
  for (const { what, end, restore } of endings) {
    // The record grows through the whole test, so each round looks only at what came after this
    // count. After the first round it is 2, and a late repeat of the stop doesn't shift it,
    // because `told` drops that.
    const before = told(demo).length;
    // Nine tenths across and halfway down lies near the right edge, which means "right".
    await pointAt(page, panel(page, 1), 0.9, 0.5);
    await page.mouse.down();
    await expect.poll(() => told(demo).slice(before), { message: what }).toEqual(['yard right']);
    await end(page);
    await expect.poll(() => told(demo).slice(before), { message: what }).toEqual(['yard right', 'yard none']);
    // The button is let go only once the stop has been seen. Together with `restore` this must add
    // nothing, neither a new move nor a command to the camera that meanwhile stands in the panel.
    await page.mouse.up();
    await restore?.();
    expect(told(demo).slice(before), what).toEqual(['yard right', 'yard none']);
  }

  const before = told(demo).length;
  await pointAt(page, panel(page, 1), 0.9, 0.5);
  await page.mouse.down();
  await askForPassword(page, id); // a question that comes by itself waits for the hand
  // The press must outlast the request for a password, so there is no "yard none" yet. The dialog
  // is waited for only after the release.
  await expect.poll(() => told(demo).slice(before)).toEqual(['yard right']);
  await page.mouse.up();
  await page.getByRole('dialog', { name: 'Log in to Harbour Depot' }).waitFor();
  expect(told(demo).slice(before)).toEqual(['yard right', 'yard none']);
});

test('the drawer steers one camera at a time, by mouse and keyboard, and stops it when it turns to another one', async () => {
  // Only GET requests are refused, and from before the page opens, so that the drawer's first
  // attempt at the presets fails.
  const presets = { path: urls.ptz, method: 'GET' };
  const { page, demo } = await openPanels({ prepare: (service) => service.answer(presets, { status: 500 }) });
  const button = page.getByRole('button', { name: 'PTZ controls' });
  await button.click();
  await drawer(page).getByRole('heading', { name: 'Container Yard' }).waitFor();
  await drawer(page).getByText('The presets could not be loaded.').waitFor();
  // The refusal has to be lifted before "Try again", or the second attempt would fail as well.
  demo.release(presets);
  await drawer(page).getByRole('button', { name: 'Try again' }).click();
  await drawer(page).getByRole('button', { name: 'Weighbridge' }).waitFor();
  await checkAccessibility(page);
  // The locator is looked up anew at each use, so it also finds the button after the drawer has
  // turned to another camera. Without `exact`, any name that contains "left" would match.
  const left = drawer(page).getByRole('button', { name: 'Left', exact: true });

  await pointAt(page, left, 0.5, 0.5);
  await page.mouse.down();
  await expect.poll(() => told(demo)).toEqual(['yard left']);
  // Panel 2 in the page's count is the third one, with the fence. The yard has to stop although
  // the button is still held.
  await publish(page, 'setPtzControlsPanel', 2);
  await expect.poll(() => told(demo)).toEqual(['yard left', 'yard none']);
  // This release happens with the fence in the drawer and must not reach it: the order checked at
  // the end has "fence left" before "fence none".
  await page.mouse.up();

  await drawer(page).getByRole('heading', { name: 'North Fence' }).waitFor();
  await left.focus();
  await page.keyboard.down('Space');
  await expect.poll(() => lastTold(demo, 'fence')).toBe('fence left');
  // Escape comes while Space is still down, so closing the drawer has to stop the camera. The
  // key's release then finds no button any more.
  await page.keyboard.press('Escape');
  await expect.poll(() => lastTold(demo, 'fence')).toBe('fence none');
  await page.keyboard.up('Space');
  expect(await drawer(page).isVisible()).toBe(false);

  await button.click();
  await drawer(page).getByRole('heading', { name: 'North Fence' }).waitFor();
  await publish(page, 'setPtzControlsPanel', 0);
  await drawer(page).getByRole('button', { name: 'Weighbridge' }).click();
  await expect.poll(() => lastTold(demo, 'yard')).toBe('yard 2');
  // End takes a slider to its maximum, which arrives as a speed of 100.
  await drawer(page).getByRole('slider').press('End');
  await expect.poll(() => told(demo, 'speed')).toEqual(['yard 100']);
  // With the yard gone from panel 1, the drawer moves on to the fence. Once the fence is replaced
  // too, no mechanical camera is left to steer, so the drawer closes and its button is disabled.
  await show(page, 1, cameraIds.reception);
  await drawer(page).getByRole('heading', { name: 'North Fence' }).waitFor();
  await show(page, 3, cameraIds.reception);
  await expect.poll(() => button.isDisabled()).toBe(true);
  expect(await drawer(page).isVisible()).toBe(false);
  // A stop that isn't answered soon is sent again.
  const moves = [...new Set(told(demo, 'move', 'stop'))];
  // A set keeps the first of equal lines in their order. The preset and the speed are of other
  // kinds and don't appear.
  expect(moves).toEqual(['yard left', 'yard none', 'fence left', 'fence none']);
});

test('a recorder that loses its session ends the hand on its camera, and the drawer waits until that is back', async () => {
  const { page, demo } = await openClient({ recorders: ['depot', 'northGate'] });
  const { 'Harbour Depot': depot, 'North Gate': id = '' } = await listIds(page);
  await publish(page, 'loadServer', depot);
  await askForPassword(page, id);
  await typeLogin(page, operator.username, operator.password);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'North Gate']);
  await page.getByRole('button', { name: 'Live', exact: true }).click();
  await page.getByRole('button', { name: '4 panels', exact: true }).click();
  await show(page, 1, cameraIds.yard);
  await show(page, 2, frontDoor);
  // Selects the front door's panel, so that the drawer opens for that camera and not for the yard
  // in panel 1.
  await panel(page, 2).click();
  await page.getByRole('button', { name: 'PTZ controls' }).click();
  const left = drawer(page).getByRole('button', { name: 'Left', exact: true, includeHidden: true });
  const title = await drawer(page).getByRole('heading').textContent();
  const isMoving = () => demo.getPtzPosition(id, frontDoor).isMoving;
  await pointAt(page, left, 0.5, 0.5);
  await page.mouse.down();
  await expect.poll(isMoving).toBe(true);

  // Log-ins are refused before the sessions end; otherwise the client could log in again by itself
  // and the loss would go unseen.
  demo.refuseLogins(id, 500);
  demo.endSessions();
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot']);
  await page.mouse.up();
  // A fresh press while the recorder is away. The drawer must keep its title, and the last line of
  // the test shows that the yard wasn't steered in its place.
  await page.mouse.down();
  await page.mouse.up();
  expect(await drawer(page).getByRole('heading').textContent()).toBe(title);
  demo.refuseLogins(id);
  // Log-ins are accepted again, and the event prompts the client to try now.
  await page.evaluate(`dispatchEvent(new Event('online'))`);
  await expect.poll(() => listLoaded(page)).toEqual(['Harbour Depot', 'North Gate']);
  await expect.poll(isMoving).toBe(false);
  expect(await drawer(page).getByRole('heading').textContent()).toBe(title);
  // The pointer hasn't moved since the first press, so this hits the same button only if the
  // drawer has stayed where it was.
  await page.mouse.down();
  await expect.poll(isMoving).toBe(true);
  await page.mouse.up();
  await expect.poll(isMoving).toBe(false);
  expect(demo.ptzCommands().filter(({ camera }) => camera === cameraIds.yard)).toEqual([]);
});

test('keys steer the panel that has the focus or is selected, and leave text fields alone', async () => {
  const { page, demo } = await openPanels();
  // A click in the middle selects the panel without a move: the list that follows begins with that
  // of the key.
  await panel(page, 1).click();
  await page.keyboard.down('ArrowUp');
  await expect.poll(() => told(demo, 'move')).toEqual(['yard up']);
  await page.keyboard.up('ArrowUp');
  await page.keyboard.down('PageUp');
  await expect.poll(() => told(demo, 'move')).toEqual(['yard up', 'yard zoomIn']);
  await page.keyboard.up('PageUp');
  await expect.poll(() => demo.getPtzPosition(2, cameraIds.yard).isMoving).toBe(false);

  await panel(page, 2).click();
  // Undo in a text field must not reach the panel. On the panel the same keys open a view and then
  // close it, and `madeViews` at the end counts one, so the field's press made none, not even for
  // a moment.
  await page.getByRole('textbox', { name: 'Size' }).press('Control+z');
  await panel(page, 2).press('Control+z');
  await expect.poll(() => demo.openViews(2)).toHaveLength(1);
  await panel(page, 2).press('Control+z');
  await expect.poll(() => demo.openViews(2)).toHaveLength(0);
  expect(demo.madeViews(2)).toHaveLength(1);
});

/** Draws a selection with the control key held. */
async function select(
  page: Page,
  element: Locator,
  from: [number, number],
  to: [number, number],
): Promise<void> {
  // Control has to be down before the button is pressed and until it is released, as a plain press
  // steers instead.
  await page.keyboard.down('Control');
  await pointAt(page, element, ...from);
  await page.mouse.down();
  await pointAt(page, element, ...to);
  await page.mouse.up();
  await page.keyboard.up('Control');
}

test('what is selected is what a digital-PTZ view shows, and it moves only while its press lasts', async () => {
  const { page, demo } = await openPanels();
  const reception = panel(page, 2);
  await waitForPicture(reception);
  // A drag over 0.2 percent of the panel is too small to be a selection. One rectangle in all, 640
  // wide, shows that only the next drag counted.
  await select(page, reception, [0.5, 0.5], [0.502, 0.502]);
  await select(page, reception, [0.25, 0.25], [0.75, 0.75]);
  await expect.poll(() => rectangles(demo)).toHaveLength(1);
  expect(demo.openViews(2)).toHaveLength(1);
  const [shown] = rectangles(demo);
  // The picture is wider than the panel, which shows it letterboxed.
  expect(shown?.x).toBeCloseTo(320, -1);
  // A precision of -1 allows a difference of just under 5. The middle half of a picture 1280 wide
  // starts at 0.25 × 1280 = 320 and is 0.5 × 1280 = 640 wide.
  expect(shown?.w).toBeCloseTo(640, -1);
  // Only the middle is checked in height, since the letterbox makes top and height depend on the
  // panel's shape.
  expect(Number(shown?.y) + Number(shown?.h) / 2).toBeCloseTo(360, -1);

  await waitForPicture(reception);
  const isRead = { path: urls.digitalPtz, action: 'read' };
  // While reading is held back, a second selection is drawn before the first can be carried out.
  demo.hold(isRead);
  await select(page, reception, [0, 0.25], [0.25, 0.75]);
  await select(page, reception, [0.25, 0.25], [0.75, 0.75]);
  demo.release(isRead);
  await expect.poll(() => rectangles(demo)).toHaveLength(2);
  // The view is 640 wide by now, so half of it is 320. The first selection, a quarter, would have
  // given 160.
  expect(rectangles(demo)[1]?.w).toBeCloseTo(320, -1);

  const isQuestion = { path: urls.digitalPtz, method: 'GET', parameter: 'dir' };
  // Holds the answer to the question, so that the release comes before the client may move the
  // view. What follows is a lone stop, and no "view right" turns up later either.
  demo.hold(isQuestion);
  await pointAt(page, reception, 0.9, 0.5);
  await page.mouse.down();
  // The client looks now and then whether the view is still there, with a question about the zoom.
  const isAsked = () =>
    demo
      .requests(urls.digitalPtz)
      .some(({ endedAt, query }) => !endedAt && new Map(query).get('dir') === 'right');
  await expect.poll(isAsked).toBe(true);
  await page.mouse.up();
  await expect.poll(() => told(demo, 'move', 'stop')).toEqual(['view none']);
  demo.release(isQuestion);
  await pointAt(page, reception, 0.1, 0.5);
  await page.mouse.down();
  // A view moves by repeated commands for as long as the press lasts. They are counted from the
  // raw record, because `told` would show them as one.
  await expect.poll(() => demo.ptzCommands().filter(({ kind }) => kind === 'move').length).toBeGreaterThan(2);
  await page.mouse.up();
  await expect.poll(() => told(demo, 'move', 'stop')).toEqual(['view none', 'view left', 'view none']);
});

test('a selection takes that part of a panorama around which it is drawn, though that has a shape of its own', async () => {
  const { page, demo } = await openPanels();
  await show(page, 2, cameraIds.canteen);
  await publish(page, 'createPanelDigitalPtz', 1, digitalPtzTypes.panorama);
  const kindShown = () => page.evaluate('KZ.controller.state.currentPanelItems.items[1].digitalPtzType');
  await expect.poll(kindShown).toBe(digitalPtzTypes.panorama);
  await waitForPicture(panel(page, 2));
  await select(page, panel(page, 2), [0.25, 0.2], [0.75, 0.8]);
  await expect.poll(() => rectangles(demo)).toHaveLength(1);
  const [shown] = rectangles(demo);
  // The drawn part spans 0.6 of the height, yet the whole height is taken. Across it is as drawn:
  // 0.25 × 2048 = 512 and 0.5 × 2048 = 1024.
  expect(shown).toMatchObject({ y: 0, h: 2048 });
  expect(shown?.x).toBeCloseTo(512, -1);
  expect(shown?.w).toBeCloseTo(1024, -1);
});

/** Without one, there is nothing to select. */
const waitForPicture = (element: Locator) =>
  expect.poll(() => element.getAttribute('class')).toContain('hasVideo');

/**
 * Makes an object of numbers from each request's form: `w` "640" becomes 640. Requests without a
 * width, or with one that is zero or no number, aren't selections and drop out.
 */
const rectangles = (demo: DemoService) =>
  demo
    .requests(urls.digitalPtz)
    .map(({ form }) => Object.fromEntries(form.map(([name, value]) => [name, Number(value)])))
    .filter(({ w }) => w);

test('a stop arrives after a refusal, before a log-out, and when the page is left', async () => {
  const { page, demo } = await openClient({ recorders: ['northGate'] });
  const { 'North Gate': id = '' } = await listIds(page);
  // Logs in, shows the camera and leaves it moving with the button held. Each caller has to end
  // that press, and the log-in, before it can call this again.
  const turn = async () => {
    await askForPassword(page, id);
    await typeLogin(page, operator.username, operator.password);
    await expect.poll(() => listLoaded(page)).toEqual(['North Gate']);
    await page.getByRole('button', { name: 'Live', exact: true }).click();
    await show(page, 1, frontDoor);
    await pointAt(page, panel(page, 1), 0.5, 0.1);
    await page.mouse.down();
    await expect.poll(isMoving).toBe(true);
  };
  // `turn` names this constant above its line, which works because the first call comes below.
  const isMoving = () => demo.getPtzPosition(id, frontDoor).isMoving;

  await turn();
  demo.answer(urls.ptz, { status: 500 });
  await page.mouse.up();
  // More than one request means that something followed the press and met the refusal. Only then
  // is it lifted, so the camera can come to rest only by a stop that is sent once more.
  await expect.poll(() => demo.requests(urls.ptz).length).toBeGreaterThan(1);
  demo.release(urls.ptz);
  await expect.poll(isMoving).toBe(false);

  await publish(page, 'logoutServer', id);
  await turn();
  // The button is still down, so the stop has to go out while the session can still carry it.
  await publish(page, 'logoutServer', id);
  await expect.poll(isMoving).toBe(false);
  await page.mouse.up();

  await turn();
  // The page is gone after this, and only the service can tell whether its last command arrived.
  await page.goto('about:blank');
  await expect.poll(isMoving).toBe(false);
});

test('a press that the web service would refuse says why', async () => {
  const { page, demo } = await openPanels();
  await page.evaluate(`KZ.controller.state.service.setResourceKey('')`);
  await pointAt(page, panel(page, 1), 0.9, 0.5);
  await page.mouse.down();
  await page.mouse.up();
  await page.getByText('CSRF enforced, passthrough will not work.').waitFor();
  // The message has been seen by now, so the press is dealt with and the list can be read without
  // polling.
  expect(told(demo)).toEqual([]);
});
