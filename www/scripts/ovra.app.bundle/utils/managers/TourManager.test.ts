/*
 * Plays tours against a real TourManager and the real stores, with a faked clock, and reads after
 * each second which camera is in the first panel and how far its step has counted. `listTours`
 * stands in for a recorder that answers with views and tours, `play` starts a tour in a group of
 * panels, and `pass` lets the time go by. The manager follows the stores in microtasks, so a test
 * that reads without letting time pass has to await `settle` first. Where a step must not be shown
 * again, the tests listen for `setView` or look for a region that the user has set.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { appFlux } from '../../libs/appFlux';
import { PageTypes } from '../../libs/PageTypes';
import { PanelSelectionTypes } from '../../libs/video/PanelSelectionTypes';
import { openCameraPicker } from '../../pages/cameras/openCameraPicker';
import HistoryStore from '../../stores/HistoryStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import type { Camera } from '../../types/Camera';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getServerKey } from '../../types/StoreUtils';
import { showSavedViewOnLive } from '../showOnLive';
import { tourSuspension } from './suspensions';
import { TourManager } from './TourManager';

/** Each view shows the camera of its place here. The recorder doesn't have the last one. */
const VIEWS = ['A', 'B', 'C', 'lost'];

type Steps = readonly (readonly [view: string, dwell: number])[];

