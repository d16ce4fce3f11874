/*
 * Drives the view editor within the running application, against a demo site whose answers can be
 * held back or made to fail. Each test begins with openViews and mostly taps what a user would
 * tap. Actions are called directly to prepare a view or to change something in the middle of a
 * save. What came of it is read from the stores. Several tests hold the question of where a
 * digital-PTZ view looks, since saving waits for that answer and everything of interest happens
 * meanwhile.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { audioIds } from '../../../../../demo/site/depot/audioAndTriggers';
import { cameraIds } from '../../../../../demo/site/depot/cameras';
import type { RecorderName } from '../../../../../demo/steering';
import { answerOf } from '../../../../../test/browser/answerOf';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { serverNamed } from '../../../../../test/browser/knownRecorders';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { openEntry } from '../../navigationdrawer/openEntry';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import StartupStore from '../../stores/StartupStore';
import TourStore from '../../stores/TourStore';
import ViewStore from '../../stores/ViewStore';
import type { ClientView } from '../../types/ClientView';
import { getServerKey } from '../../types/StoreUtils';

/* The editor within the whole application, from the list of views and back. */

const { urls } = KZWEB2;
const { panorama } = KZWEB2.digitalPtzTypes;

/**
 * The exact match matters: "Edit" would otherwise find "Edit View" too.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name, exact: true });
const panel = (slot: number) => document.querySelector(`[data-slot="${slot}"]`) as Element;
const nameField = page.getByRole('textbox', { name: 'Name' });
const getPage = () => ApplicationStore.getCurrentPageInfo().pageId;
/**
 * Whether a message offers to go back to changes that were not saved. Its button has the same text
 * as the title of the editor, so the snackbars are asked and not the page.
 */
const isOffered = () =>
  ApplicationStore.getState().snackbars.some(({ button }) => button?.text === 'Edit View');
const getNames = () => ViewStore.getClientViews().map(({ name }) => name);
/**
 * Slots count from 0 here, so "3: Reception" is the fourth panel, while the rows of the page count
 * from 1.
 */
const getShown = (id: string) =>
  PanelStore.getCameras(id).map(({ slot, camera }) => `${slot}: ${camera.name}`);

/** An upright phone on the list of views, connected to the depot and to others. */
async function openViews(...others: readonly RecorderName[]) {
  await page.viewport(390, 844);
  startFakePhone();
  const demo = await startDemo({ recorders: ['depot', ...others], anyOrigin: true });
  const application = await startApplication({
    ...withServices({ url: demo.url, serverDefaults: { ...serverDefaults, useCredentials: false } }),
    application: { newAppDialogDismissed: true },
  });
  // The recorders have to be through their start first: with one other recorder this waits for
  // two.
  await expect.poll(StartupStore.getCompletedServers).toHaveLength(1 + others.length);
  ApplicationActions.changePage('live');
  ApplicationActions.changePage('views');
  return { ...application, demo, depot: serverNamed('Harbour Depot') };
}

/** Two cameras of a recorder in four panels. */
const createView = (recorder: KZWEB2.Server) => ({
  name: 'Inside',
  size: 4,
  items: [cameraIds.reception, cameraIds.canteen].map((item, index) => ({
    index,
    serverKey: getServerKey(recorder),
    item,
    type: 1,
  })),
});

