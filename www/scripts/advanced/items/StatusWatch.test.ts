/*
 * Runs a status watch against a demo recorder and checks what it tells, how often it asks, and
 * when it gives up what it knows. Each test gets its own demo, watch and log of told lines from
 * one helper, changes what is watched, and then moves the stopped timers on by whole periods.
 * Requests still take real time, so their effects are polled for, while a plain expectation right
 * after the timers have moved shows what happens without any answer. The log only grows, so later
 * checks slice off what was told before.
 */
import { sendInTurn } from '@brinmoor/chain/sendInTurn';
import { range } from 'es-toolkit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { cameraIds } from '../../../../demo/site/depot/cameras';
import { sleepThrough } from '../../../../test/browser/sleepThrough';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { LegacyWebSocketHandler } from '../../api-v2/channel/LegacyWebSocketHandler';
import { POLL_PERIOD } from '../../api-v2/channel/PolledTopic';
import { urls } from '../../api-v2/head/urls';
import type { Camera } from '../../api-v2/video/Camera';
import { loadSystem } from '../systems/loadSystem';
import { logIn } from '../systems/logIn';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { type ItemStatus, StatusWatch, type WatchedItem } from './StatusWatch';

new StateManager();

/**
 * In milliseconds. Moving the timers on by this much makes a watch ask once more, if it has items
 * and no question is open.
 */
const PERIOD = 6000;

/** Watches items of the depot. Each status is written as its item's id and what it reports. */
async function watchDepot() {
  const { demo, first: depot } = await startDemoSystems({ recorders: ['depot'] });
  await demo.setNaturalEvents(false);
  await loadSystem(depot);
  stopTimers();
  const told: string[] = [];
  const watched: WatchedItem[] = [];
  const ending = new AbortController();
  onTestFinished(() => ending.abort());
  const write = (status: ItemStatus) => {
    const { instance } = status;
    // A calm camera is written as its id alone. The trigger state is made a string first, since a
    // number 0 would be dropped by the filter below, while '0' stays: an idle trigger reads as its
    // id and " 0".
    const flags =
      'triggerState' in status
        ? [`${status.triggerState}`]
        : [status.motion && 'motion', status.loss && 'loss'];
    told.push([instance?.id, ...flags.filter(Boolean)].join(' '));
  };
  const watch = new StatusWatch(
    { getItems: () => watched, onStatus: write, onUnknown: ({ name }) => told.push(`${name}?`) },
    ending.signal,
  );
  // Every camera starts without motion, so a first line that has only the id is certain.
  for (const id of Object.values(cameraIds))
    await demo.setCameraStatus(depot.server.id, id, { motion: false });
  const findCamera = (name: keyof typeof cameraIds): Camera => {
    const camera = depot.cameras.find(({ id }) => `${id}` === `${cameraIds[name]}`);
    if (!camera) throw new Error(`The depot has no ${name}.`);
    return camera;
  };
  /** Changes what is watched, and lets the running task end. */
  const show = (...items: WatchedItem[]) => {
    // The watch reads this very array through getItems, so it is refilled in place.
    watched.splice(0, watched.length, ...items);
    // One refresh for each item and one more: four items make five calls, which must still end in
    // a single request.
    for (const _ of items) watch.refresh();
    watch.refresh();
    vi.advanceTimersByTime(0);
  };
  // Counts a request from its arrival, so one that is held back is in it as well.
  const asked = async () => (await demo.requests(urls.status)).length;
  let answers = 0;
  // Bound before the spy takes its place; looked up later, the method would be the spy and call
  // itself without end.
  const getStatus = depot.server.getStatus.bind(depot.server);
  vi.spyOn(depot.server, 'getStatus').mockImplementation((callback, items) =>
    getStatus((...answer) => {
      // Counted after the watch has had the answer, so whoever sees the number rise can rely on
      // its being dealt with. Failed answers count too.
      callback(...answer);
      answers += 1;
    }, items),
  );
  return { demo, depot, watch, told, findCamera, show, asked, countAnswers: () => answers };
}

