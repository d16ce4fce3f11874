/*
 * Renders the tool bar of a focused panel in a real browser and checks what its buttons do to the
 * stores and to a fake phone. Each test lists recorders with chosen rights, puts a camera into
 * slot 0 of the group `live` through the actions, and then draws the bar for that slot. Results
 * are polled, because effects, pictures and sharing finish some time after the tap or drawing that
 * set them off.
 */
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import FrameActions from '../../actions/FrameActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ApplicationStore from '../../stores/ApplicationStore';
import PanelStore from '../../stores/PanelStore';
import type { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { FocusToolbar } from './FocusToolbar';

beforeEach(forgetRun);

const { base, ptz, saveImage } = KZWEB2.userPermissions.livePermissions;

/** A recorder that is behind a web service of its own, with mechanical cameras and these rights. */
function listYard(url: string, ...rights: number[]) {
  // The recorder's user group is replaced as a whole, so `base` is added here and a test names
  // only the rights that it is about.
  const { server, camera } = listRecorder(addService(url));
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([base, ...rights])));
  ServerActions.performLoginSuccess(server, ServerLoginTypes.none);
  return (index: number) => {
    const listed = camera(index);
    // Every camera starts as a mechanical one. Tests of digital views overwrite these fields
    // afterwards.
    Object.assign(listed.source ?? {}, { ptz: true, ptzType: KZWEB2.ptzTypes.standard });
    return listed;
  };
}

/**
 * Fills the slot that each test draws the bar for. Called again, it swaps the camera while the bar
 * stays mounted.
 */
const show = (camera: Camera) => PanelActions.setCamera({ id: 'live', slot: 0, camera });
/**
 * Asks the store and not the page, so that it can still answer once the bar is unmounted.
 */
const isPadShown = () => PanelStore.getDisplay('live').ptz;

test('the pad comes and goes with the focus, and leaves when the panel gets a camera that may not be steered', async () => {
  const own = listYard('https://gate.example', ptz);
  // May save pictures but has no `ptz` right, so the pad has to go for want of that right alone.
  const foreign = listYard('https://mill.example', saveImage);
  show(own(1));
  const { unmount } = render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
  await expect.poll(isPadShown).toBe(true);
  // The bar is not mounted anew here: the pad must follow the camera in the slot, and not just the
  // start and end of the focus.
  show(foreign(1));
  await expect.poll(isPadShown).toBe(false);
  show(own(2));
  await expect.poll(isPadShown).toBe(true);
  // The button is named after what the next tap does, so this name can be found only while the pad
  // is shown.
  await page.getByRole('button', { name: 'Disable PTZ' }).click();
  await expect.poll(isPadShown).toBe(false);
  await page.getByRole('button', { name: 'Enable PTZ' }).click();
  await expect.poll(isPadShown).toBe(true);
  // The display state lives in the store and outlasts the component, so the bar has to take the
  // pad away when it leaves.
  unmount();
  await expect.poll(isPadShown).toBe(false);
});

/** Has an event come and go while a camera is in focus. */
function interruptFocus(camera: Camera): void {
  // The order counts: the camera must be in focus when the restore action is set, and the call
  // without a camera then ends that focus. The check at the end makes sure that `restoreLive`
  // really brought the same camera back, or the tests that use this would prove nothing.
  PanelActions.setFocusCamera({ groupId: 'live', camera, slot: 0 });
  EventMonitoringActions.setRestoreAction();
  PanelActions.setFocusCamera({ groupId: 'live' });
  EventMonitoringActions.restoreLive();
  expect(PanelStore.getFocusCamera('live')?.camera).toBe(camera);
}

test('the pad of a fisheye view comes back with each focus, also for those who may turn no camera', async () => {
  // No rights beyond `base`, so a pad that appears cannot stem from the right to steer.
  const view = listYard('https://gate.example')(1);
  const { digital } = KZWEB2.ptzTypes;
  const { dewarp } = KZWEB2.digitalPtzTypes;
  // Replaces the mechanical type that `listYard` has set, and makes the dewarped view the current
  // one, not just one on offer.
  Object.assign(view.source ?? {}, { ptzType: digital, digitalPtzTypes: [dewarp], digitalPtzType: dewarp });
  show(view);
  // Two plain rounds show that the pad returns after it was taken away once; the third does so
  // after an event. The bar is mounted and unmounted in each, as every round is a focus of its
  // own.
  for (const begin of [() => {}, () => {}, () => interruptFocus(view)]) {
    begin();
    const { unmount } = render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
    await expect.poll(isPadShown).toBe(true);
    unmount();
    await expect.poll(isPadShown).toBe(false);
  }
});

test('a mechanical camera that is in focus again after an event has no pad until the user asks for it', async () => {
  const camera = listYard('https://gate.example', ptz)(1);
  show(camera);
  interruptFocus(camera);
  render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
  // This tap is the check that no pad came by itself: had one come, the button would be called
  // "Disable PTZ" and the tap would find nothing.
  await page.getByRole('button', { name: 'Enable PTZ' }).click();
  await expect.poll(isPadShown).toBe(true);
});

