/*
 * Checks how tours from several recorders become one, and how the tour running in the panel group
 * `live` keeps its step, its owners and its stored form while recorders come and go. The tests
 * dispatch the actions that a recorder's answer or a user's tap would cause, then read the result
 * from the getters of `TourStore`. Small helpers play the part of a recorder that lists its
 * folders, tours and views. Mostly the order of the actions is what is tested, so moving a listing
 * before or after `setTour` changes what a test proves.
 */
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder, listRecorders } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import TourActions from '../actions/TourActions';
import ViewActions from '../actions/ViewActions';
import { getServerKey } from '../types/StoreUtils';
import { listAwaitedKeys } from './awaitRecorders';
import TourStore from './TourStore';

// The stores are shared by the tests here, so tours, recorders and the running tour would
// otherwise pass from one test into the next.
beforeEach(ApplicationActions.resetAllData);

/** A recorder tells of the tour "Round" in the folder "Nights", which it numbers in its own way. */
function listRound(
  server: KZWEB2.Server | undefined,
  folderId: string,
  steps: Readonly<Record<number, string>>,
) {
  if (!server) throw new Error('There is no such recorder.');
  const nights = new KZWEB2.TourFolder(folderId, 'Nights', '0');
  // Integer keys are enumerated in ascending order, whatever the order in the literal: `{ 3: 'C',
  // 1: 'A', 2: 'B' }` gives the items A, B, C.
  const items = Object.entries(steps).map(([index, view]) => new KZWEB2.TourItem(Number(index), 5, view));
  const folders = [new KZWEB2.TourFolder('0', '', '0'), nights];
  TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Round', nights, items)], folders);
}

/**
 * Made of names alone. That is why folder "7" of one recorder and folder "4" of another can hold
 * the same tour.
 */
const ID = 'Nights\nRound';
const getViews = () => TourStore.getTour(ID)?.items.map(({ view }) => view);

test('a tour that several recorders have is one, to which each adds the steps that are missing', () => {
  const [first, second] = listRecorders(2);
  listRound(first, '7', { 3: 'C', 1: 'A', 2: 'B' });
  listRound(second, '4', { 2: 'B', 4: 'D' });
  // Step 2 is known from the first recorder, so the second one adds only D.
  expect(getViews()).toEqual(['A', 'B', 'C', 'D']);
  expect(TourStore.getSortedTours()).toMatchObject([
    { item: { name: 'Nights' }, children: [{ path: ID, item: { name: 'Round' } }] },
  ]);

  const [tour] = TourStore.getTours();
  TourActions.setTour({ id: 'live', tour });
  TourActions.updateTourProgress({ id: 'live', progress: 3 });
  // Identity matters here, not mere equality: starting a tour and reporting its progress must not
  // build the merged tour anew.
  expect(TourStore.getTours()[0]).toBe(tour);

  // The steps build on each other, as array elements are evaluated in order. Of four steps, going
  // back from 0 wraps to 3 and going on wraps to 0. An index of 7 falls back to 0, where a
  // remainder would give 3, and -1 means the last step.
  const go = (step: () => void) => {
    step();
    return TourStore.getActiveTourDisplayIndex('live');
  };
  expect([
    go(() => TourActions.previousView('live')),
    go(() => TourActions.nextView('live')),
    go(() => TourActions.setTourDisplayIndex({ panelGroupId: 'live', index: 7 })),
    go(() => TourActions.setTourDisplayIndex({ panelGroupId: 'live', index: -1 })),
  ]).toEqual([3, 0, 0, 3]);
  // D goes with its recorder. Index 3 then lies outside the three steps left, so the display
  // returns to 0.
  if (second) ServerActions.disableServer(second);
  expect([getViews(), TourStore.getActiveTourDisplayIndex('live')]).toEqual([['A', 'B', 'C'], 0]);
  // With no recorder left to list it the tour is gone, but its ID is kept.
  if (first) ServiceActions.disableService(first.service);
  expect([TourStore.getActiveTour('live'), TourStore.getActiveTourId('live')]).toEqual([undefined, ID]);
});