test('one request tells how all items are, and only changes are told again', async () => {
  const { demo, depot, watch, told, findCamera, show, asked } = await watchDepot();
  const { id } = depot.server;
  const [gate, yard] = [findCamera('mainGate'), findCamera('yard')];
  // A view has its own id but the status of its source: only the gate is set to motion below, and
  // the view must report it too.
  const view = Object.assign(gate.cloneCamera(), { id: 'view', sourceCamera: gate });
  const [trigger] = depot.triggers;
  await demo.setCameraStatus(id, gate.id, { motion: true, loss: false });
  await demo.setCameraStatus(id, yard.id, { motion: false, loss: false });
  show(gate, yard, view, ...(trigger ? [trigger] : []));
  await expect
    .poll(() => told)
    .toEqual([`${gate.id} motion`, `${yard.id}`, 'view motion', `${trigger?.id} 0`]);
  expect(await asked()).toBe(1);
  expect(watch.statusOf(view)).toMatchObject({ instance: view, motion: true });

  // Neither the news nor the next answer has it twice.
  await demo.setCameraStatus(id, yard.id, { motion: false, loss: true });
  vi.advanceTimersByTime(PERIOD);
  // The gate still moves in this answer, but that was told before, so the yard's loss is the only
  // new line.
  await expect.poll(() => told.slice(4)).toEqual([`${yard.id} loss`]);
  show();
  // Lets whatever was still under way run out before the requests are counted.
  vi.advanceTimersByTime(10 * PERIOD);
  const before = await asked();
  vi.advanceTimersByTime(10 * PERIOD);
  expect(await asked()).toBe(before);
  show(yard);
  // The loss was told before, but the yard was not watched in between, so it is told anew.
  await expect.poll(() => told.slice(5)).toEqual([`${yard.id} loss`]);
});

test('nobody knows how the items of a silent system are, until it answers again', async () => {
  const { demo, told, findCamera, show, countAnswers } = await watchDepot();
  const gate = findCamera('mainGate');
  show(gate);
  await expect.poll(() => told).toEqual([`${gate.id}`]);
  await demo.answer(urls.status, { status: 503 });
  // Answer 1 was the good one. After answer 2, the first failure, the log must still have one
  // line; the system becomes unknown only by answer 3.
  for (const count of [2, 3]) {
    expect(told).toHaveLength(1);
    vi.advanceTimersByTime(PERIOD);
    await expect.poll(countAnswers).toBe(count);
  }
  await expect.poll(() => told.slice(1)).toEqual(['Harbour Depot?']);
  await demo.release(urls.status);
  vi.advanceTimersByTime(PERIOD);
  await expect.poll(() => told.slice(2)).toEqual([`${gate.id}`]);

  await demo.hold(urls.status);
  for (let periods = 0; periods < 3; periods++) vi.advanceTimersByTime(PERIOD);
  // Not polled for: no answer comes, so the passing time alone must do it, and just once in three
  // periods.
  expect(told.slice(3)).toEqual(['Harbour Depot?']);
  await demo.release(urls.status);
  await expect.poll(() => told.slice(4)).toEqual([`${gate.id}`]);
});

test('what a system has left out for two periods is unknown, and the rest stays as it is', async () => {
  const { demo, watch, told, findCamera, show, countAnswers } = await watchDepot();
  const [gate, yard] = [findCamera('mainGate'), findCamera('yard')];
  show(gate, yard);
  await expect.poll(() => told).toEqual([`${gate.id}`, `${yard.id}`]);
  const status = { motion: false, loss: false };
  await demo.answer(urls.status, { body: { success: true, camera: [{ id: gate.id, status }] } });
  for (const count of [2, 3]) {
    expect(watch.statusOf(yard)).toBeDefined();
    vi.advanceTimersByTime(PERIOD);
    await expect.poll(countAnswers).toBe(count);
  }
  // The callback names the system and not the item, so what is still known is told again right
  // after it. The yard gets no line.
  expect(told.slice(2)).toEqual(['Harbour Depot?', `${gate.id}`]);
  expect(watch.statusOf(yard)).toBeUndefined();
});

