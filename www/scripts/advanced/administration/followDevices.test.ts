import { expect, test, vi } from 'vitest';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../api-v2';
import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { mode } from '../core/types';
import { loadSystem } from '../systems/loadSystem';
import { StateManager } from '../systems/StateManager';
import { startDemoSystems } from '../systems/testing/startDemoSystems';
import { followDevices } from './followDevices';

const { urls } = KZWEB2;

/** Milliseconds between an answer and the next question. */
const PERIOD = 3000;

new StateManager();
followDevices();

test('devices are asked for again while a page of their system is open, and only a change is told', async () => {
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'warehouse'] });
  service.websocket = new KZWEB2.LegacyWebSocketHandler(service);
  for (const system of [first, second]) {
    await loadSystem(system);
    await expect.poll(() => system.devices).not.toEqual([]);
  }
  const told = vi.fn();
  subscribe('deviceListRetrieved', told);
  await demo.forgetRequests();
  stopTimers();
  const listAsked = async () =>
    (await demo.requests(urls.devices)).map(({ query }) => Object.fromEntries(query).s);
  /** Of the latest questions, all are about this system. */
  const waitForQuestions = ({ server: { sessionId } }: SystemRecord) =>
    expect
      .poll(async () => {
        vi.advanceTimersByTime(PERIOD);
        return (await listAsked()).slice(-3);
      })
      .toEqual([sessionId, sessionId, sessionId]);

  publish('loadConfigPage', 'pageSystem', first.server.id);
  await waitForQuestions(first);
  expect(told).not.toHaveBeenCalled();

  const [device] = first.devices;
  if (device) device.model = 'an older one';
  await expect.poll(() => vi.advanceTimersByTime(PERIOD) && told.mock.calls.length).toBe(1);
  expect(device?.model).not.toBe('an older one');

  publish('modeChange', mode.live);
  publish('loadConfigPage', 'pageSystem', second.server.id);
  await waitForQuestions(second);
});
