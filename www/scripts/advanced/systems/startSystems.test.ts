/*
 * Starts two systems and connects the first one by itself in the same task. Each must end up
 * loaded with a single reading of its cameras.
 */
import { expect, test } from 'vitest';
import { urls } from '../../api-v2/head/urls';
import { state } from '../state/state';
import { connectSystem } from './connectSystem';
import { StateManager } from './StateManager';
import { startSystems } from './startSystems';
import { startDemoSystems } from './testing/startDemoSystems';

new StateManager();

test('a start leaves alone what the address connects in the same task', async () => {
  const { demo, first, second } = await startDemoSystems({ recorders: ['factory', 'warehouse'] });
  const { enabled } = state.localStorageInfo;
  enabled.push(first.server.id, second.server.id);
  // Not awaited: it pauses at its `await undefined`, so the next line runs before it checks which
  // systems are still idle.
  void startSystems([first.server.id, second.server.id]);
  connectSystem(first);
  await expect.poll(() => [first.loaded, second.loaded]).toEqual([true, true]);
  // A system loaded twice would put its session in here twice.
  const asked = (await demo.requests(urls.getCameraList)).map(({ query }) => Object.fromEntries(query).s);
  expect(asked).toEqual([first.server.sessionId, second.server.sessionId]);
});
