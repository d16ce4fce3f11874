/*
 * Drags panels of the live page by finger and by keys, in the whole application with a demo
 * recorder. Each test begins with editPanels, which leaves cameras 1 to 4 in slots 0 to 3. The
 * outcome is read from the stores as a list of camera numbers by slot, and the toolbar's buttons
 * tell when a drag has begun or ended.
 */
import { PlaybackState } from '@brinmoor/renderer';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { startDemo } from '../../../../../test/browser/demo';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { finger, middleOf } from '../../../../../test/browser/finger';
import { serverDefaults } from '../../../../../test/browser/operator';
import { startApplication, withServices } from '../../../../../test/browser/startApplication';
import * as KZWEB2 from '../../../api-v2';
import PanelActions from '../../actions/PanelActions';
import TourActions from '../../actions/TourActions';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';

const id = 'live';
const ROI = { left: 0, top: 0, width: 5000, height: 5000 };

/** The live page with four numbered cameras, the first one zoomed, whose panels can be dragged. */
async function editPanels() {
  await page.viewport(800, 600);
  startFakePhone();
  const demo = await startDemo({ recorders: ['testRoom'], anyOrigin: true });
  const OPEN = { ...serverDefaults, useCredentials: false };
  const { container } = await startApplication(withServices({ url: demo.url, serverDefaults: OPEN }));
  container.style.bottom = '100px'; // room where nothing takes a panel
  await expect.poll(getStates).toEqual([0, 1, 2, 3].map(() => PlaybackState.ok));
  PanelActions.setPanelRoi({ id, slot: 0, roi: ROI });
  PanelActions.setEnableDnD(true);
  await expect.element(handleOf('Camera 1')).toBeInTheDocument();
  return demo;
}

const getStates = () => [0, 1, 2, 3].map((slot) => PanelStore.getPlaybackState(id, slot));
const handleOf = (camera: string) => page.getByRole('button', { name: `Move ${camera}` });
const panel = (slot: number) => document.querySelector(`[data-slot="${slot}"]`) as Element;
/**
 * The canvas itself and not a copy, so comparing it before and after a drag tells whether the
 * player was kept or made anew.
 */
const playerOf = (slot: number) => panel(slot).closest('[style]')?.querySelector('canvas');
/** The numbers of the cameras, by slot. */
const getShown = () =>
  [0, 1, 2, 3].map((slot) => Number(PanelStore.getCameraForSlot(id, slot)?.camera.name.slice(-1) ?? 0));
const toPlaceOf = (from: number, to: number) => {
  const [start, end] = [middleOf(panel(from)), middleOf(panel(to))];
  return { x: end.x - start.x, y: end.y - start.y };
};

/**
 * It is there only during a drag, so its appearance shows that a panel has been picked up. It is
 * also a drop target, which empties the slot of the panel dropped on it.
 */
const clear = page.getByRole('button', { name: 'Clear', exact: true });

/** At once, since a finger that rests opens the menu. */
async function pickUp(element: Element) {
  const { x, y } = middleOf(element);
  // The finger stays down afterwards; the caller has to move and lift it.
  await finger.slide({ x, y }, { x: x + 20, y });
  await expect.element(clear).toBeVisible();
}

test('two panels change places with their zoom, and no stream begins anew', async () => {
  const demo = await editPanels();
  const players = [0, 1, 2, 3].map(playerOf);
  // Forgets the requests of the start, so that the check for video requests below sees only what
  // the drags cause.
  await demo.forgetRequests();

  await finger.drag(panel(0), toPlaceOf(0, 3));
  await expect.poll(getShown).toEqual([4, 2, 3, 1]);
  expect(PanelStore.getRoiForSlot(id, 3)).toEqual(ROI);
  expect(PanelStore.getRoiForSlot(id, 0)).toBeUndefined();
  // The canvases of slots 0 and 3 have changed places as the cameras did, and the other two have
  // stayed.
  expect([0, 1, 2, 3].map(playerOf)).toEqual([players[3], players[1], players[2], players[0]]);
  await expect.poll(getStates).toEqual([0, 1, 2, 3].map(() => PlaybackState.ok));

  await pickUp(panel(0));
  await finger.move(middleOf(clear.element()));
  await finger.up();
  await expect.poll(getShown).toEqual([0, 2, 3, 1]);

  // Slot 0 is empty by now. A swap needs a camera in just one of the two slots, so camera 2 moves
  // over and leaves slot 1 empty.
  await finger.drag(panel(1), toPlaceOf(1, 0));
  await expect.poll(getShown).toEqual([2, 0, 3, 1]);
  expect(await demo.requests('video.web')).toEqual([]);
  // Camera 4 was cleared, so its stream has to close, while the others keep exactly one each.
  await expect.poll(() => demo.openStreamsByCamera(20)).toEqual({ 1: 1, 2: 1, 3: 1 });
});