test('a view is composed, shown live, found again, changed under another name, and deleted', async () => {
  const { restart } = await openViews();
  await button('Add View').click();
  await expect.element(title('Add View')).toBeVisible();
  await expect.element(button('Save View')).toBeDisabled();
  await button('Edit').first().click();
  await button('4 panels').click();
  expect(PanelStore.getLayout('editView')).toBe(LayoutTypes[3]); // in no form for an upright page
  // The third of four empty panels, which is slot 2. Tapping it selects the slot that the next
  // camera goes to.
  await button('Empty panel').nth(2).click();
  await button('Reception').click();
  // The camera has to be in its panel before a finger can drag it.
  await expect.element(button('Move Reception')).toBeInTheDocument();
  // Slots 2 and 3 lie side by side in the lower row, so the way from middle to middle is level.
  await finger.drag(panel(2), { x: middleOf(panel(3)).x - middleOf(panel(2)).x, y: 0 }); // as quick as a swipe
  expect(getShown('editView')).toEqual(['3: Reception']);
  // A quick move to the right must count as dragging the camera, and not open the navigation
  // drawer as well.
  expect(ApplicationStore.getNavigationDrawerState()).toBe(false);
  await finger.hold(panel(3), panel(0));
  expect(getShown('editView')).toEqual(['0: Reception']);
  await nameField.fill('Mine');
  await button('Save View').click();
  await expect.poll(getPage).toBe('live');
  expect(getShown('live')).toEqual(['0: Reception']);

  // From here on the view can only come from what was kept on the device.
  await restart();
  // Without the cameras of the recorder, the panel could not show Reception to be tapped below.
  await expect.poll(() => CameraStore.getCameras()).not.toEqual([]);
  expect(getNames()).toEqual(['Mine']);
  ApplicationActions.changePage('views');
  await button('Edit').click();
  await expect.element(title('Edit View')).toBeVisible();
  await button('Reception').click();
  // This label counts from 1, so it means the camera in slot 0.
  await button('Remove camera from slot 1').click();
  await nameField.fill('Empty');
  const [tour] = TourStore.getTours();
  // A tour runs on the live page, to see whether saving a view without cameras disturbs it. It
  // must not, as there is nothing to show in its place.
  TourActions.setTour({ id: 'live', tour });
  await button('Save View').click();
  await expect.poll(getPage).toBe('live');
  expect(TourStore.getActiveTour('live')).toBe(tour);
  // A save under another name adds a view and leaves the old one: "Mine" still has its camera, and
  // "Empty" has none.
  expect(ViewStore.getClientViews().map(({ items }) => items.length)).toEqual([1, 0]);

  ApplicationActions.changePage('views');
  await button('Edit').first().click();
  // "Mine" is open and gets the name of another view, so saving asks first. After "No" the editor
  // stays open and "Empty" still has no cameras.
  await nameField.fill('Empty');
  await button('Save View').click();
  await button('No').click();
  expect([getPage(), ViewStore.getClientView('Empty')?.items]).toEqual(['editView', []]);
  // Deleting goes by the name that the view was saved under. "Mine" goes, though the field reads
  // "Empty".
  await button('Delete View').click();
  await button('Yes').click();
  expect([getPage(), getNames()]).toEqual(['views', ['Empty']]);
});

test('a view is saved also for who leaves meanwhile, and no digital-PTZ view outlives the editing', async () => {
  const { demo, depot } = await openViews();
  // The kinds of digital-PTZ views that are open at the recorder now. An empty list means that the
  // editor has left none behind.
  const openKinds = async () => (await demo.openViews(depot.id)).map(({ kind }) => kind);
  const canteen = {
    index: 0,
    serverKey: getServerKey(depot),
    item: cameraIds.canteen,
    type: 1,
    digitalPtz: { type: panorama, top: 0, left: 0, width: 400, height: 200 },
  };
  const view = { name: 'Canteen', size: 1, items: [canteen] };
  ViewActions.updateClientView(view);
  await button('Edit').click();
  await expect.poll(openKinds).toEqual([panorama]);
  // The recorder may have opened the view before the panel knows of it, so both are waited for.
  await expect
    .poll(() => PanelStore.getCameraForSlot('editView', 0)?.camera.getDigitalPtzType())
    .toBe(panorama);

  const positions = { path: urls.digitalPtz, method: 'GET' };
  // The recorder refuses to say where the view looks. As the user is still on the page, nothing is
  // saved and a message tells them so.
  await demo.answer(positions, { status: 500 });
  await button('Save View').click();
  await expect.element(page.getByText('The view could not be saved.')).toBeVisible();
  expect(getPage()).toBe('editView');
  expect(getNames()).toEqual(['Canteen']);
  await demo.release(positions);

  // Forgets what was asked up to here, so that the count below is that of the next save alone.
  await demo.forgetRequests();
  await demo.hold(urls.digitalPtz);
  await nameField.fill('Late');
  await button('Save View').click();
  // The second tap comes while the first save is waiting and must be ignored. That is why only one
  // question is counted below.
  await button('Save View').click();
  await button('Back').click();
  await expect.poll(() => demo.requests(urls.digitalPtz)).not.toEqual([]);
  // The panels are emptied on leaving, though the save has not ended. It has to work with the
  // content it took before.
  expect(getShown('editView')).toEqual([]);
  await demo.release(urls.digitalPtz);
  await expect.poll(openKinds).toEqual([]);
  const questions = (await demo.requests(urls.digitalPtz)).filter(({ method }) => method === 'GET');
  expect(questions).toHaveLength(1);
  await expect.poll(getNames).toEqual(['Canteen', 'Late']);
  // The save ends in the background: the user stays on the list, and is not told of unsaved
  // changes.
  expect([getPage(), isOffered()]).toEqual(['views', false]);
  const getPart = (name: string) => ViewStore.getClientView(name)?.items[0]?.digitalPtz;
  expect(getPart('Late')).toMatchObject({ type: panorama, width: 400 });

  await button('Edit').first().click();
  await expect.poll(openKinds).toEqual([panorama]);
  // Only the questions are held this time, so that the view can be closed while the save still
  // waits for its answer.
  await demo.hold(positions);
  await nameField.fill('Overtaken');
  await button('Save View').click();
  await button('Back').click();
  await button('Add View').click();
  // A new view is being named while the old save is pending. That one must use the name from when
  // its page was left, "Overtaken", and not "Another".
  await nameField.fill('Another');
  await expect.poll(openKinds).toEqual([]); // before it could tell where it looks
  await demo.release(positions);
  // No answer could be had from a view that has ended, so the position that was last known is
  // saved.
  await expect.poll(() => getPart('Overtaken')).toMatchObject({ type: panorama, width: 400 });
  expect([getPage(), getNames()]).toEqual(['editView', ['Canteen', 'Late', 'Overtaken']]);
});

