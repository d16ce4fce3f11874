/*
 * Drives the live panels with fingers, mouse and keys in a browser and checks which cameras they
 * then show. `showPages` connects a recorder, fills the panels and renders the view; `getShown`
 * reads the outcome from the store. Turning takes time, so tests poll for the outcome, and wait
 * for `isTraversing` to become false where the next step needs a view at rest.
 */
import { RendererContextWrapper } from '@brinmoor/renderer';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { clickInPassing, dragWithMouse, finger, middleOf } from '../../../../../test/browser/finger';
import { connectRecorder, listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import FrameActions from '../../actions/FrameActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { Icons } from '../../common/icons/Icons';
import { PageTypes } from '../../libs/PageTypes';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import CameraStore from '../../stores/CameraStore';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { LivePanelView } from './LivePanelView';

const id = 'live';

beforeEach(() => {
  ApplicationActions.resetAllData();
});

/** Six cameras in a layout of four: two pages. The application has put these of them on the panels. */
function showPages(...shown: readonly number[]) {
  // Cameras 0 to 3 make the first page, 4 and 5 the second, which is half empty. A test that
  // passes 4 and 5 therefore starts on the second page.
  const { server, camera } = connectRecorder();
  const cameras = CameraStore.getCameras().map(({ source }) => source as KZWEB2.Camera);
  for (const listed of cameras) listed.video = true;
  PanelActions.fillPanels({ id, cameras: shown.map(camera) });
  const { container } = render(
    <RendererContextWrapper playbackEngines={[]} onSelectSource={() => null}>
      <div style={{ width: 400, height: 300 }}>
        <LivePanelView id={id} onTapHold={() => {}} />
      </div>
    </RendererContextWrapper>,
  );
  return {
    view: container,
    camera,
    logOut: () => ServerActions.performLogout(server, ServerLoginTypes.none),
    listAgain: () => ServerActions.fetchCamerasSuccess(server, cameras),
  };
}

/**
 * Takes the last character of the name, "Camera 4" giving 4, so it works for one digit only and
 * tells nothing of the recorder.
 */
const getShown = () => PanelStore.getCameras(id).map(({ camera }) => Number(camera.name.slice(-1)));

test('one finger or a key turns the page; two fingers turn none, and spoil no later swipe', async () => {
  const { view } = showPages(0, 1, 2, 3);
  const swipe = () => finger.drag(view, { x: -180, y: 10 });
  await swipe();
  await expect.poll(getShown).toEqual([4, 5]);
  await expect.element(page.getByText('2 of 2')).toBeVisible();

  // The first finger goes 30 pixels, then a second one comes down, and the first goes on to 180,
  // as far as in the swipe that has just turned the page. Only the second finger makes the
  // difference.
  const { x, y } = middleOf(view);
  await finger.down({ x, y });
  await finger.move({ x: x - 30, y });
  await finger.down({ x: x - 30, y }, { x: x + 60, y });
  await finger.move({ x: x - 180, y }, { x: x + 60, y });
  await finger.up();
  await expect.poll(PanelStore.isTraversing).toBe(false);
  expect(getShown()).toEqual([4, 5]);

  await swipe();
  await expect.poll(getShown).toEqual([0, 1, 2, 3]);
  await userEvent.keyboard('{PageUp}');
  await expect.poll(getShown).toEqual([4, 5]);
});

test('a mouse that still glides when it is pressed opens the camera there, and turns no page', async () => {
  const { view } = showPages(0, 1, 2, 3);
  const panel = view.querySelector('[data-slot="1"]') as Element;
  await clickInPassing(panel, { x: -14, y: 3 });
  await expect.poll(() => PanelStore.getFocusCamera(id)?.slot).toBe(1);
  expect(getShown()).toEqual([0, 1, 2, 3]);
});

test('a mouse that catches a gliding page beside its panels selects nothing there, or the next swipe would drag that', async () => {
  const { view } = showPages(0, 1, 2, 3);
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown' }));
  // Holds the page in the middle of its way, so that the mouse meets the space beside the panels
  // however fast the browser is.
  for (const glide of document.getAnimations()) glide.pause();
  await dragWithMouse(view, { x: 150, y: 0 });
  expect(view.contains(getSelection()?.anchorNode ?? null)).toBe(false);
});

test('the neighbour that comes into sight follows the finger from one side to the other', async () => {
  const { view } = showPages(0, 1, 2, 3);
  // The neighbour is the inert element: `100%` puts it on the right while the finger is left of
  // its start, `-100%` on the left when the finger has passed to the other side. At rest there is
  // none.
  const getPlaces = () => [...view.querySelectorAll<HTMLElement>('[inert]')].map(({ style }) => style.left);
  const { x, y } = middleOf(view);
  await finger.down({ x, y });
  await finger.move({ x: x - 60, y });
  await expect.poll(getPlaces).toEqual(['100%']);
  await finger.move({ x: x + 60, y });
  await expect.poll(getPlaces).toEqual(['-100%']);
  await finger.up();
  await expect.poll(getPlaces).toEqual([]);
});

/** Gives a panel a picture that bears its camera's name wherever it is moved. */
function showPicture(slot: number) {
  const item = PanelStore.getCameraForSlot(id, slot)?.camera as Camera;
  // Leaves text instead of an image, so the `textContent` of a box tells whose picture lies in it.
  const moveTo = (box: HTMLElement) => box.append(`Picture of ${item.name}`);
  FrameActions.setFrame({
    id,
    slot,
    item,
    frame: { width: 8, height: 8, drawOn() {}, moveTo },
    time: new Date(),
  });
}

/** Turns the page by a key, and tells what the panels of the one that goes still show: a free one has its plus. */
function turnAway(view: Element) {
  // `dispatchEvent` runs the listeners before it returns, so the page that goes can be read at
  // once, while it is still there.
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown' }));
  return [...(view.querySelector('[inert]')?.children ?? [])].map(({ textContent }) => textContent);
}

test('each page that a key sends away takes its own pictures along, also before the last one has come to rest', async () => {
  const { view } = showPages(0, 1, 2, 3);
  showPicture(0);
  expect(turnAway(view)).toEqual(['Picture of Camera 0', '', '', '']);
  await expect.poll(() => view.querySelector('[role="status"]')?.textContent).toBe('2 of 2');
  // Panel 0 now belongs to camera 4. Cameras 4 and 5 fill two panels, so the other two are free
  // and show their plus.
  showPicture(0);
  expect(turnAway(view)).toEqual(['Picture of Camera 4', '', Icons.add, Icons.add]);
});

test('the page that comes keeps the pictures of cameras that both have, also that of a straightened fisheye', () => {
  const { view, camera } = showPages(0, 1, 5, 4);
  const source = camera(4).source as KZWEB2.Camera;
  // Has an id of its own, so that only `sourceCamera` ties it to camera 4.
  const straightened = Object.assign(source.cloneCamera(), { id: 'view', sourceCamera: source });
  PanelActions.setCamera({ id, slot: 3, camera: new Camera(straightened) });
  for (const slot of [0, 2, 3]) showPicture(slot);
  // Panels 2 and 3 have given up the pictures of 5 and 4, which the next page shows too. Camera 0
  // is not on it and keeps its own; panel 1 never had one.
  expect(turnAway(view)).toEqual(['Picture of Camera 0', '', '', '']);
});

test('a swipe leads from an event back to the user’s own view, as it was', async () => {
  const { view } = showPages(0, 1, 2, 3);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink());
  const camera = PanelStore.getCamerasArray(id)[2] as Camera;
  EventMonitoringActions.showEvent({
    event,
    panels: { layout: LayoutTypes[0], cameras: [{ camera, slot: 0 }] },
  });
  // The event takes over with camera 2 alone. The first swipe only undoes this; it takes another
  // to get on to 4 and 5.
  expect(getShown()).toEqual([2]);
  await finger.drag(view, { x: -180, y: 10 });
  await expect.poll(getShown).toEqual([0, 1, 2, 3]);
  await expect.poll(PanelStore.isTraversing).toBe(false);
  await finger.drag(view, { x: -180, y: 10 });
  await expect.poll(getShown).toEqual([4, 5]);
});

