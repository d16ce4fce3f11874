/*
 * Drives the whole application in a browser against a demo web service and checks both what the
 * user sees and what the recorder was sent. Tests go through openDetails, which starts the demo,
 * then the application, and ends on the details page of a named camera. From there they click like
 * a user, while demo.hold, demo.release and demo.answer decide when and how the recorder replies.
 * Holding a request is what makes the states in between visible: loading, not yet confirmed,
 * overtaken by a later choice. Some tests feed the stores directly through actions where the demo
 * isn't needed for the change.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { DemoOptions } from '../../../../../demo/steering';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { type Demo, startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { operator, serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import { passTime, stopClock } from '../../../../../test/browser/stopClock';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { PageTypes } from '../../libs/PageTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import ServerStore from '../../stores/ServerStore';
import StatusStore from '../../stores/StatusStore';
import { recorderCameraOf } from '../../types/Camera';
import type { MigratedService } from '../../types/MigratedService';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { openCameraDetails } from '../../utils/openCameraDetails';

/* The pages about one camera within the whole application: what users set here, the recorder has to take. */

const { urls } = KZWEB2;
const { live, cameraDetails, cameraDetailsDisplay } = PageTypes;
/**
 * Exact names matter here, as 'Font' would otherwise match 'Font Size', 'Font Color' and 'Font
 * Decoration' as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const text = (words: string) => page.getByText(words, { exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
/**
 * Reading and writing use the same path and differ only in the method, so a test can hold one of
 * them and let the other pass.
 */
const READ = { path: urls.camera, method: 'GET' };
const WRITE = { path: urls.camera, method: 'POST' };

/**
 * Gives undefined while no camera of that name is listed, which the tests also use to wait for a
 * camera to appear or vanish.
 */
const findCamera = (name: string) => CameraStore.getCameras().find((listed) => listed.name === name);

/**
 * The fields of login are laid over the service the application starts with. The prepare step gets
 * the running demo before the application makes its first request.
 */
type Situation = DemoOptions & { login?: Partial<MigratedService>; prepare?: (demo: Demo) => Promise<void> };

/** A phone on the page of a camera of a demo web service. */
async function openDetails(
  name: string,
  { login, prepare, recorders = ['depot'], ...options }: Situation = {},
) {
  // The order counts: the service has to exist before its address can be configured, and prepare
  // has to be through before the application starts, or a request it wants to hold may already
  // have been answered.
  const phone = startFakePhone();
  const demo = await startDemo({ recorders, ...options });
  await prepare?.(demo);
  await startApplication({
    ...withServices({ url: demo.url, ...login }),
    application: { newAppDialogDismissed: true },
  });
  // The list of cameras arrives some time after the start, so the camera is polled for before it
  // is used.
  await expect.poll(() => findCamera(name)).toBeDefined();
  const camera = findCamera(name);
  const source = camera && recorderCameraOf(camera);
  if (!source) throw new Error(`${name} is no camera of a recorder.`);
  // Live goes into the page history first, so that there is a page to fall back to when the
  // details close.
  ApplicationActions.changePage(live);
  openCameraDetails(camera);
  await expect.element(title(name)).toBeVisible();
  return { phone, demo, camera, source };
}

// The camera is put into a live slot before it is renamed, because the panels have to take the new
// name as well as the list. The refused second name must leave the first one standing.
test('a new name shows in the title, the lists and the panels, and one that is refused changes nothing', async () => {
  const { demo, camera } = await openDetails('Front Door');
  PanelActions.setCamera({ id: live, slot: 0, camera });
  const rename = async (name: string) => {
    await button('Name').click();
    await page.getByRole('textbox', { name: 'Name' }).fill(name);
    await button('OK').click();
  };
  // Markup, quotes, a backslash and Hebrew letters have to arrive as plain text, neither
  // interpreted nor changed on the way to the recorder and back.
  const name = '<b>"Door"</b> \\ שער';
  await rename(name);
  await expect.element(title(name)).toBeVisible();
  expect(CameraStore.getCameras().map((listed) => listed.name)).toContain(name);
  expect(PanelStore.getCameraForSlot(live, 0)?.camera.name).toBe(name);

  // From here the write is answered with status 400, so the rename has to end in the message, with
  // the title as it was.
  await demo.answer(WRITE, { status: 400 });
  await rename('Refused');
  await expect.element(text('Failed to change camera name.')).toBeVisible();
  await expect.element(title(name)).toBeVisible();
});

