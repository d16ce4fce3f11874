/*
 * Checks in a real browser how the page follows the list of systems that a demo web service keeps:
 * names, arrivals, removals, returns and lost rights. `start` builds a service and lists its
 * systems; a test then changes the demo, calls `renew` or moves the clock on, and compares the
 * state and the screen. The managers, the panels and the tree are made once and serve all tests,
 * as does `state`, so what a test leaves there would reach the next one.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { LoggedRequest } from '../../../../demo/RequestSteering';
import type { RecorderName } from '../../../../demo/steering';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import { passUntilBelieved } from '../../../../test/browser/passUntilBelieved';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../api-v2';
import { openPage } from '../administration/testing/openPage';
import { ConfigTree } from '../administration/tree/ConfigTree';
import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { mode } from '../core/types';
import { followNews } from '../items/statusNews';
import { getLiveWish } from '../items/wish/LiveWish';
import { PanelManager } from '../panels/PanelManager';
import { ModeToggle } from '../shell/ModeToggle';
import { getLoadedSystems, getSystem } from '../state/queries';
import { state } from '../state/state';
import { connectSystem } from './connectSystem';
import { keepSystems } from './keepSystems';
import { StateManager } from './StateManager';
import { serviceLinks } from './serviceLinks';
import { startSystems } from './startSystems';
import { UiState } from './UiState';

const { urls } = KZWEB2;

new UiState();
new StateManager();
const room = document.createElement('div');
const [container, node] = [document.createElement('div'), document.createElement('div')];
room.style.cssText = 'position: fixed; right: 0; width: 300px; height: 300px';
room.append(container);
document.body.append(room, node);
new PanelManager({ container });
new ConfigTree({ node });
// Only the systems that a list has added are handed on. This is how one that comes back gets
// connected without a further `connectSystem`.
subscribe(
  'serverListRetrieved',
  (_systems, added) => void startSystems(added.map(({ server }) => server.id)),
);

/** Lists the systems of a web service, as the page does at its start, and has those connected that need no log-in. */
async function start(recorders: readonly RecorderName[]) {
  const demo = await startDemo({ anyOrigin: true, recorders });
  const service = new KZWEB2.Service(demo.url);
  const websocket = new KZWEB2.LegacyWebSocketHandler(service);
  Object.assign(service, { ignoreXss: true, csrf: true, websocket });
  await answerOf((callback) => service.getResourceKey(callback));
  // Registered before the systems are listed, so that it also runs when the poll below fails. The
  // lists are emptied in place, since others hold the same arrays.
  onTestFinished(() => {
    websocket.close();
    state.serversInfo.length = 0;
    state.localStorageInfo.enabled.length = 0;
    localStorage.clear();
  });
  // Has to come before `keepSystems`, so that the waits it begins run on the clock that the tests
  // move by hand.
  stopTimers();
  keepSystems(service);
  await expect.poll(() => state.serversInfo.length).toBe(recorders.length);
  const renew = () => passUntilBelieved(() => serviceLinks.systems?.join());
  return { demo, renew };
}

test('the list of systems shows which ones there are, and by which names', async () => {
  const { demo, renew } = await start(['factory', 'warehouse']);
  await openPage('pageSystems');
  // Leaves out the heading and keeps the order on the screen, so that each comparison checks the
  // sorting as well.
  const rows = () =>
    page
      .getByRole('table')
      .getByRole('row')
      .elements()
      .slice(1)
      .map((row) => row.querySelector('.name')?.textContent?.trim());
  await expect.poll(rows).toEqual(['Factory', 'Warehouse']);
  const [factory, warehouse] = state.serversInfo.map(({ instance }) => instance.server);
  if (!factory || !warehouse) throw new Error('The web service lacks a system.');

  const renamed = vi.fn();
  subscribe('systemNameChanged', renamed);
  await demo.renameRecorder(factory.id, 'Yard');
  await renew();
  // 'Factory' stood before 'Warehouse' and 'Yard' comes after it, so the new name also moves the
  // row, and `state.serversInfo` has to change its order likewise.
  await expect.poll(rows).toEqual(['Warehouse', 'Yard']);
  expect(renamed.mock.calls).toEqual([[factory, 'Yard']]);
  expect(state.serversInfo.map(({ instance }) => instance.server)).toEqual([warehouse, factory]);

  // Takes down the names during the event: the mock keeps only references to the records, whose
  // names may have changed by the time they are compared.
  const listed = vi.fn((...lists: SystemRecord[][]) =>
    lists.map((systems) => systems.map(({ server }) => server.name)),
  );
  subscribe('serverListRetrieved', listed);
  await demo.removeRecorder(factory.id);
  await demo.addRecorder('testRoom');
  await renew();
  await expect.poll(rows).toEqual(['Test Room', 'Warehouse']);
  // The first list holds every system, the second only the new one. As the last call counts, the
  // removal of 'Yard' from the table must not have raised this event again.
  expect(listed).toHaveLastReturnedWith([['Test Room', 'Warehouse', 'Yard'], ['Test Room']]); // it was believed to be there
  // `toContain` compares by identity, so a new record for the same system would fail here.
  expect(listed.mock.lastCall?.[0]).toContain(getSystem(warehouse.id));
  await expect.element(page.getByText('of 2 connected')).toBeVisible();
});

