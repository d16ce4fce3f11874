import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

test.each([
  { given: 'an id', camera: { id: '771' }, expected: { id: '771' } },
  { given: 'the parts of an id', camera: { p: 1, i: 2, d: 4 }, expected: { id: 1027, parentId: 1027 } },
  { given: 'pan and tilt', camera: { id: 1, ptz: 1 }, expected: { ptz: true, ptzType: 'standard' } },
  { given: 'no state', camera: { id: 1, disabled: 0 }, expected: { disabled: false, video: true } },
  { given: 'a lost picture', camera: { id: 1, disabled: 0, state: 1 }, expected: { video: false } },
  { given: 'a disabled camera', camera: { id: 1, disabled: 1 }, expected: { disabled: true, video: false } },
  {
    given: 'a picture size',
    camera: { id: 1, resolution: { width: 1920, height: 1080 } },
    expected: { resolution: new KZWEB2.CameraResolution(1920, 1080) },
  },
])('the camera list is read: $given', async ({ camera, expected }) => {
  const { demo, gate } = await startRecorders();
  await demo.answer(urls.getCameraList, { body: { Cameras: [camera] } });
  const [, cameras, server] = await answerOf((callback) => gate.getCameras(callback, true));
  expect(cameras).toMatchObject([{ server: gate, ...expected }]);
  expect(server).toBe(gate);
  expect((await demo.requests(urls.getCameraList))[0]?.query).toContainEqual(['showAll', '1']);
});

test('a camera that nothing names is left out, rather than taken for another one', async () => {
  const { demo, gate } = await startRecorders();
  const Cameras = [{ name: 'Yard' }, { id: {}, p: 1, i: 2, d: 'odd' }, { id: 1 }];
  await demo.answer(urls.getCameraList, { body: { Cameras } });
  const [, cameras] = await answerOf((callback) => gate.getCameras(callback));
  expect(cameras).toMatchObject([{ id: 1 }]);
});

test.each([
  { body: { Cameras: [], timezone: 5.5, timezone_minutes: 330 }, expected: [5.5, 330, true] },
  { body: { Cameras: [] }, expected: [2, undefined, false] },
  // Refused, or not to be read: nothing is taken over.
  { body: { success: false, timezone: 1 }, expected: [2, undefined, false] },
  { body: { Cameras: 'none', timezone: 1 }, expected: [2, undefined, false] },
])('a recorder keeps the time zone that comes with its cameras: $body', async ({ body, expected }) => {
  const { demo, gate } = await startRecorders();
  gate.gmtOffset = 2;
  await demo.answer(urls.getCameraList, { body });
  await answerOf((callback) => gate.getCameras(callback));
  expect([gate.gmtOffset, gate.gmtOffsetMinutes, gate.osd]).toEqual(expected);
});
