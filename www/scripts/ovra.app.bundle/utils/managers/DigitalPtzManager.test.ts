/*
 * Drives DigitalPtzManager through the application's actions and compares two sides: what the
 * panel store shows, and which views the demo site holds open. The helper startCanteen puts a
 * camera into slot 0 of the live page and hands out the probes. The tests then wish for a view,
 * disturb it by swaps, page events, refusals or new log-ins, and poll until both sides have
 * settled. The stores are shared by the whole module, so forgetRun is called before each test and
 * again at its end.
 */
import { hurry } from '@brinmoor/chain';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { resultsOf } from '../../../../../test/browser/answerOf';
import { nextTurn } from '../../../../../test/browser/connectedSite';
import { startDepot } from '../../../../../test/browser/depot';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { watchLog } from '../../../../../test/browser/watchLog';
import * as KZWEB2 from '../../../api-v2';
import CameraActions from '../../actions/CameraActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import PanelStore from '../../stores/PanelStore';
import { Camera } from '../../types/Camera';
import { PTZControlDirections } from '../../types/PtzTypes';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { describeTarget } from '../eventMonitoring/eventContent';
import { DigitalPtzManager } from './DigitalPtzManager';

beforeEach(forgetRun);

const { urls } = KZWEB2;
const { dewarp, panorama, dualView } = KZWEB2.digitalPtzTypes;
const { base } = KZWEB2.userPermissions.livePermissions;

/**
 * It throws on an empty panel instead of returning undefined. Within expect.poll that only means
 * another try, so a test can wait for a panel that is yet to be filled.
 */
const getShown = (slot = 0) => {
  const shown = PanelStore.getCameraForSlot('live', slot);
  if (!shown) throw new Error(`Panel ${slot} is empty.`);
  return shown;
};
const getKind = (slot = 0) => getShown(slot).camera.getDigitalPtzType();
/**
 * The wish names whatever the panel shows now. Once a view is there, that is the camera of the
 * view and not the canteen, so a second wish starts from the first view.
 */
const want = (type: string) =>
  PanelActions.createDigitalPtzForSlot({ id: 'live', slot: 0, camera: getShown().camera, type });

/** The canteen in focus on the live page, with a further stream. */
async function startCanteen() {
  const { demo, depot, fetchCamera } = await startDepot();
  const manager = new DigitalPtzManager();
  // Registered before the first request for a camera, so that the manager is also cleaned up when
  // the rest of the set-up or the test fails.
  onTestFinished(() => {
    forgetRun();
    manager.cleanup();
  });
  const other = new Camera(await fetchCamera('aisle'));
  const canteen = new Camera(await fetchCamera('canteen'), [other]);
  PanelActions.setCamera({ id: 'live', slot: 0, camera: canteen });
  PanelActions.setFocusCamera({ groupId: 'live', slot: 0, camera: canteen });
  const openKinds = async () => (await demo.openViews(depot.id)).map(({ kind }) => kind);
  // Views are also asked about and placed under this path. Only a request with a type in its query
  // asks for a new view, so the others don't count.
  const countWishes = async () =>
    (await demo.requests(urls.digitalPtz)).filter(({ query }) => query.some(([name]) => name === 'type'))
      .length;
  // By itself this repeats the log-in while the session lives on, so the views on the server
  // outlast it. Only logInAnew ends them first.
  const logIn = () => ServerActions.performLoginSuccess(depot, ServerLoginTypes.none);
  /** After all sessions have ended, and with them the views. */
  const logInAnew = async () => {
    await demo.endSessions();
    logIn();
  };
  const fetchCameras = async () =>
    (await resultsOf<[KZWEB2.Camera[]]>((callback) => depot.getCameras(callback)))[0];
  return { demo, depot, canteen, other, openKinds, countWishes, fetchCameras, logIn, logInAnew };
}