test('a view is saved as it is once the recorder has answered, and not at all when it was deleted by then', async () => {
  const { demo, depot } = await openViews();
  const serverKey = getServerKey(depot);
  const digitalPtz = { type: panorama, top: 0, left: 0, width: 400, height: 200 };
  const canteen = { index: 0, serverKey, item: cameraIds.canteen, type: 1, digitalPtz };
  const reception = { index: 1, serverKey, item: cameraIds.reception, type: 1 };
  ViewActions.updateClientView({ name: 'Inside', size: 4, items: [canteen, reception] });
  const positions = { path: urls.digitalPtz, method: 'GET' };
  const getCanteen = (id: string) => PanelStore.getCameraForSlot(id, 0)?.camera;
  const edit = async () => {
    await button('Edit').click();
    await expect.poll(() => getCanteen('editView')?.getDigitalPtzType()).toBe(panorama);
  };
  // Comes back while the save still waits for the recorder, so that the caller can change
  // something in between.
  const saveSlowly = async () => {
    await edit();
    await demo.hold(positions);
    await button('Save View').click();
  };

  await edit();
  await demo.forgetRequests();
  await demo.seizeOne(positions);
  await button('Save View').click();
  await expect.poll(() => demo.requests(urls.digitalPtz)).toHaveLength(1);
  const steered = getCanteen('editView')?.source as KZWEB2.Camera;
  // The picture moves from left 0 to left 100 while the save waits. Saving compares the panels
  // before and after the answer, finds a difference and reads again, so that 100 is what is kept.
  await answerOf((callback) => steered.setDigitalPtzRectangle(callback, 100, 50, 200, 100));
  await demo.release(positions);
  await expect.poll(getPage).toBe('live');
  expect(ViewStore.getClientView('Inside')?.items[0]?.digitalPtz).toMatchObject({ left: 100 });

  ApplicationActions.changePage('views');
  await saveSlowly();
  // The second camera goes while the save waits. What is saved has to match the panels as they are
  // then, with index 0 alone.
  PanelActions.deleteCamera({ id: 'editView', slot: 1 });
  await demo.release(positions);
  await expect.poll(getPage).toBe('live');
  expect(ViewStore.getClientView('Inside')?.items.map(({ index }) => index)).toEqual([0]);

  ApplicationActions.changePage('views');
  await saveSlowly();
  // The view was kept when the save began and is gone when the answer comes. Saving it then would
  // bring back what the user has just deleted.
  await button('Delete View').click();
  await button('Yes').click();
  await demo.release(positions);
  const view = getCanteen('live')?.source as KZWEB2.Camera;
  // That nothing happens can't be polled for. A later question to the same recorder shows that the
  // earlier one has been answered, and one more turn lets the save finish.
  await answerOf((callback) => view.getDigitalPtzRectangle(callback)); // it comes after the one for the save
  await nextTurn();
  expect(getNames()).toEqual([]);
});