// At first only C and D are listed, at 0 and 1. A and B then push them to 2 and 3, so a kept index
// would show A instead of C, or B instead of D. From D the next step wraps to A.
test.each([
  { at: 'C', steps: 0, next: 'D' },
  { at: 'D', steps: 1, next: 'A' },
])(
  'a recorder that lists its part of a tour late leaves the step $at as it is, and $next follows',
  (given) => {
    const [first, second] = listRecorders(2);
    const views = ['C', 'A', 'B', 'D'].map((name) => new KZWEB2.View(name));
    if (second) ViewActions.fetchViewsSuccess(second, views, []);
    listRound(second, '4', { 3: 'C', 4: 'D' });
    TourActions.setTour({ id: 'live', tour: TourStore.getTours()[0] });
    for (let step = 0; step < given.steps; step++) TourActions.nextView('live');
    const getStep = () => TourStore.getActiveTourItem('live')?.view;
    listRound(first, '7', { 1: 'A', 2: 'B' });
    expect(getStep()).toBe(given.at);
    TourActions.nextView('live');
    expect(getStep()).toBe(given.next);
  },
);

test('a tour that runs goes on as it was when its recorder lists it no more, until the next log-in', () => {
  const [server] = listRecorders(1);
  if (!server) throw new Error('There is no recorder.');
  listRound(server, '7', { 1: 'A', 2: 'B' });
  TourActions.setTour({ id: 'live', tour: TourStore.getTours()[0] });
  TourActions.nextView('live');
  const getShown = () =>
    TourStore.getActiveTour('live')?.items[TourStore.getActiveTourDisplayIndex('live')]?.view;
  // Two answers in a row lack the tour, one with another tour and one empty. Neither may end what
  // is running, though `getTour` no longer finds it.
  TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Walk')], []);
  TourActions.fetchToursSuccess(server, [], []);
  expect([getShown(), TourStore.getTour(ID)]).toEqual(['B', undefined]);
  TourActions.nextView('live');
  expect(getShown()).toBe('A');
  ServerActions.disconnectServer(server);
  expect(getShown()).toBe(undefined);
});

test('at a site of many recorders, a step whose view is gone has no view read once more for each of them', () => {
  const servers = listRecorders(20);
  let reads = 0;
  for (const server of servers) {
    const view = new KZWEB2.View('A');
    const { items } = view;
    // Hands out the original list and counts the access. `items` has to be taken beforehand, or
    // the getter would call itself.
    Object.defineProperty(view, 'items', { get: () => [items, reads++][0] });
    ViewActions.fetchViewsSuccess(server, [view], []);
    listRound(server, '7', { 1: 'A', 2: 'gone' });
  }
  TourActions.setTour({ id: 'live', tour: TourStore.getTours()[0] });
  // Reads made while setting up don't count.
  reads = 0;
  ViewActions.fetchViewsSuccess(servers[0] as KZWEB2.Server, [new KZWEB2.View('A')], []);
  expect(TourStore.getStepView('live', 'gone')).toBeUndefined();
  // The answer above replaced one counted view, which leaves 19. Reading these once for each of 20
  // recorders would make 380 reads, far over the limit of 80.
  expect(reads).toBeLessThan(4 * servers.length);
});

test('the tour of a site that was removed goes on when that is entered once more', () => {
  const enter = (url: string) => {
    const { server } = listRecorder(addService(url));
    // Both entries carry the same serial number, though the site is added anew each time.
    server.detailInfo = Object.assign(new KZWEB2.ServerDetailInfo(), { serialNo: 'G-1' });
    ServiceActions.fetchServersSuccess(server.service, [server]);
    ServerActions.enableServer(server);
    listRound(server, '7', { 1: 'A' });
    return server;
  };
  const before = enter('http://gate.example');
  TourActions.setTour({ id: 'live', tour: TourStore.getTours()[0], ownerKeys: [getServerKey(before)] });
  // Collected while the site still exists, and handed over only after its deletion.
  const awaited = listAwaitedKeys(before.service);
  ServiceActions.deleteService(before.service);
  ServiceActions.awaitRecorders(awaited);
  expect(TourStore.getActiveTour('live')).toBeUndefined();
  const after = enter('http://gate.example');
  // The stored owner has to be the recorder as entered the second time.
  expect(TourStore.toStorageData()).toEqual({ current: { id: ID, ownerKeys: [getServerKey(after)] } });
  expect(TourStore.getActiveTour('live')).toBeDefined();
});

