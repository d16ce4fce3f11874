import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, osdPosition, CameraOsdInfo, ResponseStatus } = KZWEB2;

const succeeded = new ResponseStatus(true);

const readOsd = ({ config }: KZWEB2.Camera, force?: boolean) =>
  answerOf((callback) => config.getOsdInfo(callback, force));

test('an on-screen text that was set shows after a forced read, in the record that callers hold', async () => {
  const { fetchCamera, sentTo } = await startDepot();
  const camera = await fetchCamera('workshop');
  const [, held] = await readOsd(camera);
  const wanted = Object.assign(
    new CameraOsdInfo(osdPosition.bottomRight, true, false, true, false, 'Mono', 14),
    {
      fontColor: 255,
      fontStyle: 1,
      fontFamily: 5,
      backgroundEnabled: true,
      backgroundColor: 128,
      backgroundAlpha: 40,
    },
  );
  expect(await answerOf((callback) => camera.config.setOsdInfo(callback, wanted))).toEqual([succeeded]);

  expect(await readOsd(camera)).toEqual([succeeded, new CameraOsdInfo(), camera]);
  expect(await sentTo(urls.camera)).toEqual([
    'GET s=2&camera=2817',
    'POST s=2&camera=2817&position=9&display=5&fontName=Mono&fontSize=14&kzFontColor=255&kzFontFamily=5' +
      '&kzFontStyle=1&kzFontWeight=0&backgroundEnabled=true&backgroundColor=128&backgroundAlpha=40',
  ]);

  await readOsd(camera, true);
  expect(held).toEqual(wanted);
  const short = { position: 'bottom-right', name: true, time: false, date: true, timezone: false };
  expect([camera.osd, (await fetchCamera('workshop')).osd]).toEqual([short, short]);
});

test('a read that fails leaves what is known, and a position without a name counts as none', async () => {
  const { demo, fetchCamera } = await startDepot();
  const camera = await fetchCamera('aisle');
  const replies = [{ osdInfo: { position: 5, display: 2 } }, {}];
  await demo.answer(
    urls.camera,
    ...replies.map((settings) => ({ body: { success: true, camera: settings } })),
  );
  await readOsd(camera);
  expect(await readOsd(camera, true)).toEqual([new ResponseStatus(false, 'An error occurred.')]);
  expect((await readOsd(camera))[1]).toMatchObject({ position: 5, time: true });
  expect(camera.osd).toMatchObject({ position: 'none', time: true });
});

test('the average size of a frame is asked for every time', async () => {
  const { demo, fetchCamera } = await startDepot();
  const camera = await fetchCamera('aisle');
  const ask = () => answerOf((callback) => camera.config.getAverageFrameSize(callback));
  expect(await ask()).toEqual([succeeded, 40_960, camera]);
  await demo.answer(urls.camera, { body: { success: true, camera: { averageFrameSize: 0 } } });
  expect(await ask()).toEqual([succeeded, 0, camera]);
});