test('a drag that ends nowhere opens the menu, one that is cancelled or comes back does nothing', async () => {
  await editPanels();
  const isMenuOpen = () => ApplicationStore.getContextMenuDisplay();
  const cancellations = [
    () => userEvent.keyboard('{Escape}'),
    () => void document.dispatchEvent(new Event('backbutton')),
    () => finger.down(middleOf(panel(3)), middleOf(panel(1))),
    () => void window.dispatchEvent(new Event('resize')),
  ];
  for (const cancel of cancellations) {
    await pickUp(panel(0));
    // Letting go here would swap cameras 1 and 4, so an unchanged order at the end shows that each
    // drag was really cancelled.
    await finger.move(middleOf(panel(3)));
    await cancel();
    await expect.element(page.getByRole('button', { name: 'Done' })).toBeVisible();
    // The sensor has stopped following by now, so lifting the finger drops nothing.
    await finger.up();
  }
  // Ends 50 pixels from the middle, still over its own panel. That panel takes the drop and
  // ignores it, so no menu opens either.
  await finger.drag(panel(0), { x: 50, y: 50 });
  expect([getShown(), isMenuOpen()]).toEqual([[1, 2, 3, 4], false]);

  // Ends at a height of 550 in a window of 600, within the 100 pixels that editPanels keeps free
  // below.
  await finger.drag(panel(0), { x: 0, y: 550 - middleOf(panel(0)).y });
  await expect.poll(isMenuOpen).toBe(true);
  expect([getShown(), PanelStore.getSelectedPanelSlot(id)]).toEqual([[1, 2, 3, 4], 0]);
});

test('an empty panel ends no tour, wherever it is dropped', async () => {
  await editPanels();
  for (const slot of [0, 1]) PanelActions.deleteCamera({ id, slot });
  TourActions.setTour({ id, tour: new KZWEB2.Tour('Rounds') });
  const drop = async (slot: number, findTarget: () => Element) => {
    // The target is looked up only after the pick-up, since the Clear button does not exist
    // before.
    await pickUp(panel(slot));
    await finger.move(middleOf(findTarget()));
    await finger.up();
    await expect.element(clear).not.toBeInTheDocument();
  };
  // With both slots empty, onDrop returns before it would remove the tour.
  await drop(0, () => panel(1));
  await drop(0, () => clear.element());
  expect(TourStore.getActiveTourId(id)).toBeDefined();
  // Slot 2 still holds camera 3, and clearing a real camera does end the tour.
  await drop(2, () => clear.element());
  await expect.poll(() => [getShown(), TourStore.getActiveTourId(id)]).toEqual([[0, 0, 0, 4], undefined]);
});

test('keys move a panel from place to place, and the focus goes along', async () => {
  await editPanels();
  (handleOf('Camera 1').element() as HTMLElement).focus();
  await userEvent.keyboard(' ');
  await expect.element(clear).toBeVisible();
  // Goes from slot 0 over slot 1 to slot 3. Only the place where Space drops it counts: a swap at
  // each step would give [2, 4, 3, 1].
  await userEvent.keyboard('{ArrowRight}{ArrowDown} ');
  await expect.poll(getShown).toEqual([4, 2, 3, 1]);
  await expect.element(handleOf('Camera 1')).toHaveFocus();
});

test('a drag ends with the finger, also when its panel has lost the camera on the way', async () => {
  await editPanels();
  await pickUp(panel(0));
  PanelActions.deleteCamera({ id, slot: 0 });
  await expect.element(handleOf('Camera 1')).not.toBeInTheDocument();
  await finger.move(middleOf(panel(3)));
  await finger.up();
  await expect.element(page.getByRole('button', { name: 'Done' })).toBeVisible();
  // Nothing was swapped, or camera 4 would now be in slot 0.
  expect(getShown()).toEqual([0, 2, 3, 4]);
});
