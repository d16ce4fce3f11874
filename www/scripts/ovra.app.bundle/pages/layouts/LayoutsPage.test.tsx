/*
 * Drives the layouts page in a real browser against the application's own stores, with the phone
 * and the screen size faked where a test needs them. Tests put cameras, a tour or an event into
 * the stores, open the page through openPage, and read the rows from the DOM. A tap on a row is
 * then judged by what PanelStore and its neighbours hold for the live panel group. The stores are
 * shared by all tests, so they are reset before each one.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import ApplicationStore from '../../stores/ApplicationStore';
import { recentCameras } from '../../stores/aggregators/ListSelectionUtils';
import { stateContainer } from '../../stores/container';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { resetAllData } from '../../utils/storage/container';
import { LayoutsPage } from './LayoutsPage';

const id = 'live';
/**
 * The match must be exact, because a search for '2 panels' would otherwise also find '12 panels'.
 */
const row = (name: string) => page.getByRole('button', { name, exact: true });
const getRows = () => [...document.querySelectorAll('[data-row-name]')].map(({ textContent }) => textContent);
/**
 * Gives a list rather than one name, so that a check also fails when no row or more than one is
 * marked.
 */
const getChosen = () =>
  [...document.querySelectorAll('[aria-current]')].map(({ textContent }) => textContent);
const getSlots = () => PanelStore.getCameras(id).map(({ slot }) => slot);

beforeEach(() => {
  ApplicationActions.resetAllData();
  // The filter test ends with 'maps' typed in, which finds no row. If that stayed, openPage would
  // wait in vain for rows in the next test.
  stateContainer.dispatch(resetAllData()); // the filter text
});

/**
 * Without a platform no phone is started, and the page runs as in a plain browser.
 */
type Device = { platform?: 'Android' | 'iOS'; width: number; height: number };

/**
 * The phone and the screen are set up before the render, so that the first drawing already sees
 * them. It returns once rows are there, so callers may read them without waiting.
 */
async function openPage({ platform, width, height }: Device) {
  if (platform) startFakePhone({ device: { platform, model: '', version: '' } });
  fakeScreen(width, height);
  await page.viewport(width, height);
  ApplicationActions.changePage(PageTypes.layouts);
  const { container } = render(<LayoutsPage />);
  container.style.cssText = 'position: fixed; inset: 0';
  await expect.poll(getRows).not.toEqual([]);
}

const phone = ['Scrollable Panels', '1 panel', '2 panels', '4 panels', '6 panels', '9 panels'];
/**
 * The first name stands apart because it is singular.
 */
const grids = ['1 panel', ...[2, 3, 4, 6, 9, 12, 16].map((count) => `${count} panels`)];

// The order of the rows is compared too. The browser has the size of the iPhone, 390 by 844, yet
// expects the grids, so size alone doesn't decide. Both Android devices differ in size only, and
// there it does.
test.each<Device & { name: string; offered: readonly string[] }>([
  { name: 'an iPhone', platform: 'iOS', width: 390, height: 844, offered: ['3 panels', ...phone] },
  { name: 'an Android phone', platform: 'Android', width: 600, height: 900, offered: phone },
  {
    name: 'a tablet',
    platform: 'Android',
    width: 1024,
    height: 768,
    offered: [...grids, 'Scrollable Panels'],
  },
  { name: 'a browser', width: 390, height: 844, offered: [...grids, '25 panels'] },
])('$name offers its layouts, also when it is turned, and marks the one in use', async (device) => {
  await openPage(device);
  expect(getRows()).toEqual(device.offered);
  expect(getChosen()).toEqual(['4 panels']);
  // Swapping the sides turns 390 by 844 into 844 by 390. The faked screen keeps its size.
  await page.viewport(device.height, device.width);
  await expect.poll(getRows).toEqual(device.offered);
  expect(getChosen()).toEqual(['4 panels']);
});