test('a system that the web service has no more leaves its place on the panels, and is connected again when it is back', async () => {
  const { demo, renew } = await start(['testRoom', 'warehouse']);
  for (const { instance } of state.serversInfo) connectSystem(instance);
  await expect.poll(() => getLoadedSystems()).toHaveLength(2);
  const [gone] = getLoadedSystems();
  const [camera] = gone?.cameras ?? [];
  if (!gone || !camera) throw new Error('The test room has no cameras.');
  const { id } = gone.server;
  publish('modeChange', mode.live);
  publish('attachItemPanel', 0, camera);
  const { enabled } = state.localStorageInfo;
  expect(enabled).toContain(id);

  await demo.removeRecorder(id);
  await renew();
  expect(getSystem(id)).toBeUndefined();
  expect(getLoadedSystems()).toHaveLength(1);
  await expect.element(page.getByText('Not available on Test Room.')).toBeVisible();
  // The user's choice outlasts the system's absence, and nothing below connects it by hand.
  expect(enabled).toContain(id);

  // While the other one is polled, nobody asks it for anything, also when the user comes back to the panel.
  publish('attachItemPanel', 0, camera, true);
  followNews(
    vi.fn(),
    getLoadedSystems().map(({ server }) => ({ server, kind: 'trigger' })),
  );
  // Each try moves the clock on by three seconds until the other system has been asked more than
  // three times. That proves that polling went on, so silence about the lost system means
  // something.
  const pollOther = async () => {
    await demo.forgetRequests();
    await expect
      .poll(async () => {
        vi.advanceTimersByTime(3000);
        return (await demo.requests(urls.trigger)).length;
      })
      .toBeGreaterThan(3);
  };
  await pollOther(); // until then, something may still be on its way
  // Begins by forgetting the requests of the first round, so only those of this one are examined.
  await pollOther();
  const isForGone = ({ query }: LoggedRequest) => query.some(([, value]) => value === id);
  // Compares paths instead of a count, so that a failure names what was still asked.
  expect((await demo.requests()).filter(isForGone).map(({ path }) => path)).toEqual([]);

  await demo.addRecorder('testRoom');
  await renew();
  await expect.poll(() => getLoadedSystems()).toHaveLength(2);
  // `createSystem` finds a record by its `Server` object, so this holds only if that object has
  // come back too. The camera on the panel belongs to this record.
  expect(getSystem(id)).toBe(gone);
  expect(state.currentPanelItems.items).toEqual([camera]);
  await expect.element(page.getByText('Not available on Test Room.')).not.toBeInTheDocument();
});

test('a system that a link names is looked for, also by a browser that has never connected it', async () => {
  publish('modeChange', mode.live);
  const wish = getLiveWish();
  onTestFinished(() => wish.end());
  // The link names system '20' before anything is listed, and the first list has only the
  // warehouse.
  wish.show(new KZWEB2.View('', null, [new KZWEB2.ViewSlotItem('1', null, KZWEB2.Camera, 0, null, '20')]));
  const { demo } = await start(['warehouse']);
  await demo.addRecorder('testRoom');
  // No `renew` here: the page has to look again by itself as time passes.
  vi.advanceTimersByTime(5000);
  await expect.poll(() => getSystem('20')?.server.name).toBe('Test Room');
});

test("what a system that is open to all allows no more isn't offered any more", async () => {
  const { demo, renew } = await start(['warehouse']);
  const [live, search, configuration] = [1, 2, 3].map(() => document.createElement('button'));
  new ModeToggle({ live, search, configuration });
  for (const { instance } of state.serversInfo) connectSystem(instance);
  await expect.poll(() => search?.className).toBe('');
  await demo.takeRights(getLoadedSystems()[0]?.server.id ?? '', 'search');
  await renew();
  await expect.poll(() => search?.className).toBe('hide');
  // Only the right to search was taken. Hiding all buttons would pass the check above, but not
  // this one.
  expect(live?.className).toBe('');
});
