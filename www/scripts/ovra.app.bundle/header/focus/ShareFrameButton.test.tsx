/*
 * Taps the share button against a demo site and a fake phone, and judges it by what the phone's
 * share function is given. Each test puts a camera into a panel and a frame into the same slot,
 * since the button reads both from the stores at the moment of the tap. Answers to picture
 * requests can be held back, which shows what is shared when a larger picture is late.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import type * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import FrameActions from '../../actions/FrameActions';
import PanelActions from '../../actions/PanelActions';
import ApplicationStore from '../../stores/ApplicationStore';
import CameraStore from '../../stores/CameraStore';
import { Camera } from '../../types/Camera';
import { ShareFrameButton } from './ShareFrameButton';

/**
 * The status is ignored: a view that can't be made shows only as undefined.
 */
const makeView = (camera: KZWEB2.Camera) =>
  new Promise<KZWEB2.Camera | undefined>((resolve) =>
    camera.createDigitalPtzCamera((_status, view) => resolve(view), 'dewarp'),
  );

test('the live picture that the user sees is shared, and with it one of the largest stream, each with its own time', async () => {
  const { demo, phone } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const shared: { year: string | undefined; width: number }[][] = [];
  phone.shell.share = async ({ files }) => {
    // The year is read from the file's name and the width from its decoded content. A file that
    // the phone doesn't have becomes an empty Blob, which can't be decoded, so its sharing is
    // never recorded.
    const pictures = files.map(async (file) => {
      const { width } = await createImageBitmap(phone.files.get(file) ?? new Blob());
      return { year: file.match(/-(\d{4})-/)?.[1], width };
    });
    shared.push(await Promise.all(pictures));
  };
  render(<ShareFrameButton groupId="live" slot={0} />);

  /** What is shared of a camera whose picture was taken in 2024. */
  const share = async (source: KZWEB2.Camera | undefined, width = 8) => {
    const item = new Camera(source);
    PanelActions.setCamera({ id: 'live', slot: 0, camera: item });
    // This frame draws nothing. Its width of 8 and its time in 2024 tell the seen picture from one
    // taken live now.
    const frame = { width, height: 8, drawOn() {}, moveTo() {} };
    FrameActions.setFrame({ id: 'live', slot: 0, item, frame, time: new Date(2024, 2, 5) });
    // Sharing goes on after the click, so the count from before it tells when this very tap has
    // arrived.
    const before = shared.length;
    await page.getByRole('button', { name: 'Share Frame' }).click();
    await expect.poll(() => shared.length).toBe(before + 1);
    return shared.at(-1);
  };
  const [gate, canteen] = ['Main Gate', 'Canteen'].map((wanted) =>
    CameraStore.getAllSourceCameras().find(({ name }) => name === wanted),
  );
  const year = `${new Date().getFullYear()}`;
  const seen = { year: '2024', width: 8 };
  const whole = { year, width: gate?.resolution?.width };
  expect(await share(gate)).toEqual([seen, whole]);
  // A live picture comes along only if it is wider than the seen one. Here both have the same
  // width, so one file is left.
  expect(await share(gate, whole.width)).toEqual([{ ...whole, year: '2024' }]);

  const view = canteen && (await makeView(canteen));
  // Without this, the first request found below could be one made for the gate.
  await demo.forgetRequests();
  expect(await share(view)).toMatchObject([seen, { year }]);
  expect((await demo.requests('video.web'))[0]?.query).toContainEqual(['camera', `${view?.id}`]);

  // loadLiveFrame gives up after 3000 ms without an answer, and the seen picture goes alone.
  await demo.hold('video.web');
  expect(await share(gate)).toEqual([seen]);
});

test('each picture that is tapped is shared, one after the other, also by who has gone on to another page', async () => {
  const { demo, phone } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const shared: unknown[] = [];
  let closeSheet = () => {};
  // The first share stays pending until closeSheet is called, so later pictures have to queue
  // behind it. After that, the same settled promise lets them through at once.
  const isSheetClosed = new Promise<void>((resolve) => {
    closeSheet = resolve;
  });
  phone.shell.share = ({ subject }) => {
    shared.push(subject?.split('-')[0]);
    return isSheetClosed;
  };
  const groups = ['search', 'live'] as const;
  render(groups.map((groupId) => <ShareFrameButton key={groupId} groupId={groupId} slot={0} />));
  await demo.hold('video.web');
  // Four taps give three shares. The second differs from the first in being live, the third
  // repeats the second and is dropped, and the fourth has another camera.
  const taps = [
    ['search', 'Main Gate'],
    ['live', 'Main Gate'],
    ['live', 'Main Gate'],
    ['live', 'Canteen'],
  ] as const;
  for (const [id, wanted] of taps) {
    const item = new Camera(CameraStore.getAllSourceCameras().find(({ name }) => name === wanted));
    PanelActions.setCamera({ id, slot: 0, camera: item });
    const frame = { width: 8, height: 8, drawOn() {}, moveTo() {} };
    FrameActions.setFrame({ id, slot: 0, item, frame, time: new Date(2024, 2, 5) });
    // Both buttons have the same name, so the place in groups picks the right one: 0 for search, 1
    // for live.
    await page.getByRole('button', { name: 'Share Frame' }).nth(groups.indexOf(id)).click();
  }
  ApplicationActions.changePage('cameras');
  await demo.release('video.web');
  closeSheet();
  await expect.poll(() => shared).toEqual(['Main_Gate', 'Main_Gate', 'Canteen']);
  // While no picture is under way, a store that still tells of sharing would make shareFrame
  // ignore the next tap.
  await expect.poll(ApplicationStore.isSharing).toBe(false);
});