// The clock is faked before the manager exists, so that its timers are fake from the first.
// Microtasks stay real, as `settle` needs them.
beforeEach(() => {
  forgetRun();
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  const manager = new TourManager();
  onTestFinished(() => {
    manager.cleanup();
    // Each test thus also checks that `cleanup` leaves no timer behind. The count can be read only
    // while the timers are still fake.
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});

const ROUND: Readonly<Record<string, Steps>> = {
  Round: [
    ['A', 1],
    ['B', 1],
  ],
};

function listTours(
  tours: Readonly<Record<string, Steps>>,
  service: KZWEB2.Service = addService('http://site.test/'),
) {
  const recorder = listRecorder(service);
  const { server } = recorder;
  // Replaces the recorder's whole list of views: called without names, it leaves none, as if they
  // hadn't been fetched yet.
  const listViews = (...names: readonly string[]) => {
    const root = new KZWEB2.ViewFolder(0, '', 0);
    const views = names.map((name) => {
      const item = new KZWEB2.ViewSlotItem(VIEWS.indexOf(name), server, KZWEB2.Camera, 0);
      return new KZWEB2.View(name, root, [item], 1);
    });
    ViewActions.fetchViewsSuccess(server, views, [root]);
  };
  // `lost` is left out, so a tour may name it in a step for which there is no view.
  listViews('A', 'B', 'C');
  const root = new KZWEB2.TourFolder('0', '', '0');
  const listed = Object.entries(tours).map(([name, steps]) => {
    const items = steps.map(([view, dwell], index) => new KZWEB2.TourItem(index, dwell, view));
    return new KZWEB2.Tour(name, root, items);
  });
  TourActions.fetchToursSuccess(server, listed, [root]);
  return { ...recorder, listViews };
}

/** Lets the manager follow what has just happened. */
const settle = () => new Promise<void>((resolve) => queueMicrotask(resolve));

async function play(name: string, id = 'live') {
  TourActions.setTour({ id, tour: TourStore.getTour(name) });
  await settle();
}

/** What is seen, and how the bar counts. */
const read = (id = 'live') => {
  // Reads for instance `C 2:0`: the camera of view C, the step with index 2, no second counted
  // yet. In an empty panel the id becomes NaN, and the view reads `undefined`.
  const camera = PanelStore.getCameraForSlot(id, 0)?.camera;
  const step = TourStore.getActiveTourDisplayIndex(id);
  return `${VIEWS[Number(camera?.source?.id)]} ${step}:${TourStore.getActiveTourProgress(id)}`;
};

/**
 * Goes second by second, as one long leap would hide the steps between. The state before the first
 * second isn't among the results.
 */
async function pass(seconds: number) {
  const seen: string[] = [];
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    seen.push(read());
  }
  return seen;
}

test('a step is shown for a second more than its dwell, then comes the next one whose view exists, either way', async () => {
  listTours({
    Round: [
      ['A', 1],
      ['lost', 9],
      ['C', 0],
    ],
  });
  await play('Round');
  expect(read()).toBe('A 0:0');
  // A has a dwell of 1 and goes after 2 seconds, C has 0 and goes after 1. The step with `lost` is
  // passed over without taking any time, hence the leap from 0 to 2.
  expect(await pass(5)).toEqual(['A 0:1', 'C 2:0', 'A 0:0', 'A 0:1', 'C 2:0']);
  // Two calls without a pause between them both count: from C round to A, then past `lost` to C
  // again.
  TourActions.nextView('live');
  TourActions.nextView('live');
  await settle();
  expect(read()).toBe('C 2:0');
  TourActions.previousView('live');
  await settle();
  expect(read()).toBe('A 0:0');
  // Steps that a tour shows by itself don't get among what the user has recently used.
  expect(HistoryStore.recentlyUsedItems(['view', 'camera'])).toEqual([]);
});

test('what is chosen is shown at once and counts from its beginning, also at the same place of another tour', async () => {
  listTours({
    Round: [
      ['A', 5],
      ['B', 5],
    ],
    Other: [['C', 5]],
  });
  await play('Round');
  await pass(2);
  await play('Other');
  // Both tours are at index 0, so the index alone wouldn't tell that another step has to be shown
  // and the count begun anew.
  expect(read()).toBe('C 0:0');
  await play('Round', 'videoPush');
  // The page of this group isn't open yet, so its tour neither shows a camera nor counts.
  expect(read('videoPush')).toBe('undefined 0:0');

  await pass(2);
  ApplicationActions.changePage(PageTypes.videoPush);
  await settle();
  // The live tour keeps its 2 seconds while the other page is open, but doesn't add to them.
  expect([read(), read('videoPush')]).toEqual(['C 0:2', 'A 0:0']);
  await pass(1);
  expect([read(), read('videoPush')]).toEqual(['C 0:2', 'A 0:1']);
  ApplicationActions.changePage(PageTypes.configuration);
  await pass(1);
  // The configuration page doesn't stop the group that was shown last: it counts on from 1 to 2.
  expect(read('videoPush')).toBe('A 0:2');
  ApplicationActions.changePage(PageTypes.live);
  await settle();
  // Back on its page, the step begins anew instead of going on from 2.
  expect(read()).toBe('C 0:0');
});

test('a tour stands still under the menu of a panel, while panels are edited, and where the user has paused it', async () => {
  listTours({
    Round: [
      ['A', 5],
      ['B', 5],
    ],
  });
  await play('Round');
  await pass(2);
  const menu = async (isOpen: boolean) => {
    ApplicationActions.setContextMenuDisplay(isOpen);
    await settle();
  };
  await menu(true);
  // The menu is reported open twice but closed once, and that one time must be enough to let the
  // tour go on.
  await menu(true);
  expect(await pass(2)).toEqual(['A 0:2', 'A 0:2']);
  await menu(false);
  // The step has its full time again after the menu: it counts from 0, not from the 2 it had
  // reached.
  expect(await pass(2)).toEqual(['A 0:1', 'A 0:2']);

  PanelActions.setEnableDnD(true);
  // Closing the menu ends only the hold of the menu. The one for editing panels remains until it
  // is released itself.
  await menu(true);
  await menu(false);
  expect(await pass(2)).toEqual(['A 0:2', 'A 0:2']);
  PanelActions.setEnableDnD(false);
  await settle();
  expect(await pass(1)).toEqual(['A 0:1']);

  TourActions.pauseTour('live');
  await menu(true);
  await menu(false);
  // The user can still change the step of a paused tour. It is shown, but doesn't count until
  // `resumeTour`.
  TourActions.nextView('live');
  expect(await pass(2)).toEqual(['B 1:0', 'B 1:0']);
  TourActions.resumeTour('live');
  expect(await pass(1)).toEqual(['B 1:1']);
});

const searchSelection = { id: 'live', selectionId: PanelSelectionTypes.search };

test.each([
  {
    what: 'panels for a search, also from another page',
    begin() {
      PanelActions.setSelection(searchSelection);
      ApplicationActions.changePage(PageTypes.systemAlerts);
    },
    // The page stays on the system alerts, so it is the end of the selection alone that lets the
    // tour go on.
    end: () => PanelActions.removeSelection(searchSelection),
  },
  {
    what: 'a camera for the panel whose menu was open',
    begin() {
      ApplicationActions.setContextMenuDisplay(false);
      openCameraPicker('live', 0);
    },
    end: () => ApplicationActions.changePage(PageTypes.live),
  },
  ...[PageTypes.layouts, PageTypes.doors].map((pageId) => ({
    what: `one of the ${pageId}`,
    begin: () => ApplicationActions.changePage(pageId),
    // Ends on a page other than live, as leaving the list is enough for the tour to go on.
    end: () => ApplicationActions.changePage(PageTypes.configuration),
  })),
])(
  'no step comes while the user chooses $what, nor with a new log-in, and then the tour goes on',
  async (given) => {
    const { server } = listTours(ROUND);
    await play('Round');
    await pass(2);
    ApplicationActions.setContextMenuDisplay(true);
    await settle();
    ApplicationActions.setContextMenuDisplay(false);
    // Follows the closing of the menu without a `settle`, so no step may slip in between the two.
    given.begin();
    expect(await pass(3)).toEqual(['B 1:0', 'B 1:0', 'B 1:0']);

    const setView = vi.fn();
    onTestFinished(appFlux.listenTo(PanelActions.setView, setView));
    ServerActions.performLogout(server, ServerLoginTypes.none);
    await settle();
    listTours(ROUND);
    await pass(1);
    expect(setView).not.toHaveBeenCalled();
    given.end();
    // The first second ends with A at 1, so A was begun as soon as the choice was over. B follows
    // a second later.
    expect(await pass(2)).toEqual(['A 0:1', 'B 1:0']);
  },
);

test('nothing is shown, and nothing ticks, of a tour without steps, or after its end', async () => {
  const { server, camera } = listTours({
    Empty: [],
    Round: [
      ['A', 0],
      ['B', 0],
    ],
  });
  await play('Empty');
  expect([PanelStore.getCameras('live'), vi.getTimerCount()]).toEqual([[], 0]);

  await play('Round');
  // With a dwell of 0 a step still lasts a second, so one timer runs.
  expect(vi.getTimerCount()).toBe(1);
  // All three happen before the manager can follow. The step asked for must not come after the end
  // of the tour and cover the user's camera.
  TourActions.nextView('live');
  TourActions.removeTour('live');
  PanelActions.setCamera({ id: 'live', camera: camera(4), slot: 0 });
  await settle();
  expect(PanelStore.getCamerasArray('live')).toEqual([camera(4)]);
  expect(vi.getTimerCount()).toBe(0);

  await play('Round');
  ServerActions.disableServer(server);
  await settle();
  expect(vi.getTimerCount()).toBe(0);
});

test('a view, and a camera of it, that are listed late join the step that is on', async () => {
  const { server, listViews } = listTours({ Round: [['A', 900]] });
  listViews();
  ServerActions.fetchCamerasSuccess(server, []);
  await play('Round');
  await pass(1);
  listViews('A');
  await settle();
  // The view is known by now but its camera isn't, so the panel stays empty.
  expect(PanelStore.getCameras('live')).toEqual([]);
  ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 0)]);
  // The count includes the second in which nothing was seen: what comes late joins the step and
  // doesn't begin it anew.
  expect(await pass(1)).toEqual(['A 0:2']);
});

