import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import ApplicationActions from '../../actions/ApplicationActions';
import HostDeviceActions from '../../actions/HostDeviceActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { PageTypes } from '../../libs/PageTypes';
import HistoryStore from '../../stores/HistoryStore';
import PanelStore from '../../stores/PanelStore';
import TourStore from '../../stores/TourStore';
import { getServerKey } from '../../types/StoreUtils';
import { showSavedViewOnLive } from '../showOnLive';
import { TourManager } from './TourManager';

/** Each view shows the camera of its place here. The recorder doesn't have the last one. */
const VIEWS = ['A', 'B', 'C', 'lost'];

type Steps = readonly (readonly [view: string, dwell: number])[];

beforeEach(() => {
  forgetRun();
  ApplicationActions.setAcceptedEula(true);
  ApplicationActions.changePage(PageTypes.live);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  const manager = new TourManager();
  onTestFinished(() => {
    manager.cleanup();
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});

function listTours(tours: Readonly<Record<string, Steps>>) {
  const recorder = listRecorder(addService('http://site.test/'));
  const { server } = recorder;
  const listViews = (...names: readonly string[]) => {
    const root = new KZWEB2.ViewFolder(0, '', 0);
    const views = names.map((name) => {
      const item = new KZWEB2.ViewSlotItem(VIEWS.indexOf(name), server, KZWEB2.Camera, 0);
      return new KZWEB2.View(name, root, [item], 1);
    });
    ViewActions.fetchViewsSuccess(server, views, [root]);
  };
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
  const camera = PanelStore.getCameraForSlot(id, 0)?.camera;
  const step = TourStore.getActiveTourDisplayIndex(id);
  return `${VIEWS[Number(camera?.source?.id)]} ${step}:${TourStore.getActiveTourProgress(id)}`;
};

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
  expect(await pass(5)).toEqual(['A 0:1', 'C 2:0', 'A 0:0', 'A 0:1', 'C 2:0']);
  TourActions.nextView('live');
  TourActions.nextView('live');
  await settle();
  expect(read()).toBe('C 2:0');
  TourActions.previousView('live');
  await settle();
  expect(read()).toBe('A 0:0');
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
  expect(read()).toBe('C 0:0');
  await play('Round', 'videoPush');
  expect(read('videoPush')).toBe('undefined 0:0');

  await pass(2);
  ApplicationActions.changePage(PageTypes.videoPush);
  await settle();
  expect([read(), read('videoPush')]).toEqual(['C 0:2', 'A 0:0']);
  await pass(1);
  expect([read(), read('videoPush')]).toEqual(['C 0:2', 'A 0:1']);
  ApplicationActions.changePage(PageTypes.configuration);
  await pass(1);
  expect(read('videoPush')).toBe('A 0:2');
  ApplicationActions.changePage(PageTypes.live);
  await settle();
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
  await menu(true);
  expect(await pass(2)).toEqual(['A 0:2', 'A 0:2']);
  await menu(false);
  expect(await pass(2)).toEqual(['A 0:1', 'A 0:2']);

  PanelActions.setEnableDnD(true);
  await menu(true);
  await menu(false);
  expect(await pass(2)).toEqual(['A 0:2', 'A 0:2']);
  PanelActions.setEnableDnD(false);
  await settle();
  expect(await pass(1)).toEqual(['A 0:1']);

  TourActions.pauseTour('live');
  await menu(true);
  await menu(false);
  TourActions.nextView('live');
  expect(await pass(2)).toEqual(['B 1:0', 'B 1:0']);
  TourActions.resumeTour('live');
  expect(await pass(1)).toEqual(['B 1:1']);
});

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
  expect(vi.getTimerCount()).toBe(1);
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
  expect(PanelStore.getCameras('live')).toEqual([]);
  ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 0)]);
  expect(await pass(1)).toEqual(['A 0:2']);
});

test('a view that the user has just saved is seen until the next step, and what is heard and talked to stays', async () => {
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
  const { server, audioDevice } = listTours({ Round: [['A', 2]] });
  await play('Round');
  PanelActions.setAudioInput({ id: 'live', audioDevice });
  PanelActions.setAudioOutput({ id: 'live', audioDevice });
  const item = { index: 0, serverKey: getServerKey(server), item: 2, type: KZWEB2.ViewSlotItemTypes.camera };
  showSavedViewOnLive({ name: 'Mine', size: 1, items: [item] });
  expect(await pass(3)).toEqual(['C 0:1', 'C 0:2', 'A 0:0']);
  expect([PanelStore.getAudioInput('live'), PanelStore.getAudioOutput('live')]).toEqual([
    audioDevice,
    audioDevice,
  ]);
});

test('a step ends the focus unless its camera stays in its panel', async () => {
  const { camera } = listTours({
    Round: [
      ['A', 0],
      ['A', 0],
      ['B', 0],
    ],
  });
  await play('Round');
  PanelActions.setFocusCamera({ groupId: 'live', camera: camera(0), slot: 0 });
  await pass(1);
  expect(PanelStore.getFocusCamera('live')).toMatchObject({ slot: 0 });
  await pass(1);
  expect(PanelStore.getFocusCamera('live')).toBeUndefined();
});