test('a view lasts as long as some panel shows it, also while two panels swap', async () => {
  const { canteen, openKinds } = await startCanteen();
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  want(panorama);
  await expect.poll(getKind).toBe(panorama);
  await expect.poll(openKinds).toEqual([panorama]);

  const { key } = getShown().camera;
  // The argument is read at once, while slot 0 still has the view, but the panel is set only after
  // the deletion below. For a moment no panel shows the view, and still the same key has to turn
  // up in slot 1. The slot has to follow the spread, which brings along slot 0.
  PanelActions.setCamera.defer({ ...getShown(), id: 'live', slot: 1 });
  PanelActions.deleteCamera({ id: 'live', slot: 0 });
  await expect.poll(() => getShown(1).camera.key).toBe(key);
  // The panel gets the very same camera object back at once, whereas the view on the server goes a
  // little later and has to be polled for.
  PanelActions.deleteDigitalPtzForSlot({ id: 'live', slot: 1 });
  expect(getShown(1).camera).toBe(canteen);
  await expect.poll(openKinds).toEqual([]);
});

test('whoever may turn no camera can look around in a view all the same', async () => {
  const { depot, logIn } = await startCanteen();
  // With nothing but the base permission, the ptz display expected below can only come from the
  // view.
  depot.setPassthroughGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions([base])));
  logIn();
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  expect(PanelStore.getDisplay('live').ptz).toBe(true);
});

test('a page that goes leaves no view behind, and gets it again when it is shown once more', async () => {
  const { openKinds, countWishes } = await startCanteen();
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  window.dispatchEvent(new Event('beforeunload')); // which may be broken off
  window.dispatchEvent(new PageTransitionEvent('pageshow')); // as at every start
  // Gives a wrong reaction the time to show. A deletion would leave no open view, and a view made
  // anew would raise the count to 2.
  await nextTurn();
  expect([await openKinds(), await countWishes()]).toEqual([[dewarp], 1]);
  window.dispatchEvent(new Event('pagehide'));
  await expect.poll(openKinds).toEqual([]);
  // A persisted pageshow means that the browser has brought back the page with its old state.
  // Nothing starts afresh then, so the view that went with pagehide has to be asked for again.
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  await expect.poll(openKinds).toEqual([dewarp]);
});

test('a view that comes too late is deleted, and the panel keeps what it has got meanwhile', async () => {
  const { demo, other, openKinds, countWishes } = await startCanteen();
  await demo.hold(urls.digitalPtz);
  want(dewarp);
  // Waits until the first request is really under way. Otherwise the second wish might replace it
  // before it was sent, and no late answer would come.
  await expect.poll(countWishes).toBe(1);
  want(dualView);
  await expect.poll(countWishes).toBe(2);
  await demo.release(urls.digitalPtz);
  await expect.poll(getKind).toBe(dualView);
  await expect.poll(openKinds).toEqual([dualView]);

  await demo.hold(urls.digitalPtz);
  want(panorama);
  await expect.poll(countWishes).toBe(3);
  PanelActions.setCamera({ id: 'live', slot: 0, camera: other });
  await demo.release(urls.digitalPtz);
  // Two views have to go here: the dual view that the panel showed until now, and the panorama
  // that arrives after the panel has turned to the other camera.
  await expect.poll(openKinds).toEqual([]);
  expect(getShown().camera).toBe(other);
});

test('of two views that follow each other, only the position stored with the second counts', async () => {
  const { demo, canteen, openKinds, countWishes } = await startCanteen();
  const layout = PanelStore.getLayout('live');
  const show = (id: string) => {
    const view = new KZWEB2.View(id, null, [], 1, null, 0, null, '', id);
    // Both views have the same type, so the kind can't tell which one has won. The ids differ, and
    // the comparison with the second one below relies on that.
    const digitalPtzView = new KZWEB2.DigitalPtzView(panorama, { view, slotIndex: 0 });
    const cameras = [{ camera: canteen, slot: 0, digitalPtzView }];
    PanelActions.setView({ id: 'live', layout, view, cameras });
    return digitalPtzView;
  };
  await demo.hold(urls.digitalPtz);
  show('first');
  await expect.poll(countWishes).toBe(1);
  const second = show('second');
  await expect.poll(countWishes).toBe(2);
  await demo.release(urls.digitalPtz);
  await expect.poll(getKind).toBe(panorama);
  expect(getShown().camera.source).toMatchObject({ digitalPtzView: second });
  // A leftover of the first view would show up as a second panorama in this list.
  await expect.poll(openKinds).toEqual([panorama]);
  PanelActions.clearPanelGroup('live');
  await expect.poll(openKinds).toEqual([]);
});

