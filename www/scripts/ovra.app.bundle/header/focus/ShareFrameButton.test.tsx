import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { render } from '../../../../../test/browser/render';
import type * as KZWEB2 from '../../../api-v2';
import FrameActions from '../../actions/FrameActions';
import PanelActions from '../../actions/PanelActions';
import CameraStore from '../../stores/CameraStore';
import { Camera } from '../../types/Camera';
import { ShareFrameButton } from './ShareFrameButton';

const makeView = (camera: KZWEB2.Camera) =>
  new Promise<KZWEB2.Camera | undefined>((resolve) =>
    camera.createDigitalPtzCamera((_status, view) => resolve(view), 'dewarp'),
  );

test('a live picture is shared in the size of the largest stream, or else as it plays, each with its own time', async () => {
  const { demo, phone } = await connectSite({ recorders: ['depot'] }, { useCredentials: false });
  const shared: { year?: string | undefined; width?: number | undefined }[] = [];
  phone.shell.share = async ({ subject, files }) => {
    const file = phone.files.get(files?.[0] ?? '');
    const picture = file && (await createImageBitmap(file));
    shared.push({ year: subject?.match(/-(\d{4})-/)?.[1], width: picture?.width });
  };
  render(<ShareFrameButton groupId="live" slot={0} />);

  /** What is shared of a camera whose small picture was taken in 2024. */
  const share = async (source: KZWEB2.Camera | undefined) => {
    const item = new Camera(source);
    PanelActions.setCamera({ id: 'live', slot: 0, camera: item });
    const frame = { width: 8, height: 8, drawOn() {}, moveTo() {} };
    FrameActions.setFrame({ id: 'live', slot: 0, item, frame, time: new Date(2024, 2, 5) });
    const before = shared.length;
    await page.getByRole('button', { name: 'Share Frame' }).click();
    await expect.poll(() => shared.length, { timeout: 10_000 }).toBe(before + 1);
    return shared.at(-1);
  };
  const [gate, canteen] = ['Main Gate', 'Canteen'].map((wanted) =>
    CameraStore.getAllSourceCameras().find(({ name }) => name === wanted),
  );
  const year = `${new Date().getFullYear()}`;
  expect(await share(gate)).toEqual({ year, width: gate?.resolution?.width });

  const view = canteen && (await makeView(canteen));
  await demo.forgetRequests();
  expect(await share(view)).toMatchObject({ year });
  expect((await demo.requests('video.web'))[0]?.query).toContainEqual(['camera', `${view?.id}`]);

  await demo.hold('video.web');
  expect(await share(gate)).toEqual({ year: '2024', width: 8 });
});