test.each([
  { form: 'now', current: { id: ID } },
  { form: 'in earlier versions', current: { name: 'Round', folderId: 2 } },
  { form: 'in earlier versions, as a text,', current: { name: 'Round', folderId: '2' } },
])(
  'a live tour as it is stored $form plays again once it is listed, and stays stored until then',
  ({ current }) => {
    const [first, second] = listRecorders(2);
    ApplicationActions.applyRestoreData({ tours: { current } });
    // This recorder has a "Round" too, but in "Days", which it numbers "2" itself. The stored 2
    // must not be taken for that number: it fits "Nights", listed second, whose own number is "9".
    TourActions.fetchToursSuccess(...answerWithout(first));
    expect(TourStore.getActiveTour('live')).toBeUndefined();
    // A folder number stored as text is expected back as a number.
    expect(TourStore.toStorageData().current).toMatchObject({
      ...current,
      ...('name' in current && { folderId: 2 }),
    });

    listRound(second, '9', { 1: 'A' });
    expect(TourStore.getActiveTour('live')).toBe(TourStore.getTour(ID));
    expect(TourStore.getActiveTourPlayState('live')).toBe(true);
    // Once found, the tour is stored by ID, whatever the earlier form. The owners are empty, as
    // none were stored.
    expect(TourStore.toStorageData()).toEqual({ current: { id: ID, ownerKeys: [] } });
    TourActions.removeTour('live');
    expect(TourStore.toStorageData()).toEqual({});
  },
);

/** A recorder whose one folder takes the first number. */
function answerWithout(server: KZWEB2.Server | undefined): Parameters<typeof TourActions.fetchToursSuccess> {
  if (!server) throw new Error('There is no such recorder.');
  const folders = [new KZWEB2.TourFolder('0', '', '0'), new KZWEB2.TourFolder('2', 'Days', '0')];
  return [server, [new KZWEB2.Tour('Round', folders[1])], folders];
}

/** Has a recorder list the tour "Round" with the view "Entrance", which has a camera in each of these panels. */
function listEntrance(server: KZWEB2.Server, ...slots: readonly number[]): void {
  // Each number serves as panel and as camera, so recorders given different numbers fill different
  // panels.
  const items = slots.map((slot) => new KZWEB2.ViewSlotItem(slot, server, KZWEB2.Camera, slot));
  ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Entrance', null, items, 4)], []);
  TourActions.fetchToursSuccess(
    server,
    [new KZWEB2.Tour('Round', null, [new KZWEB2.TourItem(1, 5, 'Entrance')])],
    [],
  );
}

const startRound = () => {
  const [tour] = TourStore.getTours();
  const tree = TourStore.getTree();
  // The owners are those known at the start; a recorder that lists the tour later is not among
  // them.
  TourActions.setTour({ id: 'live', tour, ownerKeys: tour && tree.getOwnerKeys(tour) });
};
const getRecorders = () =>
  TourStore.getStepView('live', 'Entrance')?.items.map(({ serverInstance }) => serverInstance?.id);

test('a tour that two recorders share stays theirs when another shop answers late', () => {
  const [shop, gate, yard] = listRecorders(3) as [KZWEB2.Server, KZWEB2.Server, KZWEB2.Server];
  listEntrance(gate, 0);
  listEntrance(yard, 1);
  startRound();
  expect(getRecorders()).toEqual(['1', '2']);
  // The shop has a camera for panels 0 and 1 as well, so it would show up in the result if it were
  // let in.
  listEntrance(shop, 0, 1, 2);
  expect(getRecorders()).toEqual(['1', '2']);
});

test('a shared tour goes on without the recorder that was the first to answer', () => {
  const [gate, yard] = listRecorders(2) as [KZWEB2.Server, KZWEB2.Server];
  listEntrance(gate, 0);
  startRound();
  // Unlike the shop above, the yard does take over after the start, because the only owner is then
  // disconnected.
  listEntrance(yard, 1);
  ServerActions.disconnectServer(gate);
  expect(getRecorders()).toEqual(['1']);
});