test('a view that is refused is asked for again until it is there, or the user ends that', async () => {
  const { demo, canteen, openKinds, countWishes } = await startCanteen();
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  const readLog = await watchLog('DigitalPtzManager');
  const wishes = { path: urls.digitalPtz, method: 'GET' };
  // Holds for each such request until the release, so repeated attempts are refused as well.
  await demo.answer(wishes, { body: { success: false } });
  want(panorama);
  await expect.poll(() => getShown().camera).toBe(canteen);
  expect(PanelStore.getDisplay('live').ptz).toBe(false);
  expect(await readLog()).toEqual(['Could not create Digital PTZ: An error occurred.']);
  await demo.release(wishes);
  // No new wish is made here: the panorama has to come from the attempt that is still pending.
  hurry();
  await expect.poll(getKind).toBe(panorama);

  await demo.answer(wishes, { body: { success: false } });
  want(dualView);
  await expect.poll(() => getShown().camera).toBe(canteen);
  // The panel already shows the plain camera again, so this changes nothing to be seen. It ends
  // the pending attempts for the dual view.
  PanelActions.deleteDigitalPtzForSlot({ id: 'live', slot: 0 });
  await demo.release(wishes);
  await expect.poll(openKinds).toEqual([]);
  hurry();
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  // The first dewarp, the refused panorama, its repetition, the refused dual view and the last
  // dewarp make 5. A further attempt for the dual view would make it 6.
  expect(await countWishes()).toBe(5); // and none more for the one that was given up
});

test('a view that has moved is made again where it was after a new log-in, however often that fails', async () => {
  const { demo, canteen, openKinds, logInAnew } = await startCanteen();
  want(panorama);
  await expect.poll(getKind).toBe(panorama);
  const first = getShown();
  const move = (direction: 'i' | 'none') => CameraActions.ptzMove({ camera: first.camera, direction });
  // The first call starts the zoom and the second stops it. The part shown changes only some time
  // later, hence the poll below.
  move(PTZControlDirections.zoomIn);
  move(PTZControlDirections.none);
  const getPart = () => getShown().digitalPtzView?.rectangle;
  const whole = getPart();
  await expect.poll(getPart).not.toEqual(whole);
  const moved = getPart();

  await logInAnew();
  await expect.poll(() => getShown().camera.key).not.toBe(first.camera.key);
  await expect.poll(openKinds).toEqual([panorama]);
  const read = () => demo.requests(urls.digitalPtz);
  const placed = (await read()).find(({ form }) => form.some(([name]) => name === 'w'))?.form;
  // Form values are text, so the numbers of the rectangle are turned into strings for the
  // comparison.
  expect(Object.fromEntries(placed ?? [])).toMatchObject({ x: `${moved?.x}`, w: `${moved?.width}` });

  const wishes = { path: urls.digitalPtz, method: 'GET' };
  await demo.answer(wishes, { body: { success: false } });
  await logInAnew();
  await expect.poll(() => getShown().camera).toBe(canteen);
  // While the panel has to do with the plain camera, the stored live view still knows type and
  // place. The next attempt that succeeds can therefore end up at the same rectangle.
  expect(PanelStore.getStoredLiveView().items[0]?.digitalPtz).toMatchObject({
    type: panorama,
    left: moved?.x,
    width: moved?.width,
  });
  await demo.release(wishes);
  hurry();
  await expect.poll(getKind).toBe(panorama);
  expect(getPart()).toEqual(moved);
});

const recall = (id: string) =>
  CameraActions.recallPtzPreset({ camera: getShown().camera, preset: new KZWEB2.PtzPreset(id, '') });

