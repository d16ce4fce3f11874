/*
 * Loads demo recorders in a real page and checks what stays in their records, in `state`, in
 * published events and on the screen. `startDemoSystems` gives each test its systems. The demo's
 * `answer`, `hold` and `release` then decide what a URL brings before `loadSystem` or `logOut`
 * runs. `loadSystem` waits for the cameras alone, so whatever comes without being awaited, such as
 * triggers, shared lists and alerts, is polled for. Only the sorting of maps is checked without
 * any system.
 */
import { hurry } from '@brinmoor/chain';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { passUntilBelieved } from '../../../../test/browser/passUntilBelieved';
import { stopTimers } from '../../../../test/browser/stopTimers';
import * as KZWEB2 from '../../api-v2';
import { subscribe } from '../core/bus';
import { showAlert } from '../kit/modal/showAlert';
import { state } from '../state/state';
import { loadSystem } from './loadSystem';
import { logOut } from './logOut';
import { sortMaps } from './order';
import { progressOf } from './progress';
import { StateManager } from './StateManager';
import { keepSharedLists } from './sharedLists';
import { startDemoSystems } from './testing/startDemoSystems';

const { urls } = KZWEB2;

// Made once, ahead of all tests, which therefore share it and `state`. Nothing keeps the object,
// so only what its constructor sets up counts.
new StateManager();

test('what is listed again stays the same object until the log-out, also a camera that was gone for a while', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  stopTimers();
  await loadSystem(first);
  await expect.poll(() => first.triggers).not.toEqual([]);
  const [camera, gone] = first.cameras;
  const [trigger] = first.triggers;
  if (!camera || !gone || !trigger) throw new Error('The warehouse lacks cameras or soft triggers.');
  const listed = { id: camera.id, name: 'Renamed', disabled: 0 };
  await demo.answer(urls.getCameraList, { body: { success: true, Cameras: [listed] } });
  await demo.setTrigger(first.server.id, trigger.id, true);
  // The list names one camera now, yet both are still there after this load. A list that lacks
  // something has to be believed first, and only then is the missing camera dropped.
  await loadSystem(first);
  expect(first.cameras).toHaveLength(2);
  await passUntilBelieved(() => loadSystem(first));
  expect(first.cameras).toHaveLength(1);
  vi.useRealTimers();
  // `toBe` compares identity: whoever holds the camera sees the new name without fetching the
  // object again.
  expect(first.cameras[0]).toBe(camera);
  expect(camera.name).toBe('Renamed');
  expect(camera.config.camera).toBe(camera);
  expect(first.triggers.find(({ id }) => id === trigger.id)).toBe(trigger);
  await expect.poll(() => trigger.state).toBe(KZWEB2.triggerState.on);

  // A panel may have held it all the time.
  const back = { id: gone.id, name: 'Back again', disabled: 0 };
  await demo.answer(urls.getCameraList, { body: { success: true, Cameras: [listed, back] } });
  await loadSystem(first);
  expect(first.cameras[1]).toBe(gone);
  expect(gone.name).toBe('Back again');
  logOut(first);
  // The demo still lists the same two cameras. Equal names therefore show only that the list was
  // filled again, and it takes the identity check to tell new objects from old ones.
  await loadSystem(first);
  expect(first.cameras.map(({ name }) => name)).toEqual(['Renamed', 'Back again']);
  expect(first.cameras[0]).not.toBe(camera); // whose presets may have been for the other user alone
});

test('a system that somebody else renames is announced with its new name', async () => {
  const { service, first } = await startDemoSystems({ recorders: ['warehouse'] });
  service.websocket = new KZWEB2.LegacyWebSocketHandler(service);
  const renamed = vi.fn();
  subscribe('systemNameChanged', renamed);
  await loadSystem(first);
  const { server } = first;
  // A second object under the same session does the renaming, so `server` can't learn the name
  // from the call itself.
  const elsewhere = server.withSession(server.sessionId);
  const [information] = await resultsOf<[KZWEB2.SystemConfig]>((callback) =>
    elsewhere.getSystemInformation(callback),
  );
  await answerOf((callback) => information.setSystemName(callback, 'Annex'));
  // Compares the whole list of calls, so a second announcement of the same name would fail too.
  await expect.poll(() => renamed.mock.calls).toEqual([[server, 'Annex']]);
  expect(server.name).toBe('Annex');
  service.websocket.close();
});

test('cameras of a system that tells no time zone have no text', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  // The camera asks for its name at the top, but the answer has no `timezone`. Position `top` has
  // to become `none`, and `name` false.
  await demo.answer(urls.getCameraList, {
    body: { Cameras: [{ id: 7, OSD: { position: 'top', name: true } }] },
  });
  await loadSystem(first);
  expect(first.cameras[0]?.osd).toMatchObject({ position: 'none', name: false });
});