test('the filter finds layouts by what their rows say', async () => {
  await openPage({ platform: 'iOS', width: 390, height: 844 });
  const filter = page.getByLabelText('Filter', { exact: true });
  // Capitals don't matter to the filter. The total of 7 below is '3 panels' and the six names in
  // phone.
  await userEvent.fill(filter, 'SCROLL');
  await expect.poll(getRows).toEqual(['Scrollable Panels']);
  await expect.element(page.getByText('Displaying 1 of 7 layouts.')).toBeVisible();
  await userEvent.fill(filter, 'maps');
  await expect.element(page.getByText('No Available layouts')).toBeVisible();
});

test('a layout that was chosen on an upright phone is seen, and holds whichever way that is turned', async () => {
  const { camera } = listRecorder(addService('http://gate.example'));
  // Slot 2 is left empty between the cameras. With the focus on slot 1 and a running tour, this is
  // a state that the new layout has to clear up.
  PanelActions.setCameras({ id, cameras: [0, 1, 3].map((slot) => ({ slot, camera: camera(slot) })) });
  PanelActions.setFocusCamera({ groupId: id, camera: camera(1), slot: 1 });
  TourActions.setTour({ id, tour: new KZWEB2.Tour('Round'), itemId: 'Round' });
  await openPage({ platform: 'iOS', width: 390, height: 844 });
  await row('3 panels').click();

  // This asks for the very object in the catalogue, so a separate form for an upright page would
  // fail. The slots 0, 1 and 3 have become 0, 1 and 2, and both focus and tour have ended.
  expect(PanelStore.getLayout(id)).toBe(LayoutTypes[2]);
  expect(getSlots()).toEqual([0, 1, 2]);
  expect(PanelStore.getFocusCamera(id)).toBe(undefined);
  expect(TourStore.getActiveTourId(id)).toBe(undefined);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
});

test('the scroll view begins with every camera, also with those that are dark, and none of them counts as used', async () => {
  const { server } = listRecorder(addService('http://gate.example'));
  // The remainder is 0 for the indexes 0 and 6, so these two of the twelve cameras have no video.
  const cameras = Array.from({ length: 12 }, (_, index) =>
    Object.assign(new KZWEB2.Camera(server, index, 0, `Camera ${index}`), { video: index % 6 !== 0 }),
  );
  ServerActions.fetchCamerasSuccess(server, cameras);
  await openPage({ platform: 'iOS', width: 390, height: 844 });
  await row('Scrollable Panels').click();

  expect(PanelStore.getLayout(id)).toBe(ScrollViewLayoutType);
  expect(getSlots()).toEqual(cameras.map((_, slot) => slot));
  // Slot 6 holds the dark Camera 6, which shows that cameras without video are neither skipped nor
  // moved to the end.
  expect(PanelStore.getCameraForSlot(id, 6)?.camera.name).toBe('Camera 6');
  expect(recentCameras()).toEqual([]);
});

test('a layout is marked and chosen for the user’s own view, though an event has come meanwhile', async () => {
  const { camera } = listRecorder(addService('http://gate.example'));
  PanelActions.setCameras({ id, cameras: [0, 1].map((slot) => ({ slot, camera: camera(slot) })) });
  await openPage({ platform: 'iOS', width: 390, height: 844 });
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
  EventMonitoringActions.setRestoreAction();
  // The event brings a camera and a layout of its own, both unlike what the user has arranged.
  const panels = { layout: LayoutTypes[0], cameras: [{ camera: camera(5), slot: 0 }] };
  EventMonitoringActions.showEvent({ event, panels });
  // Gives the page time to take in the event. Without this the check could pass on rows drawn
  // before it came.
  await nextTurn();
  expect(getChosen()).toEqual(['4 panels']);
  await row('3 panels').click();

  expect(PanelStore.getLayout(id)).toBe(LayoutTypes[2]);
  // The user's cameras 0 and 1 stay, Camera 2 fills the third panel, and Camera 5 of the event is
  // not among them.
  expect(PanelStore.getCamerasArray(id).map(({ name }) => name)).toEqual([
    'Camera 0',
    'Camera 1',
    'Camera 2',
  ]);
});
