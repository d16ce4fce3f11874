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

const shareButton = page.getByRole('button', { name: 'Share Frame' });

const findCamera = (wanted: string) =>
  new Camera(CameraStore.getAllSourceCameras().find(({ name }) => name === wanted));

/** A panel shows a camera's picture, which was taken in 2024. */
function showPicture(item: Camera, width = 8): void {
  PanelActions.setCamera({ id: 'live', slot: 0, camera: item });
  const frame = { width, height: 8, drawOn() {}, moveTo() {} };
  FrameActions.setFrame({ id: 'live', slot: 0, item, frame, time: new Date(2024, 2, 5) });
}

const makeView = (camera: KZWEB2.Camera) =>
  new Promise<KZWEB2.Camera | undefined>((resolve) =>
    camera.createDigitalPtzCamera((_status, view) => resolve(view), 'dewarp'),
  );

test('the live picture that the user sees is shared, and with it one of the largest stream, each with its own time', async () => {
  const { demo, phone } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const shared: { year: string | undefined; width: number }[][] = [];
  phone.shell.share = async ({ files }) => {
    const pictures = files.map(async (file) => {
      const { width } = await createImageBitmap(phone.files.get(file) ?? new Blob());
      return { year: file.match(/-(\d{4})-/)?.[1], width };
    });
    shared.push(await Promise.all(pictures));
  };
  render(<ShareFrameButton groupId="live" slot={0} />);

  const share = async (item: Camera, width?: number) => {
    showPicture(item, width);
    const before = shared.length;
    await shareButton.click();
    await expect.poll(() => shared.length, { timeout: 10_000 }).toBe(before + 1);
    return shared.at(-1);
  };
  const gate = findCamera('Main Gate');
  const year = `${new Date().getFullYear()}`;
  const seen = { year: '2024', width: 8 };
  const whole = { year, width: gate.resolution().width ?? undefined };
  expect(await share(gate)).toEqual([seen, whole]);
  expect(await share(gate, whole.width)).toEqual([{ ...whole, year: '2024' }]);

  const view = await makeView(findCamera('Canteen').source as KZWEB2.Camera);
  await demo.forgetRequests();
  expect(await share(new Camera(view))).toMatchObject([seen, { year }]);
  expect((await demo.requests('video.web'))[0]?.query).toContainEqual(['camera', `${view?.id}`]);

  await demo.hold('video.web');
  expect(await share(gate)).toEqual([seen]);
});

test('while a picture loads, a tap on another one takes its place, and who leaves the page is not followed by any', async () => {
  const { demo, phone } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const shared: unknown[] = [];
  phone.shell.share = async ({ subject }) => void shared.push(subject?.split('-')[0]);
  const isOver = () => expect.poll(ApplicationStore.isSharing).toBe(false);
  render(<ShareFrameButton groupId="live" slot={0} />);
  await demo.hold('video.web');
  showPicture(findCamera('Main Gate'));
  await shareButton.click();
  showPicture(findCamera('Canteen'));
  await shareButton.click();
  await demo.release('video.web');
  await isOver();
  expect(shared).toEqual(['Canteen']);

  await demo.hold('video.web');
  await shareButton.click();
  ApplicationActions.changePage('cameras');
  await demo.release('video.web');
  await isOver();
  expect(shared).toEqual(['Canteen']);
});