// Reads are held before the application starts, so the page opens with the text's position known
// and its font not. That is why Template can be used while Font is still locked and has no
// description.
test('the font is shown once the recorder has told it, and every row shows what the recorder has taken', async () => {
  const { demo, source } = await openDetails('Front Door', { prepare: (demo) => demo.hold(READ) });
  await button('Display Settings').click();
  await expect.element(text('Loading the display settings…')).toBeVisible();
  await expect.element(button('Font')).toBeDisabled();
  await expect.element(button('Font')).toHaveAccessibleDescription('');
  await expect.element(button('Template')).toBeEnabled();

  // Going offline makes the pending read fail. The hold is lifted before the connection returns,
  // so that the read sent by Try Again gets its answer.
  await demo.setOffline(true);
  await expect.element(text('The display settings could not be loaded.')).toBeVisible();
  await demo.release(READ);
  await demo.setOffline(false);
  await button('Try Again').click();
  await expect.element(button('Font')).toHaveAccessibleDescription('Arial');
  // Empties the list of requests, so that the counts below start at zero.
  await demo.forgetRequests();

  // While the write is held, the row must go on saying Top Left; it may change only after the
  // recorder has answered.
  await demo.hold(WRITE);
  await button('Position').click();
  await page.getByRole('radio', { name: 'Bottom Right' }).click();
  await expect.poll(() => demo.requests(urls.camera)).toHaveLength(2);
  await expect.element(button('Position')).toHaveAccessibleDescription('Top Left');
  await demo.release(WRITE);
  await expect.element(button('Position')).toHaveAccessibleDescription('Bottom Right');
  expect((await demo.getCameraSettings(source.server.id, source.id)).osd).toMatchObject({ position: 9 });

  // Opening and cancelling every dialog must send nothing: the count is still 2 afterwards. The
  // extra turn gives a stray request time to show up.
  for (const row of ['Position', 'Font', 'Font Size', 'Font Color', 'Font Decoration']) {
    await button(row).click();
    await button('Cancel').click();
  }
  await nextTurn();
  expect(await demo.requests(urls.camera)).toHaveLength(2);
});

// Both halves hold the write, so that the next action falls into the time before the recorder has
// confirmed the choice.
test('the last choice holds, though it takes back one that is under way, and a cancelled dialog takes back none', async () => {
  const { demo } = await openDetails('Front Door');
  await button('Display Settings').click();
  await expect.element(button('Font')).toBeEnabled();
  const choose = async (position: string) => {
    await button('Position').click();
    await page.getByRole('radio', { name: position }).click();
  };
  // Gives the positions written since the test began, in the order they were sent; reads are left
  // out.
  const listWritten = async () =>
    (await demo.requests(urls.camera))
      .filter(({ method }) => method === 'POST')
      .map(({ form }) => new URLSearchParams(form).get('position'));

  // Cancelling while Bottom Right is under way must not withdraw it, even though the row still
  // shows the older value at that time.
  await demo.hold(WRITE);
  await choose('Bottom Right');
  await button('Position').click();
  await button('Cancel').click();
  await demo.release(WRITE);
  await expect.element(button('Position')).toHaveAccessibleDescription('Bottom Right');

  // The row still shows Bottom Right when Bottom Right is chosen again, since Top Left isn't
  // confirmed yet. The choice must be sent all the same, or the recorder would end on Top Left.
  // With the 9 of the first half the writes are 9, 1, 9.
  await demo.hold(WRITE);
  await choose('Top Left');
  await choose('Bottom Right');
  await demo.release(WRITE);
  await expect.poll(listWritten).toEqual(['9', '1', '9']);
});

