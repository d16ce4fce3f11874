import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls, serverStatus, triggerState } = KZWEB2;

test('each status points at the item that was asked for', async () => {
  const { demo, service, gate } = await startRecorders();
  const camera = new KZWEB2.Camera(gate, '771');
  const trigger = new KZWEB2.Trigger(gate, 3);
  const map = new KZWEB2.Map(service, '10', gate);
  const calm = { motion: false, loss: false };
  const body = {
    success: true,
    camera: [
      { id: 771, status: { motion: true, loss: false } },
      { id: 772, status: calm },
    ],
    trigger: [{ id: 3, status: { state: 1 } }],
    map: [{ id: 10, status: { motion: false, loss: true } }],
  };
  await demo.answer(urls.status, { body });

  const [, status] = await answerOf((callback) => gate.getStatus(callback, [camera, trigger, map]));

  expect(status).toEqual(
    new KZWEB2.Status(
      gate,
      [new KZWEB2.StatusCameraItem(camera, true), new KZWEB2.StatusCameraItem()],
      [new KZWEB2.StatusTriggerItem(trigger, triggerState.on)],
      [new KZWEB2.StatusMapItem(map, false, true)],
    ),
  );
  const [request] = await demo.requests(urls.status);
  expect(request?.query).toEqual([
    ['camera', '771'],
    ['trigger', '3'],
    ['map', '10'],
    ['s', '0x1f'],
  ]);
});

test('asking for the status of nothing answers at once', async () => {
  const { demo, gate } = await startRecorders();
  let answer: unknown[] = [];
  gate.getStatus((...given) => {
    answer = given;
  }, []);
  expect(answer).toEqual([new KZWEB2.ResponseStatus(true), new KZWEB2.Status(gate)]);
  expect(await demo.requests()).toEqual([]);
});

test('a summary belongs to the recorder of its session', async () => {
  const { demo, service, gate, warehouse } = await startRecorders();
  const alarm = { sessionId: '0xc', loss: [], motion: [771], alarm: [3], serverStatus: serverStatus.alarm };
  const statuses = [alarm, { sessionId: '0x99' }];
  await demo.answer(urls.status, { body: { success: true, statuses } }, { body: { success: true } });

  const [, summaries] = await answerOf((callback) => service.getServersStatus(callback, [gate, warehouse]));
  expect(summaries).toEqual([
    new KZWEB2.ServerStatus(warehouse, [], [771], [3], serverStatus.alarm),
    new KZWEB2.ServerStatus(),
  ]);

  const [status, summary] = await answerOf((callback) => gate.getServerStatus(callback));
  expect(status).toEqual(new KZWEB2.ResponseStatus(true));
  expect(summary).toBeUndefined();
});

test('a reply about thousands of cameras looks at each of them a few times only', async () => {
  const { demo, gate } = await startRecorders();
  let looks = 0;
  const cameras = Array.from({ length: 1000 }, (_, id) => {
    const get = () => {
      looks++;
      return id;
    };
    return Object.defineProperty(new KZWEB2.Camera(gate, id), 'id', { get });
  });
  const status = { motion: true, loss: false };
  await demo.answer(urls.status, {
    body: { success: true, camera: cameras.map((_, id) => ({ id, status })) },
  });
  const [answer] = await resultsOf<[KZWEB2.Status]>((callback) => gate.getStatus(callback, cameras));
  expect(answer.cameras.map(({ instance }) => instance)).toEqual(cameras);
  expect(looks).toBeLessThan(10 * cameras.length);
});
