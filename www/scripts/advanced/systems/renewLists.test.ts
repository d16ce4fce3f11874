import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../api-v2';
import { publish, subscribe } from '../core/bus';
import { mode, sidebar } from '../core/types';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { renewLists } from './renewLists';
import { StateManager } from './StateManager';
import { keepSharedLists } from './sharedLists';
import { startDemoSystems } from './testing/startDemoSystems';

const { urls } = KZWEB2;

new StateManager();

/** The user does something for the first time. */
async function beginRenewing(): Promise<void> {
  const begun = renewLists();
  await userEvent.keyboard('{Shift}');
  await begun;
}

test('a section shows what has changed, once it opens or has been open for long, and hears of nothing else', async () => {
  const { demo, service, first } = await startDemoSystems({ recorders: ['depot'] });
  const told = vi.fn();
  subscribe('serverGroupsLoaded', (_systems, groups) => told(groups.map(({ name }) => name)));
  stopTimers();
  keepSharedLists(service);
  await loadSystem(first);
  await expect.poll(() => told.mock.lastCall?.[0]).toContain('Outside');
  state.modes.main = mode.live;
  await beginRenewing();
  told.mockClear();

  /** Does something until a list has been asked for. */
  const waitForRequest = async (act: () => void, list = urls.groups) => {
    await demo.forgetRequests();
    vi.advanceTimersByTime(2000);
    await expect
      .poll(async () => {
        act();
        return (await demo.requests(list)).length;
      })
      .toBeGreaterThan(0);
  };
  const open = () => publish('sideBarChange', sidebar.groups);
  await waitForRequest(open);
  expect(await demo.requests(urls.getCameraList)).toEqual([]);
  await demo.changeItem(first.server.id, 'groups', 'Outside', { name: 'Yard' });
  await waitForRequest(open);
  await expect.poll(() => told.mock.calls.flat()).toEqual([expect.arrayContaining(['Yard'])]);

  await demo.changeItem(first.server.id, 'groups', 'Yard', { name: 'Garden' });
  await waitForRequest(() => vi.advanceTimersByTime(5000));
  await expect.poll(() => told.mock.lastCall?.[0]).toContain('Garden');

  // Whoever waits for a view that is gone sees it when it is back, wherever the left column is open.
  state.awaited.view = new KZWEB2.View('Gone');
  await waitForRequest(() => vi.advanceTimersByTime(5000), urls.getViewList);

  // The table of soft triggers may be open beside a search.
  state.modes.main = mode.search;
  await waitForRequest(() => vi.advanceTimersByTime(5000), urls.trigger);

  // Nothing else tells the tree of the configuration that a colleague has enabled a single camera of a device.
  state.modes.main = mode.configuration;
  await waitForRequest(() => vi.advanceTimersByTime(5000), urls.getCameraList);
});

test('a page of the configuration asks for what its own system has, and not for all others', async () => {
  const { demo, first, second } = await startDemoSystems({ recorders: ['factory', 'warehouse'] });
  stopTimers();
  for (const system of [first, second]) {
    await loadSystem(system);
    await expect.poll(() => system.devices).not.toEqual([]);
  }
  state.modes.main = mode.configuration;
  await beginRenewing();
  vi.advanceTimersByTime(2000);
  await demo.forgetRequests();
  publish('loadConfigPage', 'pageSystem', second.server.id);
  await expect.poll(() => demo.requests(urls.devices)).not.toEqual([]);
  const asked = (await demo.requests(urls.getCameraList)).map(({ query }) => Object.fromEntries(query).s);
  expect(asked).toEqual([second.server.sessionId]);
});