// Each click toggles an item. The first round turns off the three that are on, which leaves the
// row with its placeholder; the second ticks Time Zone before Name, yet the text has to begin with
// the name.
test('the text shown in the row is that of the picture, and its items are kept in their order', async () => {
  const { demo, source } = await openDetails('Front Door');
  await button('Display Settings').click();
  await expect.element(button('Font')).toBeEnabled();
  const choose = async (...items: string[]) => {
    await button('Template').click();
    for (const item of items) await page.getByRole('checkbox', { name: item, exact: true }).click();
    await button('OK').click();
  };
  await choose('Name', 'Date', 'Time');
  await expect.element(button('Template')).toHaveAccessibleDescription('Customize on-screen text display.');
  await choose('Time Zone', 'Name');
  // The offset depends on where the test runs, so only its form is checked, as in 'Front Door
  // (GMT+01:00)'.
  const words = /^Front Door \(GMT[+-]\d+:\d\d\)$/;
  await expect.element(button('Template')).toHaveAccessibleDescription(words);
  await expect.element(page.getByRole('paragraph').filter({ hasText: words })).toBeVisible();
  expect((await demo.getCameraSettings(source.server.id, source.id)).osd).toMatchObject({ display: 9 });
});

// Covers the three ways a speed gets out: a rest, closing the dialog and a pause of the
// application. The final list holds one request for each, not one for each step of the slider.
test('a speed is sent once the handle rests, at once when the dialog closes, and with a pause', async () => {
  const { phone, demo, source } = await openDetails('Container Yard');
  const getSpeeds = async () =>
    (await demo.requests(urls.ptz)).flatMap(({ form }) => new URLSearchParams(form).get('pspeed') ?? []);
  // What the store knows of the speed. It is undefined until the first one is sent, while the row
  // already shows 50%.
  const getKnown = () => CameraStore.getPtzSpeed(source);
  await expect.element(button('PTZ Control Speed')).toHaveAccessibleDescription('50%');
  await button('PTZ Control Speed').click();
  page.getByRole('slider').element().focus();
  // The clock stands still from here, so the handle rests only when passTime says so. Three steps
  // from 50 make 53, and nothing is stored before the time has passed.
  stopClock();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(getKnown()).toBeUndefined();
  passTime(300);
  await expect.poll(getSpeeds).toEqual(['53']);

  // One more step makes 54. Closing the dialog has to store it at once, as the stopped clock would
  // never end the wait.
  await userEvent.keyboard('{ArrowRight}{Escape}');
  expect(getKnown()).toBe(54);
  await button('PTZ Control Speed').click();
  page.getByRole('slider').element().focus();
  await userEvent.keyboard('{End}');
  // The pause, too, must not wait for the clock: 100 has to be known after a single microtask.
  phone.pause();
  await Promise.resolve();
  expect(getKnown()).toBe(100);
  await expect.poll(getSpeeds).toEqual(['53', '54', '100']);
});

// The speed stays open to this user because it is the user's own setting and not the recorder's.
test('a user without the right may only look at name and text', async () => {
  const situation: Situation = { recorders: ['northGate'], login: { serverDefaults } };
  await openDetails('Front door', situation);
  await expect.element(button('Name')).toBeDisabled();
  await expect.element(button('PTZ Control Speed')).toBeEnabled();
  await button('Display Settings').click();
  await expect.element(button('Position')).toBeDisabled();
  // Waits until the font is there. Before that the row is locked for every user, and the check
  // below would prove nothing about the right.
  await expect.element(button('Font')).not.toHaveAccessibleDescription('');
  await expect.element(button('Font')).toBeDisabled();
});

// The status is handed to the store directly, as if the recorder had reported a loss. The picture
// has to stay then; it goes only when the right to watch is gone.
test('a red frame means a video loss in words, too, and a log-in that allows less takes the picture away', async () => {
  const { source } = await openDetails('Front Door');
  const { server } = source;
  // Matches the start of the name only, because the panel's label may go on after the camera's
  // name.
  const panel = page.getByRole('button', { name: /^Front Door/ });
  await expect.element(text('Connected')).toBeVisible();
  const loss = new KZWEB2.StatusCameraItem(source, false, true);
  ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, [loss]));
  await expect.element(text('Video Loss')).toBeVisible();
  await expect.element(panel).toBeVisible();

  // Permissions that grant nothing, followed by a successful log-in, make the application judge
  // the rights anew while the page is open.
  server.setPassthroughGroup(new KZWEB2.UserPermissions(new KZWEB2.LiveUserPermissions()));
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  await expect.element(panel).not.toBeInTheDocument();
  await expect.element(button('Name')).toBeDisabled();
});

