import { expect, onTestFinished, test, vi } from 'vitest';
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

test('a reply about hundreds of cameras looks at each of them a few times only', async () => {
  const { demo, gate } = await startRecorders();
  let looks = 0;
  const cameras = Array.from({ length: 500 }, (_, id) => {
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

type Faults = { deleted?: readonly number[]; lost?: number; refusesAll?: boolean; delay?: number };

/**
 * A recorder that refuses every question in which a deleted camera stands, or whose address is too long for it. One about the trigger
 * `lost` has no answer.
 */
async function startPickyRecorder({ deleted = [], lost, refusesAll, delay = 0 }: Faults = {}) {
  const { demo, gate } = await startRecorders();
  const asked: number[][] = [];
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) => {
    const { pathname, searchParams, href } = new URL(`${address}`);
    if (pathname !== `/${urls.status}`) return fetch(address, init);
    const [cameras = [], triggers = []] = ['camera', 'trigger'].map((kind) =>
      searchParams.getAll(kind).map(Number),
    );
    asked.push([...cameras, ...triggers]);
    if (triggers.some((id) => id === lost)) return new Promise<Response>(() => {});
    if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay));
    if (href.length > 8000) return new Response('', { status: 414 });
    if (refusesAll || cameras.some((id) => deleted.includes(id)))
      return Response.json({ success: false, errorText: 'No such camera' });
    return Response.json({
      success: true,
      camera: cameras.map((id) => ({ id, status: { motion: true, loss: false } })),
      trigger: triggers.map((id) => ({ id, status: { state: 1 } })),
    });
  });
  onTestFinished(() => void vi.restoreAllMocks());
  return { demo, gate, asked };
}

const camerasOf = (server: KZWEB2.Server, count: number) =>
  Array.from({ length: count }, (_, index) => new KZWEB2.Camera(server, 10_000 + index));
const triggersOf = (server: KZWEB2.Server, count: number) =>
  Array.from({ length: count }, (_, index) => new KZWEB2.Trigger(server, 20_000 + index));

test('thousands of items are asked for in parts, and told of in one answer', async () => {
  const { gate, asked } = await startPickyRecorder();
  const items = [...triggersOf(gate, 2000), ...camerasOf(gate, 100)];
  const take = vi.fn();
  gate.getStatus(take, [...items, ...items]);
  await expect.poll(() => take.mock.calls).toHaveLength(1);
  const [status, { cameras, triggers }] = take.mock.calls[0] ?? [];
  expect(status).toMatchObject({ success: true });
  expect([cameras.length, triggers.length]).toEqual([100, 2000]);
  expect(triggers.every(({ triggerState: state }: KZWEB2.StatusTriggerItem) => state === 1)).toBe(true);
  expect(asked.flat()).toHaveLength(items.length);
});

test('a deleted camera costs only its own status, and is looked for once', async () => {
  const deleted = [10_003, 10_200, 10_201, 10_900];
  const { gate, asked } = await startPickyRecorder({ deleted });
  const items = [...camerasOf(gate, 1000), ...triggersOf(gate, 5)];
  const ask = async () => {
    asked.length = 0;
    const [{ cameras, triggers }] = await resultsOf<[KZWEB2.Status]>((done) => gate.getStatus(done, items));
    expect(triggers).toHaveLength(5);
    const known = new Set(cameras.map(({ instance }) => instance?.id));
    return items.flatMap(({ id }) => (Number(id) < 20_000 && !known.has(id) ? [id] : []));
  };
  expect(await ask()).toEqual(deleted);
  expect(asked.length).toBeLessThan(100);
  expect(await ask()).toEqual(deleted);
  expect(asked).toHaveLength(3);
});

test('a recorder that refuses everything is not asked for each item', async () => {
  const { gate, asked } = await startPickyRecorder({ refusesAll: true });
  const items = [...camerasOf(gate, 500), ...triggersOf(gate, 500)];
  const [status, result] = await answerOf((done) => gate.getStatus(done, items));
  expect([status, result]).toEqual([new KZWEB2.ResponseStatus(false, 'No such camera'), undefined]);
  expect(asked.length).toBeLessThan(20);
});

test('a part that got lost does not hide what the others tell', async () => {
  const { gate } = await startPickyRecorder({ lost: 20_000 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const take = vi.fn();
  gate.getStatus(take, triggersOf(gate, 1000));
  const passTime = () => {
    vi.advanceTimersByTime(100);
    return take.mock.calls;
  };
  await expect.poll(passTime).toHaveLength(1);
  const [status, { triggers }] = take.mock.calls[0] ?? [];
  expect(status).toMatchObject({ success: true });
  expect(triggers.length).toBeGreaterThan(500);
});

test('a slow recorder has the time to say which cameras it refuses', async () => {
  const deleted = [10_003, 10_060];
  const { gate } = await startPickyRecorder({ deleted, delay: 4000 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const take = vi.fn();
  gate.getStatus(take, [...triggersOf(gate, 500), ...camerasOf(gate, 100)]);
  const passTime = () => {
    vi.advanceTimersByTime(100);
    return take.mock.calls;
  };
  await expect.poll(passTime, { interval: 1 }).toHaveLength(1);
  const [, { cameras, triggers }] = take.mock.calls[0] ?? [];
  const known = new Set(cameras.map(({ instance }: KZWEB2.StatusCameraItem) => instance?.id));
  expect([known.size, triggers.length]).toEqual([98, 500]);
});
