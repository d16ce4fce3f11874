/** Does with the built browser client what a host page does that has its video pushed: by itself, the client polls. */
import { expect, test } from 'vitest';
import { writeCameraAddress } from '../../../www/scripts/advanced/address/writeAddress';
import { openAfresh, PATIENCE, panel, seeMoving, serveClient } from './browserClient';
import { connectSocket } from './connectSocket';

const TEST_ROOM = '20';

test('panels show pushed video: H.264 where the browser decodes it, and else JPEG', async () => {
  const { demo, address } = await serveClient({ recorders: ['testRoom'], version: '9.5.0.0' });
  const cameras = `${address}#${writeCameraAddress(TEST_ROOM, [1, 2])}`;
  const page = await openAfresh(cameras, { viewport: { width: 1440, height: 900 } });
  const panels = [panel(page, 1, 'Camera 1'), panel(page, 2, 'Camera 2')];
  await seeMoving(...panels);
  await connectSocket(page, address);

  await seeMoving(...panels);
  const listVideo = () =>
    demo
      .brokerSockets()
      .flatMap(({ subscriptions }) => subscriptions.map(({ topic }) => topic))
      .filter((topic) => topic.startsWith('video'))
      .sort();
  await expect.poll(listVideo, PATIENCE).toEqual([`videoH264.1.${TEST_ROOM}`, `videoJPEG.2.${TEST_ROOM}`]);
});