test.each<{ by: string; open: (canteen: Camera) => unknown }>([
  {
    by: 'the user',
    async open() {
      want(dewarp);
      await expect.poll(getKind).toBe(dewarp);
      recall('2');
    },
  },
  {
    by: 'an event',
    open({ source }) {
      // Narrows the type for describeTarget. Should it ever return here, no preset would be
      // recalled, and the first poll of the test would fail.
      if (!(source instanceof KZWEB2.Camera)) return;
      const event = new KZWEB2.EventMonitorLinkEvent(null);
      const { panels } = describeTarget({ kind: 'camera', camera: source, preset: '2' }, event).content;
      PanelActions.setCameras({ id: 'live', cameras: panels?.cameras ?? [] });
    },
  },
])('the preset that $by has chosen comes back with its view, also after steps by hand', async ({ open }) => {
  const { demo, canteen, logInAnew } = await startCanteen();
  /** How many views were sent there: a request may be repeated with a new resource key. */
  const countRecalls = async () => {
    const forms = (await demo.requests(urls.ptz)).map(({ form }) => new Map(form));
    // Each new view has its own camera id, so the set counts views and not requests: one view
    // asked twice gives 1, and its successor after a log-in makes 2.
    return new Set(forms.flatMap((form) => (form.get('preset') === '2' ? form.get('camera') : []))).size;
  };
  await open(canteen);
  await expect.poll(countRecalls).toBe(1);
  await logInAnew();
  await expect.poll(countRecalls).toBe(2);
  await expect
    .poll(() => PanelStore.getStoredLiveView().items[0]?.digitalPtz)
    .toMatchObject({ type: dewarp, preset: '2' });

  await expect.poll(getKind).toBe(dewarp);
  const { camera } = getShown();
  // Moves the view away from the preset. The third recall below shows that such steps don't make
  // the preset forgotten.
  for (const direction of [PTZControlDirections.zoomIn, PTZControlDirections.none])
    CameraActions.ptzMove({ camera, direction });
  await logInAnew();
  await expect.poll(countRecalls).toBe(3);
});

test.each<{ what: string; pass: (site: Awaited<ReturnType<typeof startCanteen>>) => unknown }>([
  {
    what: 'another page of the live cameras',
    async pass({ canteen, other }) {
      const turnTo = (camera: Camera) =>
        PanelActions.setCameras({ id: 'live', cameras: [{ camera, slot: 0 }], passing: 'page' });
      // For one turn no panel shows the view. Coming back has to find it still open instead of
      // asking for a new one.
      turnTo(other);
      await nextTurn();
      turnTo(canteen);
    },
  },
  { what: 'a dead spot that its session has outlived', pass: ({ logIn }) => logIn() },
  {
    what: 'another one in which nobody could ask about it',
    async pass({ demo, logIn }) {
      // Only one request fails, which is the question about the existing view. It has to be asked
      // a second time, and the failure must not be taken for the end of the view.
      await demo.answerOne({ path: urls.digitalPtz, method: 'GET' }, { status: 502 });
      logIn();
      const countQuestions = async () =>
        (await demo.requests(urls.digitalPtz)).filter(({ query }) => query.some(([name]) => name === 'dir'))
          .length;
      await expect.poll(countQuestions).toBe(1);
      hurry();
      await expect.poll(countQuestions).toBe(2);
    },
  },
])('a view that was turned by hand still looks there after $what', async ({ pass }) => {
  const site = await startCanteen();
  ServiceActions.fetchServersSuccess(site.depot.service, [site.depot]);
  ServerActions.fetchCamerasSuccess(site.depot, await site.fetchCameras());
  want(dewarp);
  await expect.poll(getKind).toBe(dewarp);
  const { key } = getShown().camera;
  await pass(site);
  // The key belongs to one view, so an unchanged key together with a single wish proves that the
  // view was kept and not replaced by another of its kind.
  await expect.poll(() => getShown().camera.key).toBe(key);
  await nextTurn();
  expect([await site.countWishes(), await site.openKinds()]).toEqual([1, [dewarp]]);
});