test('a view that the user has just saved is seen until the next step, and what is heard and talked to stays', async () => {
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
  const { server, audioDevice } = listTours({ Round: [['A', 2]] });
  await play('Round');
  PanelActions.setAudioInput({ id: 'live', audioDevice });
  PanelActions.setAudioOutput({ id: 'live', audioDevice });
  // Item 2 is the camera of C, which no step of this tour shows, so the saved view can be told
  // from A.
  const item = { index: 0, serverKey: getServerKey(server), item: 2, type: KZWEB2.ViewSlotItemTypes.camera };
  showSavedViewOnLive({ name: 'Mine', size: 1, items: [item] });
  // The saved view doesn't touch the count. With a dwell of 2 the step is over after 3 seconds,
  // and the only one there is comes again.
  expect(await pass(3)).toEqual(['C 0:1', 'C 0:2', 'A 0:0']);
  expect([PanelStore.getAudioInput('live'), PanelStore.getAudioOutput('live')]).toEqual([
    audioDevice,
    audioDevice,
  ]);
});

const roi = { left: 0, top: 0, width: 0.5, height: 0.5 };

test.each<{ what: string; happen: (site: ReturnType<typeof listTours>) => void }>([
  {
    what: 'others have pushed a view to this device',
    happen({ camera }) {
      PanelActions.setCamera({ id: 'videoPush', camera: camera(5), slot: 0 });
      ApplicationActions.changePage(PageTypes.videoPush);
    },
  },
  {
    what: 'others have pushed a tour',
    happen() {
      TourActions.setTour({ id: 'videoPush', tour: TourStore.getTour('Round') });
      ApplicationActions.changePage(PageTypes.videoPush);
    },
  },
  {
    what: 'an event has had the page, and a view was pushed meanwhile',
    // What live shows is kept before another tour takes its place, so that `restoreLive` can bring
    // back the paused step.
    happen() {
      EventMonitoringActions.setRestoreAction();
      TourActions.setTour({ id: 'live', tour: TourStore.getTour('Round') });
      ApplicationActions.changePage(PageTypes.videoPush);
      EventMonitoringActions.restoreLive();
    },
  },
  {
    what: 'the recorder has logged in anew',
    // Lists the tours again for the same service. Without it, `listTours` would add another one.
    happen({ server }) {
      ServerActions.performLogout(server, ServerLoginTypes.none);
      listTours(ROUND, server.service);
    },
  },
])('what the user has changed in a paused tour is there when $what', async ({ happen }) => {
  const site = listTours(ROUND);
  await play('Round');
  TourActions.nextView('live');
  TourActions.pauseTour('live');
  await settle();
  // Showing the step again would lose this region, so it proves that the panel was left alone.
  PanelActions.setPanelRoi({ id: 'live', slot: 0, roi });
  happen(site);
  await pass(2);
  ApplicationActions.changePage(PageTypes.live);
  await pass(2);
  expect([read(), PanelStore.getRoiForSlot('live', 0)]).toEqual(['B 1:0', roi]);
});