test('whoever leaves the editor hears that nothing was saved, and finds the view as it was, but not after a save', async () => {
  const { depot } = await openViews();
  // A locator looks anew each time it is used, so this one finds the button of whichever message
  // is there.
  const offer = button('Edit View');
  const digitalPtz = { type: panorama, top: 0, left: 0, width: 400, height: 200 };
  const [reception, canteen] = createView(depot).items;
  const view = { ...createView(depot), items: [reception, { ...canteen, digitalPtz }] } as ClientView;
  ViewActions.updateClientView(view);
  await button('Edit').click();
  // Neither a kept view nor a new one that was opened and left untouched may lead to an offer.
  await button('Back').click();
  await button('Add View').click();
  await button('Back').click();
  await nextTurn();
  expect(isOffered()).toBe(false); // nothing was changed

  await button('Edit').click();
  await nameField.fill('Outside');
  PanelActions.deleteCamera({ id: 'editView', slot: 0 });
  // Three ways out of the editor: its own button, the navigation drawer, and a page change from
  // one of the pages that belong to it.
  const ways: readonly (() => unknown)[] = [
    () => button('Back').click(),
    () => openEntry({ page: 'doors', name: 'Doors' }),
    () => {
      ApplicationActions.changePage('editViewCameraSelect');
      ApplicationActions.changePage('live'); // as a notification does
    },
  ];
  // Taking the offer brings back the unsaved state, so each round starts with the same changes:
  // the name "Outside", and slot 0 empty. The offer itself has to be gone by then.
  for (const leave of ways) {
    await leave();
    await expect.element(page.getByText('Your changes were not saved.')).toBeVisible();
    expect(getShown('editView')).toEqual([]);
    await offer.click();
    await expect.element(nameField).toHaveValue('Outside');
    await expect.poll(() => getShown('editView')).toEqual(['1: Canteen']);
    expect(isOffered()).toBe(false);
  }
  // Coming and going three times has saved nothing: only the view from the start is there.
  expect(getNames()).toEqual(['Inside']);
  await expect
    .poll(() => PanelStore.getCameraForSlot('editView', 1)?.camera.getDigitalPtzType())
    .toBe(panorama);

  await button('Back').click();
  ApplicationActions.changePage('views');
  await button('Add View').click();
  // The offer for "Outside" is still open. Taking it leaves "Yard" unsaved, which is then offered
  // itself, so the two take turns with each tap.
  await nameField.fill('Yard');
  await offer.click(); // the view that is open now is offered in its turn
  await expect.element(nameField).toHaveValue('Outside');
  await offer.click();
  await expect.element(nameField).toHaveValue('Yard');
  await offer.click();
  await expect.element(nameField).toHaveValue('Outside');
  await expect.poll(isOffered).toBe(true);
  // The offer for "Yard" is cleared away, or it would be mistaken below for one that the save had
  // caused.
  for (const { id } of ApplicationStore.getState().snackbars) ApplicationActions.deleteSnackbar(id);

  await button('Save View').click();
  await expect.poll(getPage).toBe('live');
  await nextTurn();
  expect([isOffered(), getNames()]).toEqual([false, ['Inside', 'Outside']]);

  ApplicationActions.changePage('views');
  await button('Edit').first().click();
  // Makes a change that would be offered on leaving, had the view not been deleted.
  PanelActions.deleteCamera({ id: 'editView', slot: 0 });
  await button('Delete View').click();
  await button('Yes').click();
  await nextTurn();
  expect([isOffered(), getNames()]).toEqual([false, ['Outside']]);
});

test('"Reset" gives back the name, the layout and the cameras that the view had', async () => {
  const { depot } = await openViews();
  ViewActions.updateClientView(createView(depot));
  await button('Edit').click();
  await nameField.fill('Outside');
  // The first "Edit" is that of the layout, whose row comes before the one for the sound.
  await button('Edit').first().click();
  await button('1 panel').click();
  await button('Camera List').click();
  // One panel is left and no sound is awaited, so there is a single "Remove".
  await button('Remove').click();
  await expect.poll(() => getShown('editView')).toEqual([]);

  await button('Reset').click();
  // The four panels are back, and with them the camera that had no place in a layout of one.
  expect(PanelStore.getLayout('editView')).toBe(LayoutTypes[3]);
  expect(getShown('editView')).toEqual(['0: Reception', '1: Canteen']);
  await expect.element(nameField).toHaveValue('Inside');
});

test('what a recorder has that is switched off can be removed, and else comes back with it', async () => {
  const { depot } = await openViews('campus');
  const input = { serverKey: getServerKey(depot), item: audioIds.yard };
  const view = { ...createView(depot), audio: { input } };
  ViewActions.updateClientView(view);
  ServerActions.disableServer(depot);
  await button('Edit').click();
  await button('Camera List').click();
  // The third of these texts: the sound has one and the two cameras have one each, so all three
  // rows are awaited.
  await expect.element(page.getByText('Not available', { exact: true }).nth(2)).toBeVisible();
  // The first "Remove" belongs to the sound, the second to the camera in slot 0.
  await button('Remove').nth(1).click();
  await button('Save View').click();
  // What was not removed is kept whole though its recorder is off: the sound, and the camera at
  // index 1.
  await expect.poll(() => ViewStore.getClientViews()).toEqual([{ ...view, items: view.items.slice(1) }]);

  ApplicationActions.changePage('views');
  await button('Edit').click();
  // The editor is open while the recorder comes back. The awaited camera and sound must fill in
  // without the page being opened again.
  ServerActions.enableServer(depot);
  await expect.poll(() => getShown('editView')).toEqual(['1: Canteen']);
  await expect.poll(() => PanelStore.getAudioInput('editView')?.name).toBe('Yard Microphone');
});