test('a key turns no page while the layouts lie over it', () => {
  showPages(0, 1, 2, 3);
  // `dispatchEvent` returns false when a listener has prevented the default, which works with a
  // `cancelable` event only. So true here means that the key was taken.
  const turnsPage = () =>
    !window.dispatchEvent(new KeyboardEvent('keydown', { key: 'PageDown', cancelable: true }));
  ApplicationActions.changePage(PageTypes.layouts);
  expect([turnsPage(), getShown()]).toEqual([false, [0, 1, 2, 3]]);
  ApplicationActions.changePage(PageTypes.live);
  expect([turnsPage(), getShown()]).toEqual([true, [4, 5]]);
});

test('in another layout, the pages go on from the cameras that are shown', async () => {
  showPages(0, 1, 2, 3);
  await userEvent.keyboard('{PageDown}');
  await expect.poll(getShown).toEqual([4, 5]);
  // One camera to a page makes six pages, and camera 4, the first one shown, stands on the fifth.
  PanelActions.setLayout({ id, layout: LayoutTypes[0] });
  await expect.element(page.getByText('5 of 6')).toBeInTheDocument();
  await userEvent.keyboard('{PageDown}');
  await expect.poll(getShown).toEqual([5]);
});

test('no camera is passed over when another recorder comes or goes while pages are turned', async () => {
  const other = listRecorder(addService('http://yard.example')); // it stands before the one of `showPages`
  const cameras = [0, 1, 2, 3, 4, 5].map((index) => other.camera(index).source as KZWEB2.Camera);
  ServerActions.performLogout(other.server, ServerLoginTypes.none);
  showPages(0, 1, 2, 3);
  await userEvent.keyboard('{PageDown}');
  await expect.poll(getShown).toEqual([4, 5]);

  // Twelve cameras now make three pages, the other recorder's first. Camera 4 is at index 6 + 4 =
  // 10, on the third page, which holds indexes 8 to 11. After it comes the first page with 0 to 3
  // of the other recorder; going back gives 2 to 5 of this one.
  ServerActions.fetchCamerasSuccess(other.server, cameras);
  await expect.element(page.getByText('3 of 3')).toBeInTheDocument();
  await userEvent.keyboard('{PageDown}');
  await expect.poll(getShown).toEqual([0, 1, 2, 3]);
  await userEvent.keyboard('{PageUp}');
  await expect.poll(getShown).toEqual([2, 3, 4, 5]);

  // Six are left, and the panels begin with camera 2, on the first page of two. Going back leads
  // to the start of that same page; a jump to the last would pass over 0 and 1.
  ServerActions.performLogout(other.server, ServerLoginTypes.none);
  await expect.element(page.getByText('1 of 2')).toBeInTheDocument();
  await userEvent.keyboard('{PageUp}');
  await expect.poll(getShown).toEqual([0, 1, 2, 3]);
});