test.each([0, 1])(
  'nor does a paused tour show another step when recorder %i of those that have a part of it logs in anew',
  async (place) => {
    const root = new KZWEB2.TourFolder('0', '', '0');
    const recorders = ['one', 'other'].map((slug, first) => {
      const { server } = listTours({}, addService(`http://${slug}.test/`, { slug }));
      // The first recorder has steps 0 and 2, the other one 1 and 3, which together make one tour
      // named Round. The remainder keeps step 3 on A instead of `lost`.
      const steps = [first, first + 2].map((step) => new KZWEB2.TourItem(step, 5, VIEWS[step % 3] ?? ''));
      const list = () =>
        TourActions.fetchToursSuccess(server, [new KZWEB2.Tour('Round', root, steps)], [root]);
      list();
      return { server, list };
    });
    await play('Round');
    TourActions.nextView('live');
    TourActions.pauseTour('live');
    await settle();
    const setView = vi.fn();
    onTestFinished(appFlux.listenTo(PanelActions.setView, setView));
    const recorder = recorders[place];
    if (!recorder) throw new Error('There are two recorders.');
    ServerActions.performLogout(recorder.server, ServerLoginTypes.none);
    // The tour is for a while without the steps of this recorder: either the one on show is gone,
    // or one before it, which would shift its index.
    await pass(1);
    recorder.list();
    await pass(1);
    expect(setView).not.toHaveBeenCalled();
    expect(TourStore.getActiveTourDisplayIndex('live')).toBe(1);
  },
);

test('a tour counts on beside the focus, and its next step waits for the end of it', async () => {
  const { camera } = listTours(ROUND);
  await play('Round');
  const focus = { camera: camera(0), slot: 0 };
  PanelActions.setFocusCamera({ groupId: 'live', ...focus });
  // The step is due after 2 seconds, but the count goes on to 3 instead of changing what is in
  // focus.
  expect(await pass(3)).toEqual(['A 0:1', 'A 0:2', 'A 0:3']);
  expect(PanelStore.getFocusCamera('live')).toMatchObject({ slot: 0 });

  // A step that the user asks for doesn't wait: it ends the focus.
  TourActions.nextView('live');
  await settle();
  expect([read(), PanelStore.getFocusCamera('live')]).toEqual(['B 1:0', undefined]);
  PanelActions.setFocusCamera({ groupId: 'live', camera: camera(1), slot: 0 });
  await pass(3);
  PanelActions.setFocusCamera({ groupId: 'live' });
  // The step has long been due, so it comes with the next second.
  expect(await pass(1)).toEqual(['A 0:0']);
});

test('the next step waits until the user has finished talking', async () => {
  const { audioDevice: device } = listTours(ROUND);
  await play('Round');
  HostDeviceActions.audioCaptureActive({ device, isActive: true });
  expect(await pass(3)).toEqual(['A 0:1', 'A 0:2', 'A 0:3']);
  HostDeviceActions.audioCaptureActive({ device, isActive: false });
  // As with the focus, the overdue step comes with the first second after the talking.
  expect(await pass(1)).toEqual(['B 1:0']);
});

test('neither a view that is listed late nor a pause changes what is in focus', async () => {
  const { camera, listViews } = listTours({ Round: [['A', 900]] });
  listViews();
  PanelActions.setCamera({ id: 'live', camera: camera(2), slot: 0 });
  await play('Round');
  const focus = (shown?: Camera) => PanelActions.setFocusCamera({ groupId: 'live', camera: shown, slot: 0 });
  focus(camera(2));
  listViews('A');
  // The view is listed by now, but C stays because it is in focus. Only after that does A join the
  // step, at its second second.
  expect(await pass(1)).toEqual(['C 0:1']);
  focus();
  expect(await pass(1)).toEqual(['A 0:2']);

  focus(camera(1));
  PanelActions.setPanelRoi({ id: 'live', slot: 0, roi });
  // A release begins the count of the step anew, but must not show its view again, or the region
  // would be gone.
  tourSuspension.suspend('paused');
  await settle();
  tourSuspension.release('paused');
  await pass(1);
  expect(PanelStore.getRoiForSlot('live', 0)).toEqual(roi);
});