// Both pages depend on the same camera, so both have to close once its recorder is disabled. Only
// live may be left in the history, so going back can't lead to either of them.
test.each([
  { title: 'the details', shown: cameraDetails, row: 'Name' },
  { title: 'the display settings', shown: cameraDetailsDisplay, row: 'Position' },
])('$title give way to the page before when the recorder is switched off', async ({ shown, row }) => {
  await openDetails('Front Door');
  ApplicationActions.changePage(shown);
  await expect.element(button(row)).toBeVisible();
  const [depot] = ServerStore.getServers();
  if (depot) ServerActions.disableServer(depot);
  await expect.element(text('The settings of this camera are not available.')).toBeVisible();
  expect(ApplicationStore.getState().pageHistory).toEqual([live]);
});

// Saving a new password logs in again, and the cameras of that recorder leave the list meanwhile.
// Opening the details in that gap must show loading instead of an error, and the camera once the
// log-in is through.
test('the page waits for a recorder that is logged in to anew', async () => {
  const situation: Situation = { recorders: ['northGate'], login: { serverDefaults } };
  const { demo, camera } = await openDetails('Front door', situation);
  await button('Server').click();
  await button('Login').click();
  await page.getByLabelText('Password', { exact: true }).fill(operator.password);
  // Held before saving, so that the gap without cameras lasts until the test has looked at it.
  await demo.hold(urls.login);
  await button('Save').click();
  await expect.poll(() => findCamera('Front door')).toBeUndefined();
  openCameraDetails(camera);
  await expect.element(text('Loading…')).toBeVisible();
  await demo.release(urls.login);
  await expect.element(title('Front door')).toBeVisible();
});

// Hurries through twenty visits while an observer notes each panel on the details page that is
// labelled with another camera than the one just opened. A final look checks that leaving the page
// has closed the streams and subscriptions.
test('no visit shows the camera of the one before, and none leaves a stream or a subscription', async () => {
  const { demo } = await openDetails('Camera 1', { recorders: ['testRoom'] });
  const shown = new Set<string>();
  let name = 'Camera 1';
  // Compares the part of the label before the first comma, since a status may follow the name. It
  // reads the shared name variable, which the loop sets before each visit.
  const watch = () => {
    for (const panel of document.querySelectorAll('[data-page="camera-details"] [data-slot]')) {
      const label = panel.getAttribute('aria-label') ?? '';
      if (label.split(',')[0] !== name) shown.add(`${label} on the page of ${name}`);
    }
  };
  const observer = new MutationObserver(watch);
  // Attributes are watched too, so a panel that is reused and merely relabelled doesn't escape.
  observer.observe(document.body, { subtree: true, childList: true, attributes: true });
  for (let visit = 2; visit < 22; visit += 1) {
    // Visit 2 opens Camera 3, visit 15 Camera 16, and visit 16 starts over with Camera 1. Nothing
    // is awaited between setting the name and opening the page, so the observer's callback can't
    // run in between.
    name = `Camera ${(visit % 16) + 1}`;
    const camera = findCamera(name);
    ApplicationActions.changePage(live);
    if (camera) openCameraDetails(camera);
    await expect.element(title(name)).toBeVisible();
    // The comma or end after the name keeps 'Camera 1' from matching 'Camera 10'.
    const panel = page.getByRole('button', { name: new RegExp(`^${name}(,|$)`) }); // it may tell of motion
    // Every third visit waits for the panel; the others move on once the title shows, which may be
    // before the panel is there.
    if (visit % 3 === 0) await expect.element(panel).toBeVisible();
  }
  observer.disconnect();
  expect([...shown]).toEqual([]);
  ApplicationActions.changePage(PageTypes.configuration);
  // Polled, because closing may take a moment after the page has gone.
  await expect.poll(demo.openStreams).toBe(0);
  await expect.poll(() => StatusStore.getCameraSubscriptions()).toEqual([]);
});
