import { expect, onTestFinished, test } from 'vitest';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

test('an element shows frame after frame, and turns to a search when its alternate text names one', async () => {
  const { demo, gate } = await startRecorders();
  const onePixel = '<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>';
  await demo.answer(urls.video, { body: onePixel, headers: { 'Content-Type': 'image/svg+xml' } });
  const formats = [KZWEB2.cameraFormats.transcodedJpeg, KZWEB2.cameraFormats.jpeg];
  const camera = new KZWEB2.Camera(gate, 771);
  camera.formats = formats;
  const element = document.createElement('div');
  onTestFinished(() => element.querySelector('img')?.removeAttribute('src'));

  KZWEB2.util.attachCamera(element, camera, 180, 320, 7);

  const image = element.querySelector('img');
  expect(image).toMatchObject({ id: 'C771', title: '320;180;7', alt: '-1' });
  const shown = async () => (await demo.requests(urls.video)).map(({ query }) => Object.fromEntries(query));
  await expect.poll(async () => (await shown()).length).toBeGreaterThan(2);
  image?.setAttribute('alt', '0x5');
  await expect
    .poll(async () => (await shown()).at(-1))
    .toMatchObject({ search_id: '0x5', w: '320', h: '180' });
});
