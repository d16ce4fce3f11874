/*
 * Checks by searching that a new resource key arrives in two ways after the demo service has ended
 * its sessions: through the interval of keepResourceKey, and after a message that a system is no
 * longer loaded.
 */
import { expect, test, vi } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { urls } from '../../api-v2/head/urls';
import { getSearch } from '../../api-v2/search/getSearch';
import { publish } from '../core/bus';
import { loadSystem } from './loadSystem';
import { keepResourceKey } from './ownService';
import { StateManager } from './StateManager';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test('a restart of the web service makes a new key, with which searches go on', async () => {
  const { demo, service, first } = await startDemoSystems({ recorders: ['depot'] });
  await loadSystem(first);
  // Comes before keepResourceKey, so that its interval runs on the timers that the test later
  // advances by 60,000 ms, one whole period.
  stopTimers();
  keepResourceKey(service);
  const search = async () => {
    const end = new Date();
    const start = new Date(+end - 60_000);
    const [{ success }] = await answerOf((callback) =>
      getSearch(callback, first.cameras.slice(0, 1), start, end),
    );
    return success;
  };
  expect(await search()).toBe(true);
  await demo.endSessions();
  expect(await search()).toBe(false);
  vi.advanceTimersByTime(60_000);
  await expect.poll(search).toBe(true);

  await demo.endSessions();
  // Only key requests from here on count below: however many searches fail meanwhile, one request
  // must do.
  await demo.forgetRequests();
  publish('serverLoaded', first.server.id, false); // another system has lost its session with the restart
  await expect.poll(search).toBe(true);
  expect(await demo.requests(urls.resourceKey)).toHaveLength(1);
});