test('an answer counts from when its question left, however long that had waited for others at the same host', async () => {
  const { depot, told, findCamera, show, countAnswers } = await watchDepot();
  const gate = findCamera('mainGate');
  show(gate);
  await expect.poll(() => told).toEqual([`${gate.id}`]);
  let release = () => {};
  const others = new Promise<Response>((resolve) => {
    // All four requests below share this one response. Its text can be read four times only
    // because it has no body.
    release = () => resolve(new Response());
  });
  const address = `${depot.server.service.url}${urls.version}`;
  const errand = { address, rank: 'urgent', takesLong: true, send: () => others } as const;
  const sent = range(4).map(() => sendInTurn({ ...errand, read: (response) => response.text() }));
  // The status question waits behind the four for up to 18 seconds. If that wait counted as age,
  // its answer would be outdated on arrival.
  for (const _ of range(3)) vi.advanceTimersByTime(PERIOD);
  expect(told.slice(1)).toEqual(['Harbour Depot?']);
  release();
  await Promise.all(sent);
  await expect.poll(countAnswers).toBe(2);
  vi.advanceTimersByTime(PERIOD);
  await expect.poll(countAnswers).toBe(3);
  expect(told.slice(2)).toEqual([`${gate.id}`]);
});

test('after a sleep of the device nobody knows how the items are, until their system answers', async () => {
  const { demo, told, findCamera, show } = await watchDepot();
  const gate = findCamera('mainGate');
  show(gate);
  await expect.poll(() => told).toEqual([`${gate.id}`]);
  await demo.hold(urls.status);
  sleepThrough(60_000);
  // One period is enough here, where a waking system without a sleep before it gets two.
  vi.advanceTimersByTime(PERIOD);
  expect(told.slice(1)).toEqual(['Harbour Depot?']);
  await demo.release(urls.status);
  await expect.poll(() => told.slice(2)).toEqual([`${gate.id}`]);
});

test('a system that has lost its session gets another one as soon as its status is refused', async () => {
  const { demo, depot, told, findCamera, show } = await watchDepot();
  await logIn(depot, { by: 'password', username: 'admin', password: 'harbour' });
  const { sessionId } = depot.server;
  const gate = findCamera('mainGate');
  show(gate);
  await expect.poll(() => told).toEqual([`${gate.id}`]);
  await demo.endSessions();
  vi.advanceTimersByTime(PERIOD);
  // The server record stays the same and gets the new session id, hence the copy above. The system
  // must also be loaded again.
  await expect.poll(() => depot.loaded && depot.server.sessionId !== sessionId).toBe(true);
});

test('what comes while a system is being asked is asked for next, and no request waits beside another', async () => {
  const { demo, told, findCamera, show, asked } = await watchDepot();
  const [gate, yard] = [findCamera('mainGate'), findCamera('yard')];
  await demo.hold(urls.status);
  show(gate);
  await expect.poll(asked).toBe(1);
  show(gate, yard);
  vi.advanceTimersByTime(PERIOD);
  expect(await asked()).toBe(1);
  await demo.release(urls.status);
  await expect.poll(() => told).toEqual([`${gate.id}`]);
  // No period has to pass: the question about the yard is due as soon as the first one is
  // answered.
  vi.advanceTimersByTime(0);
  await expect.poll(() => told).toEqual([`${gate.id}`, `${yard.id}`]);
});

test('what a system tells by itself is newer than the answer to what was asked before', async () => {
  const { demo, depot, told, findCamera, show, asked, countAnswers } = await watchDepot();
  const { service } = depot.server;
  service.websocket = new LegacyWebSocketHandler(service);
  const gate = findCamera('mainGate');
  show(gate);
  const hasNews = async () => {
    vi.advanceTimersByTime(100);
    return (await demo.requests(urls.legacyWebsocketStatus)).some(({ endedAt }) => endedAt !== undefined);
  };
  await expect.poll(hasNews).toBe(true);
  // Stops half a second before the next poll for news, so that the status question can leave first
  // and the news still overtakes it.
  vi.advanceTimersByTime(POLL_PERIOD - 500);
  const before = await asked();
  await demo.seizeOne(urls.status);
  show(gate);
  await expect.poll(asked).toBe(before + 1);
  await demo.setCameraStatus(depot.server.id, gate.id, { motion: true });
  vi.advanceTimersByTime(500);
  await expect.poll(() => told).toEqual([`${gate.id}`, `${gate.id} motion`]);
  await demo.release(urls.status);
  await expect.poll(countAnswers).toBe(before + 1);
  // The late answer was asked for before the motion. Were it taken, the gate would be told as calm
  // again.
  expect(told.slice(2)).toEqual([]);
});