test('a system that leaves out the list of its cameras, since it has none, is connected', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  // `Cameras` is absent here, not empty. `loadSystem` takes a system as loaded unless its camera
  // list has failed, so this answer must not count as a failure.
  await demo.answer(urls.getCameraList, { body: { timezone: 1, timezone_minutes: 60 } });
  await loadSystem(first);
  expect([first.loaded, first.cameras]).toEqual([true, []]);
});

test('systems that cannot be had are told of once, in one alert, which goes when they are there', async () => {
  const { demo, first, second } = await startDemoSystems({ recorders: ['depot', 'warehouse'] });
  await demo.answer(urls.getCameraList, { status: 500 });
  const loadAll = () => Promise.all([loadSystem(first), loadSystem(second)]);
  await loadSystem(first);
  await expect.element(page.getByText('You cannot access Harbour Depot right now.')).toBeVisible();
  await loadSystem(second);
  await expect.element(page.getByText('You cannot access Harbour Depot, Warehouse right now.')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // `loadSystem` tells of a failure only where `loginFailed` is still false. Without this reset,
  // the next failures would be no news and no alert would follow.
  for (const entry of state.serversInfo) entry.loginFailed = false;

  // Another alert is open when both systems fail. Theirs must still be seen once this one is
  // closed.
  showAlert('Something else');
  await loadAll();
  await page.getByRole('button', { name: 'OK' }).click();
  const alert = page.getByText('You cannot access Harbour Depot, Warehouse right now.');
  await expect.element(alert).toBeVisible();
  await demo.release(urls.getCameraList);
  await loadAll();
  await expect.element(alert).not.toBeInTheDocument();

  // The success in between has made failure news again, with no reset by hand. The first round
  // brings an alert to close, and the second, which fails just the same, brings none.
  await demo.answer(urls.getCameraList, { status: 500 });
  await loadAll();
  await page.getByRole('button', { name: 'OK' }).click();
  await loadAll();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('what is answered after a log-out is dropped', async () => {
  const { demo, first } = await startDemoSystems({ recorders: ['warehouse'] });
  await demo.hold(urls.getCameraList);
  const loading = loadSystem(first);
  // The request has to be out before the log-out, or else no late answer would be tested.
  await expect.poll(() => demo.requests(urls.getCameraList)).toHaveLength(1);
  logOut(first);
  await demo.release(urls.getCameraList);
  // Waits until the late answer has gone through `loadSystem`, which finds its step outdated and
  // returns before it sets `loaded`.
  await loading;
  expect(first).toMatchObject({ loaded: false, cameras: [], triggers: [] });
  expect(progressOf(first)).toBe('idle');
});

// One test, since what keeps the lists never ends: a second one would tell of them too.
test('a list tells which systems were asked for it, and one that could not be had keeps what belongs to loaded systems', async () => {
  const { demo, service, first, second } = await startDemoSystems({ recorders: ['depot', 'warehouse'] });
  keepSharedLists(service);
  const told: string[][] = [];
  const names: string[][] = [];
  subscribe('serverMapsLoaded', (systems, maps) => {
    told.push(systems.map(({ server }) => server.name));
    names.push(maps.map(({ name }) => name));
  });
  // Holds the first request until the second system is loaded too. Its answer may then speak for
  // the first system alone, and another request has to cover both.
  await demo.hold(urls.map);
  await loadSystem(first);
  await expect.poll(() => demo.requests(urls.map)).toHaveLength(1);
  await loadSystem(second);
  await demo.release(urls.map);
  await expect.poll(() => told).toEqual([[first.server.name], [first.server.name, second.server.name]]);
  const all = names.at(-1);
  expect(all).toContain('Ground floor');

  // Maps can't be fetched when the second system goes. Its own must vanish all the same, while
  // those of the first stay: fewer than before, but not none.
  await demo.answer(urls.map, { status: 500 });
  logOut(second);
  await expect.poll(() => state.failedLists).toEqual(new Set(['maps']));
  expect(names.at(-1)?.length).toBeLessThan(all?.length ?? 0);
  expect(names.at(-1)).not.toEqual([]);

  await demo.release(urls.map);
  hurry();
  await expect.poll(() => state.failedLists).toEqual(new Set());
  // Checked without polling, so the empty list has to be told of during the log-out itself.
  logOut(first);
  expect(names.at(-1)).toEqual([]);
});

test('maps follow the map that they belong to', () => {
  const create = (id: string, name: string, parent?: string) => new KZWEB2.Map(null, id, null, parent, name);
  const maps = [
    create('1', 'Lobby', '2'),
    create('2', 'Building'),
    create('3', 'annex'),
    create('4', 'Cellar', 'gone'),
  ];
  // `annex` precedes `Building`, so case doesn't count. `Lobby` comes first in the input but
  // follows its parent `Building`. `Cellar` names a parent that isn't listed, and is kept
  // nonetheless.
  expect(sortMaps(maps).map(({ name }) => name)).toEqual(['annex', 'Building', 'Lobby', 'Cellar']);
});
