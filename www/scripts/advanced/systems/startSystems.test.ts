import { expect, test, vi } from 'vitest';
import { stopTimers } from '../../../../test/browser/stopTimers';
import { urls } from '../../api-v2/head/urls';
import { publish } from '../core/bus';
import { state } from '../state/state';
import { connectSystem } from './connectSystem';
import { StateManager } from './StateManager';
import { startSystems } from './startSystems';
import { startDemoSystems } from './testing/startDemoSystems';

// A page has its address from the beginning.
vi.hoisted(() => history.replaceState(null, '', '#live'));

new StateManager();

test('systems wait for the address, however late they are listed, and what is connected by then is left alone', async () => {
  stopTimers();
  vi.advanceTimersByTime(60_000);
  const { demo, first, second } = await startDemoSystems({ recorders: ['factory', 'warehouse'] });
  const { enabled } = state.localStorageInfo;
  enabled.push(first.server.id, second.server.id);
  void startSystems([first.server.id, second.server.id]);
  connectSystem(first);
  await expect.poll(() => first.loaded).toBe(true);
  const countAsked = async () => (await demo.requests(urls.getCameraList)).length;
  expect(await countAsked()).toBe(1);

  publish('hashDataParsed', true);
  await expect.poll(() => second.loaded).toBe(true);
  expect(await countAsked()).toBe(2);
});