test('what the user has arranged stands in front of the first page, and an empty page is none', async () => {
  const { view } = showPages(0, 1, 2, 3);
  PanelActions.setCamera({ id, camera: PanelStore.getCamerasArray(id)[3], slot: 0 });
  // Camera 3 is now shown twice. This arrangement counts as a page before the two regular ones, so
  // the third swipe comes round to it again.
  const own = [3, 1, 2, 3];
  await expect.element(page.getByText('1 of 3')).toBeInTheDocument();
  for (const shown of [[0, 1, 2, 3], [4, 5], own]) {
    await finger.drag(view, { x: -180, y: 10 });
    await expect.poll(getShown).toEqual(shown);
    await expect.poll(PanelStore.isTraversing).toBe(false);
  }
  await userEvent.keyboard('{PageUp}');
  await expect.poll(getShown).toEqual([4, 5]);

  PanelActions.restoreArrangement();
  PanelActions.clearPanelGroup(id);
  // With the panels cleared no count is shown, although the recorder still lists its six cameras.
  await expect.element(page.getByText(/ of /)).not.toBeInTheDocument();
});

test('the page that the user has left is found again when its recorder comes late, whatever the finger does meanwhile', async () => {
  const { view, logOut, listAgain } = showPages(4, 5);
  logOut();
  expect(getShown()).toEqual([]);
  // No camera is left to turn to, yet the gesture must not make the view forget its page.
  await finger.drag(view, { x: -180, y: 10 });
  await expect.poll(PanelStore.isTraversing).toBe(false);
  listAgain();
  await expect.poll(getShown).toEqual([4, 5]);
  await expect.element(page.getByText('2 of 2')).toBeInTheDocument();
});

test('a swipe ends with the finger, also when the panel under it has lost its camera on the way', async () => {
  const { view } = showPages(0, 1, 2, 3);
  const { x, y } = middleOf(view);
  // This point, right of the middle and above it, lies on panel 1, whose button then vanishes
  // under the finger.
  await finger.down({ x: x + 90, y: y - 50 });
  await finger.move({ x: x + 60, y: y - 50 });
  await expect.poll(PanelStore.isTraversing).toBe(true);
  PanelActions.clearPanelGroup(id);
  await expect.poll(() => page.getByRole('button', { name: 'Camera 1' }).query()).toBe(null);
  await finger.move({ x: x - 90, y: y - 50 });
  await finger.up();
  await expect.poll(getShown).toEqual([0, 1, 2, 3]);
  await expect.poll(PanelStore.isTraversing).toBe(false);
});