test('a button says what the user has chosen, who can take it back before the view is there', async () => {
  const camera = listYard('https://gate.example')(1);
  // Dewarping is on offer, but no current `digitalPtzType` is set, so the button starts with
  // "Enable".
  Object.assign(camera.source ?? {}, { digitalPtzTypes: [KZWEB2.digitalPtzTypes.dewarp] });
  show(camera);
  render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
  await page.getByRole('button', { name: 'Enable Dewarp' }).click();
  await page.getByRole('button', { name: 'Disable Dewarp' }).click();
  await expect.element(page.getByRole('button', { name: 'Enable Dewarp' })).toBeVisible();
  // Nothing of the withdrawn choice may stay in the slot. `toEqual` overlooks keys whose value is
  // undefined.
  expect(PanelStore.getCameraForSlot('live', 0)).toEqual({ camera, slot: 0 });
});

/** A picture in one colour, which changes as a player's does. */
const createFrame = (color: string) => {
  const frame = {
    color,
    width: 8,
    height: 8,
    // Reads the colour at each call, so a later change of `frame.color` shows in every drawing
    // after it, but not in a copy made before.
    drawOn(context: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D) {
      context.fillStyle = frame.color;
      context.fillRect(0, 0, 8, 8);
    },
    moveTo() {},
  };
  return frame;
};

async function readColor(picture: Blob): Promise<number[]> {
  // One pixel from the middle stands for the whole picture, as red, green, blue and alpha.
  const context = new OffscreenCanvas(8, 8).getContext('2d');
  context?.drawImage(await createImageBitmap(picture), 0, 0);
  return [...(context?.getImageData(4, 4, 1, 1).data ?? [])];
}

test('a frame is shared as it was at the tap, under the name of its camera, whatever the panel shows next', async () => {
  const phone = startFakePhone();
  const shared: unknown[] = [];
  // Decodes the file that was handed to the share sheet, so the colour is that of the picture as
  // it left the app.
  phone.shell.share = async ({ subject, message, files }) => {
    const picture = phone.files.get(files?.[0] ?? '');
    shared.push({ subject, message, color: picture && (await readColor(picture)) });
  };
  const camera = listYard('https://gate.example', saveImage);
  show(camera(1));
  const frame = createFrame('#ff0000');
  // Months count from 0, so 2 is March; 14:07:09 becomes 02-07-09-PM in the file name.
  const time = new Date(2024, 2, 5, 14, 7, 9);
  FrameActions.setFrame({ id: 'live', slot: 0, item: camera(1), frame, time });
  render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);

  // The element itself is clicked, since its `click` runs the handlers at once. Colour and camera
  // thus change in the same task as the tap, before anything asynchronous can go on.
  const button = page.getByRole('button', { name: 'Share Frame' }).element() as HTMLElement;
  button.click();
  frame.color = '#0000ff';
  show(camera(2));
  button.click(); // one share sheet is enough
  // One entry proves that the second tap was ignored; red and "Camera 1" prove that picture and
  // name date from the first. The time zone in brackets depends on the machine, hence the pattern.
  await expect
    .poll(() => shared)
    .toEqual([
      {
        subject: 'Camera_1-2024-03-05-02-07-09-PM.png',
        message: expect.stringMatching(
          /^Time: 03\/05\/2024 02:07:09 PM \(.+\)\nCamera: Camera 1\nSystem: Recorder 1$/,
        ),
        color: [255, 0, 0, 255],
      },
    ]);
  await expect.poll(ApplicationStore.isSharing).toBe(false);
});

test('a picture that is too large for any canvas of the device is shared in a smaller size', async () => {
  const phone = startFakePhone();
  const shared: unknown[] = [];
  phone.shell.share = async ({ files }) => {
    const picture = phone.files.get(files?.[0] ?? '');
    const { width, height } = picture ? await createImageBitmap(picture) : {};
    shared.push({ width, height });
  };
  const camera = listYard('https://gate.example', saveImage);
  show(camera(1));
  // Only the stated size is huge; `drawOn` still paints 8 by 8 pixels.
  const frame = { ...createFrame('red'), width: 32_768, height: 16_384 };
  FrameActions.setFrame({ id: 'live', slot: 0, item: camera(1), frame, time: new Date() });
  render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
  await page.getByRole('button', { name: 'Share Frame' }).click();
  // 4096 * 4096 pixels are 1/32 of this picture, so both sides shrink by the root of that, about
  // 0.1768: 32768 becomes 5792.6 and 16384 becomes 2896.3, each rounded down.
  await expect.poll(() => shared).toEqual([{ width: 5792, height: 2896 }]);
});

// The two fail at different steps: the first throws while it is drawn, the second leaves a canvas
// without pixels, for which `toBlob` yields null.
test.each([
  { what: 'cannot be drawn', frame: { ...createFrame('red'), drawOn: fail } },
  { what: 'has no size', frame: { ...createFrame('red'), width: 0 } },
])('a picture that $what is reported, and pauses count again', async ({ frame }) => {
  const camera = listYard('https://gate.example', saveImage);
  show(camera(1));
  FrameActions.setFrame({ id: 'live', slot: 0, item: camera(1), frame, time: new Date() });
  render(<FocusToolbar groupId="live" slot={0} onBackTap={() => {}} />);
  await page.getByRole('button', { name: 'Save Frame' }).click();
  await expect
    .poll(ApplicationStore.getMessageDialogData)
    .toEqual({ title: 'Alert', message: 'Unable to save image.' });
  // Read once, without polling: the flag has to be down by the time the message is there.
  expect(ApplicationStore.isSharing()).toBe(false);
});

/**
 * Must stay a function declaration: the table above uses it while the module loads, when a `const`
 * down here would not be set yet.
 */
function fail(): never {
  throw new Error('The picture is gone.');
}
