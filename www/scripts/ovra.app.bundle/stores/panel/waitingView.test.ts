/*
 * Drives the real stores through their actions and checks that a camera or sound whose recorder
 * has not listed it yet keeps its place in its group. A test usually opens or loads a view first
 * and then lets a faked recorder answer, since the time between the two is what matters. Two
 * readings are compared throughout: what the panels show, and what would be stored, which also
 * holds what still waits. The stores are shared within a test, so the order of log-outs, listings
 * and user actions is part of each case. The last group of tests does the same for the editor,
 * where saving must lose nothing.
 */
import { range } from 'es-toolkit';
import { beforeEach, describe, expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { copyToCloud, listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import { noteListTime } from '../../actions/listings';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import ServiceActions from '../../actions/ServiceActions';
import ViewActions from '../../actions/ViewActions';
import { getClientViewForPanelGroup } from '../../libs/video/getClientViewForPanelGroup';
import { LayoutTypes, PhoneLayouts, ScrollViewLayoutType } from '../../libs/video/LayoutTypes';
import type { Camera } from '../../types/Camera';
import type { ClientView } from '../../types/ClientView';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { getClientViewData, getViewData } from '../aggregators/View';
import CameraStore from '../CameraStore';
import HistoryStore from '../HistoryStore';
import PanelStore from '../PanelStore';
import ViewStore from '../ViewStore';

/**
 * The four numbers differ, so that a mixed-up side or size fails a comparison.
 */
const region = { top: 1, left: 2, width: 3, height: 4 };

// A waiting sound is looked up only where the device can play it. Without this, the audio input
// would go on waiting after its recorder has answered.
beforeEach(() => HostDeviceActions.audioPlaybackSupported(true));

/** A start with a view of two web services, of which the first has answered and the second is late. */
function start(name = '2x2') {
  const [early, late] = ['early', 'late'].map((slug) => addService(`http://${slug}.test/`, { slug }));
  if (!early || !late) throw new Error('There are two web services.');
  // Panel 2 is left free. The two zooms take different ways: the normal one comes back as the
  // region of its panel, the panorama as a digital-PTZ view.
  const view = {
    name,
    size: 4,
    items: [
      { index: 0, serverKey: 'late/1/', item: 1, type: 1, digitalPtz: { type: 'panorama', ...region } },
      { index: 1, serverKey: 'early/1/', item: 2, type: 1, digitalPtz: { type: 'normal', ...region } },
      { index: 3, serverKey: 'late/1/', item: 3, type: 1 },
    ],
    audio: { input: { serverKey: 'late/1/', item: '1' } },
  };
  // The view is loaded while neither recorder has listed anything, so at first the whole of it
  // waits.
  PanelActions.loadStorageData({ current: view });
  // The early recorder is listed right here, while the late one answers only when a test calls the
  // function. A test may call it again to have the recorder list its things anew.
  return { view, late, first: listRecorder(early), answerLate: () => listRecorder(late) };
}

/**
 * Gives panels that have a camera now, such as "1: early/1/|2" for camera 2 in panel 1. A panel
 * that merely keeps its place is missing here.
 */
const shown = () => PanelStore.getCameras('live').map(({ slot, camera }) => `${slot}: ${camera.key}`);
/**
 * Written in the same form as the shown cameras, so that one expected list can serve for both. It
 * differs from them as long as something waits.
 */
const stored = () =>
  PanelStore.getStoredLiveView().items.map(({ index, serverKey, item }) => `${index}: ${serverKey}|${item}`);

test('the view comes back recorder by recorder, stays stored whole meanwhile, and counts as no use', () => {
  const { view, answerLate } = start();
  expect(shown()).toEqual(['1: early/1/|2']);
  expect(PanelStore.getCameras('live')[0]?.roi).toEqual(region);
  expect(PanelStore.getLayout('live')?.length).toBe(4);
  // One camera is shown and two wait, yet what is stored must be put together from both, with
  // zooms and sound, as if nothing were late.
  expect(PanelStore.toStorageData().current).toEqual(view);

  const { audioDevice } = answerLate();
  expect(shown()).toEqual(['0: late/1/|1', '1: early/1/|2', '3: late/1/|3']);
  expect(PanelStore.getAudioInput('live')).toBe(audioDevice);
  expect(PanelStore.toStorageData().current).toEqual(view);
  // Cameras that come back by themselves must not appear among those the user has lately opened.
  expect(HistoryStore.getState()).toMatchObject({ camera: [], audioDevice: [], clientView: [] });
});

test('a view of this device that is opened before its recorder has answered is completed by it', () => {
  const { view, answerLate } = start();
  PanelActions.clearPanelGroup('live');
  // The early recorder has answered already and has no camera 99. That alone doesn't end the
  // waiting, so panel 2 keeps its place as well.
  const gone = { index: 2, serverKey: 'early/1/', item: 99, type: 1 }; // it may come back
  PanelActions.setClientView(getClientViewData('live', { ...view, items: [...view.items, gone] }));
  expect(shown()).toEqual(['1: early/1/|2']);
  // The filter passes on the slots that wait, so the comparison holds only if each of the three
  // does. Panel 1 is left out because it shows its camera.
  expect([0, 2, 3].filter((slot) => PanelStore.isCameraAwaited('live', slot))).toEqual([0, 2, 3]);
  const { audioDevice } = answerLate();
  expect(shown()).toEqual(['0: late/1/|1', '1: early/1/|2', '3: late/1/|3']);
  expect(PanelStore.getAudioInput('live')).toBe(audioDevice);
});

test('so is one that is too large for the device, in the panels that are left of it', () => {
  // The small screen has to be there before the view is opened, since that is when the view is cut
  // down to what the device can show.
  startFakePhone();
  fakeScreen(390, 844);
  const { view, answerLate } = start();
  // Four cameras are spread over 16 panels. On the phone they move together: 0, 5, 10 and 15
  // become panels 0, 1, 2 and 3, and the early recorder has the second and the fourth.
  const places = [0, 5, 10, 15].map((index, id) => ({ index, id, slug: id % 2 ? 'early' : 'late' }));
  const items = places.map(({ index, id, slug }) => ({ index, serverKey: `${slug}/1/`, item: id, type: 1 }));
  const large = { ...view, size: 16, items };
  PanelActions.setClientView(getClientViewData('live', large));
  expect(shown()).toEqual(['1: early/1/|1', '3: early/1/|3']);
  answerLate();
  expect(shown()).toEqual(['0: late/1/|0', '1: early/1/|1', '2: late/1/|2', '3: early/1/|3']);
  // Although the panels have been numbered anew, the stored items keep 0, 5, 10 and 15, so that a
  // larger screen can still lay them out as they were.
  expect(PanelStore.getStoredLiveView().items).toEqual(items);
});

// The first case fills its layout without gaps. The second has gaps, so there a panel changes its
// number when the view is cut down and again when it is whole.
test.each([
  { what: 'a tablet that says late what it is', device: undefined, size: 12, places: range(12) },
  {
    what: 'a phone that is unfolded',
    device: { platform: 'Android' } as const,
    size: 16,
    places: [3, 9, 15],
  },
])('on $what, the view is whole again, with what was zoomed meanwhile', ({ device, size, places }) => {
  const { shell } = startFakePhone({ device });
  fakeScreen(device ? 390 : 1024, 844);
  // The cameras repeat after six, so in the view of 12 panels places 1 and 7 both have camera 1.
  // Panels must therefore be told apart by place, not by camera.
  const items = places.map((index, id) => ({ index, serverKey: 'site/1/', item: id % 6, type: 1 }));
  // Its index is one past the last panel, 12 where the panels are 0 to 11, so it can't be mixed up
  // with one of the view.
  const hidden = [{ index: size, serverKey: 'site/1/', item: 5, type: 1 }];
  PanelActions.loadStorageData({ current: { name: '', size, items }, hidden });
  listRecorder(addService('http://site.test/', { slug: 'site' }));
  const [, focused] = PanelStore.getCameras('live');
  PanelActions.setFocusCamera({ groupId: 'live', ...focused });
  PanelActions.setPanelRoi({ id: 'live', slot: 1, roi: region });
  // The position in the list is the panel number on the small screen. On the folded phone, panel 1
  // is thus the item with index 9, and that is where the zoom has to be stored.
  const zoomed = items.map((item, slot) =>
    slot === 1 ? { ...item, digitalPtz: { type: 'normal', ...region } } : item,
  );
  expect(PanelStore.getStoredLiveView()).toMatchObject({ size, items: zoomed });

  // The device and the width must both have changed before the size is announced, since the group
  // works out its panels anew from them.
  shell.device = { platform: 'Android' };
  fakeScreen(1024, 844);
  HostDeviceActions.sizeChanged();
  expect(PanelStore.getLayout('live').length).toBe(size);
  // The cameras move back to their own numbers, on the unfolded phone from 0, 1, 2 to 3, 9, 15.
  expect(PanelStore.getCameras('live').map(({ slot }) => slot)).toEqual(places);
  expect(PanelStore.toStorageData()).toMatchObject({ hidden });
  // From now on a panel goes by its number in the whole view, so the first one is 3 on the
  // unfolded phone. Deleting its camera takes it out of what is stored, too.
  PanelActions.deleteCamera({ id: 'live', slot: places[0] ?? 0 });
  expect(PanelStore.getStoredLiveView()).toMatchObject({ size, items: zoomed.slice(1) });
});

/** Two web services whose recorders have a view of the same name. Each tells what of it lies on itself. */
function shareView() {
  const [one, other] = ['one', 'other'].map((slug) => addService(`http://${slug}.test/`, { slug }));
  if (!one || !other) throw new Error('There are two web services.');
  const root = new KZWEB2.ViewFolder(0, '', 0);
  // Each number serves as the panel and as the camera in it. Panel 3 also brings a panorama and
  // the sound, so that just the recorder that lists it has these.
  const listView = (service: KZWEB2.Service, ...slots: number[]) => {
    const server = new KZWEB2.Server(service, 'Recorder', '1', false);
    const items = slots.map(
      (slot) => new KZWEB2.ViewSlotItem(`${slot}`, server, KZWEB2.Camera, slot, slot === 3 ? 'panorama' : ''),
    );
    const sound = slots.includes(3) ? [new KZWEB2.ViewSlotItem('1', server, KZWEB2.AudioDevice)] : [];
    ServiceActions.fetchServersSuccess(service, [server]);
    ServerActions.enableServer(server);
    ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Gates', root, [...items, ...sound], 4)], [root]);
  };
  const open = () => {
    // The name is looked up at each call, so which recorder's view is opened depends on what has
    // been listed by then.
    const view = ViewStore.getView('Gates');
    if (!view) throw new Error('Some recorder has the view.');
    PanelActions.setView(getViewData('live', view));
  };
  return { one, other, listView, open };
}

test('a view of the recorders is completed by whatever of it they list later, but not where the user has decided', () => {
  const { one, other, listView, open } = shareView();
  listView(one, 0, 1);
  open();
  // The recorder has listed the view but not its cameras. The panels are empty, yet their places
  // are stored already.
  expect([shown(), stored()]).toEqual([[], ['0: one/1/|0', '1: one/1/|1']]);
  listRecorder(one);
  expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1']);
  PanelActions.setPanelRoi({ id: 'live', slot: 0, roi: region });
  // Neither a zoom nor a larger layout makes it another view: the second recorder's part must
  // still find its panels afterwards.
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[5] });

  listView(other, 2, 3);
  const { server, camera, audioDevice } = listRecorder(other);
  expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1', '2: other/1/|2', '3: other/1/|3']);
  expect(PanelStore.getRoiForSlot('live', 0)).toEqual(region);
  expect(PanelStore.getCameraForSlot('live', 3)?.digitalPtzView?.start).toMatchObject({ slotIndex: 3 });
  expect(PanelStore.getAudioInput('live')).toBe(audioDevice);

  // The zoom is the user's own and not in the recorders' view. After the log-in it has to win over
  // the view, which would show the whole camera.
  PanelActions.setPanelRoi({ id: 'live', slot: 2, roi: region });
  ServerActions.performLogout(server, ServerLoginTypes.none);
  listRecorder(other);
  expect(PanelStore.getRoiForSlot('live', 2)).toEqual(region);

  ServerActions.performLogout(server, ServerLoginTypes.none);
  // The user decides while the recorder is logged out. Panel 2 is emptied and panel 1 gets another
  // camera, so of what waited only panel 3 may come back.
  PanelActions.deleteCamera({ id: 'live', slot: 2 });
  PanelActions.setCamera({ id: 'live', slot: 1, camera: camera(5) });
  listRecorder(other);
  expect(shown()).toEqual(['0: one/1/|0', '1: other/1/|5', '3: other/1/|3']);

  listView(other, 2, 3);
  listRecorder(other);
  open();
  PanelActions.setPanelRoi({ id: 'live', slot: 2, roi: region });
  // What is switched off gets no new places but keeps those it has. Completing the view with the
  // first recorder meanwhile must not drop panels 2 and 3, nor the zoom in 2.
  ServerActions.disableServer(server);
  listRecorder(one); // which completes the view as far as it can
  expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1']);
  ServerActions.enableServer(server);
  listRecorder(other);
  expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1', '2: other/1/|2', '3: other/1/|3']);
  expect(PanelStore.getRoiForSlot('live', 2)).toEqual(region);
});

test('a dewarped panel of a view begins where the recorder has it stored, also after a new log-in', () => {
  const service = addService('http://one.test/', { slug: 'one' });
  const { server } = listRecorder(service);
  const root = new KZWEB2.ViewFolder(0, '', 0);
  const view = new KZWEB2.View(
    'Gates',
    root,
    [new KZWEB2.ViewSlotItem('1', server, KZWEB2.Camera, 0, 'dewarp')],
    1,
  );
  ViewActions.fetchViewsSuccess(server, [view], [root]);
  PanelActions.setView(getViewData('live', view));
  ServerActions.performLogout(server, ServerLoginTypes.none);
  // The view is listed before the cameras, so it is known when the waiting camera appears. The
  // width of a dewarped panel doesn't count as placed by the user, which lets the camera be taken
  // from the view, together with its start.
  ViewActions.fetchViewsSuccess(server, [view], [root]);
  listRecorder(service);
  expect(PanelStore.getCameraForSlot('live', 0)?.digitalPtzView?.start).toEqual({ view, slotIndex: 0 });
});

test('where recorders have different views of one name, an opened one gets no camera of another', () => {
  const { one, other, listView, open } = shareView();
  listView(other, 0, 2);
  const { server } = listRecorder(other);
  open();
  // Panel 1 is free in the opened view, and this recorder has a camera there in its view of the
  // same name. It still must not get in, because the opened view belongs to the other recorder.
  listView(one, 0, 1);
  listRecorder(one);
  const opened = ['0: other/1/|0', '2: other/1/|2'];
  expect(shown()).toEqual(opened);

  ServerActions.performLogout(server, ServerLoginTypes.none);
  listView(one, 0, 1);
  listRecorder(one);
  // Panel 0 waits for camera 0 of the other recorder. This one has a camera 0 in that panel too,
  // but its key differs.
  expect(shown()).toEqual([]);
  listView(other, 0, 2);
  listRecorder(other);
  expect(shown()).toEqual(opened);

  open();
  expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1']);
});

test('a camera that its recorder lists no longer keeps its panel', () => {
  const recorder = listRecorder(addService('http://gate.test/', { slug: 'gate' }));
  PanelActions.setCamera({ id: 'live', slot: 0, camera: recorder.camera(1) });
  // The list names another camera but not camera 1. Here the panel goes on waiting, and the next
  // list that has the camera fills it.
  ServerActions.fetchCamerasSuccess(recorder.server, [new KZWEB2.Camera(recorder.server, 2)]);
  expect([shown(), stored()]).toEqual([[], ['0: gate/1/|1']]);
  listRecorder(recorder.server.service);
  expect(shown()).toEqual(['0: gate/1/|1']);
});

/** A recorder that has told of its cameras for a minute, and then of all but the first ones. */
function loseCameras(service: KZWEB2.Service, count: number) {
  const recorder = listRecorder(service);
  // Only a list that counts as settled can prove a camera gone. Without these two times, a minute
  // apart, its place would be kept.
  for (const askedAt of [0, 60_000]) noteListTime(recorder.server, ServerActions.fetchCameras, askedAt);
  const lose = () => {
    // Some cameras have to remain, since an empty list is taken for a log-out and proves nothing.
    const left = CameraStore.getSourceCameras(recorder.server).slice(count);
    ServerActions.fetchCamerasSuccess(recorder.server, left);
  };
  return { ...recorder, lose };
}

test.each(['the view', 'the cameras'])(
  'a camera that was exchanged in a view makes room for the new one once it is gone, be %s listed first',
  (first) => {
    const { one, listView, open } = shareView();
    const { server, lose } = loseCameras(one, 1);
    listView(one, 0, 1);
    open();
    expect(shown()).toEqual(['0: one/1/|0', '1: one/1/|1']);
    const exchange = () => {
      const root = new KZWEB2.ViewFolder(0, '', 0);
      const items = ['5', '1'].map((id, slot) => new KZWEB2.ViewSlotItem(id, server, KZWEB2.Camera, slot));
      ViewActions.fetchViewsSuccess(server, [new KZWEB2.View('Gates', root, items, 4)], [root]);
    };
    // With the view first, camera 0 is still in its panel when camera 5 takes its place in the
    // view. With the cameras first, the panel already waits for a camera that is gone. Both ways
    // must end with camera 5 in panel 0.
    for (const happen of first === 'the view' ? [exchange, lose] : [lose, exchange]) happen();
    expect(shown()).toEqual(['0: one/1/|5', '1: one/1/|1']);
  },
);

test('where the application has chosen the cameras, another one takes the panel of one that is gone', () => {
  const { camera, lose } = loseCameras(addService('http://gate.test/', { slug: 'gate' }), 1);
  const fill = (...ids: number[]) => PanelActions.fillPanels({ id: 'live', cameras: ids.map(camera) });
  // This layout has just two panels, so a new camera finds room only where the missing one was.
  PanelActions.setLayout({ id: 'live', layout: LayoutTypes[1] });
  fill(0, 1);
  lose();
  expect(PanelStore.isLiveCameraGone()).toBe(true);
  // Camera 1 stays in panel 1, and camera 2 takes panel 0, which camera 0 has left for good.
  fill(1, 2);
  expect(shown()).toEqual(['0: gate/1/|2', '1: gate/1/|1']);
  expect(PanelStore.isLiveCameraGone()).toBe(false);
});

test('so does the last camera of a recorder, also where the cloud has a copy of it', () => {
  const { server, camera } = listRecorder(addService('http://gate.test/', { slug: 'gate' }));
  PanelActions.setCamera({ id: 'live', slot: 0, camera: camera(1) });
  copyToCloud(server);
  // An empty list never makes a camera count as gone. The copy in the cloud must not step in
  // either: the stored key remains that of the recorder.
  ServerActions.fetchCamerasSuccess(server, []);
  expect([shown(), stored()]).toEqual([[], ['0: gate/1/|1']]);
});

test('the scroll view comes back as such, stores only what was chosen there, and zoom finds its camera again', () => {
  const { first, answerLate } = start('ScrollView Layout');
  expect(PanelStore.isScrollView()).toBe(true);
  const cameras = [0, 1, 2, 3].map((slot) => ({ camera: first.camera(slot), slot }));
  PanelActions.setCameras({ id: 'live', cameras });
  // Of the early cameras only 2 is stored, as it is zoomed; 0, 1 and 3 show nothing that was
  // chosen. Both late ones still wait. The items are numbered from 0 without gaps, since numbers
  // of the scroll view may be given to other cameras.
  expect(stored()).toEqual(['0: late/1/|1', '1: early/1/|2', '2: late/1/|3']);

  answerLate();
  // The late cameras follow the four that are there instead of claiming their stored numbers,
  // which are taken. Their zoom goes with the camera, not with the number.
  expect(shown().slice(4)).toEqual(['4: late/1/|1', '5: late/1/|3']);
  expect(PanelStore.getCameraForSlot('live', 4)).toMatchObject({
    digitalPtzView: { rectangle: { x: region.left, width: region.width } },
  });
  // Late camera 3 waits no longer and has no zoom, so it isn't worth storing any more.
  expect(stored()).toEqual(['0: early/1/|2', '1: late/1/|1']);

  const { server } = answerLate();
  ServerActions.fetchCamerasSuccess(server, []);
  // The scroll view is filled anew while the late recorder has no cameras. The zoom of its camera
  // 1 has to outlast that.
  PanelActions.setCameras({ id: 'live', cameras });
  expect(shown()).toHaveLength(4);
  answerLate();
  expect(PanelStore.getCameraForSlot('live', 4)).toMatchObject({
    digitalPtzView: { rectangle: { x: region.left, width: region.width } },
  });
});

// Each list is expected three times: as stored before the late answer, then as shown and as stored
// after it. A place that doesn't fit the final layout is given up, while one that is missing only
// in between comes back.
test.each([
  {
    what: 'a larger layout',
    layouts: [LayoutTypes[5]],
    arranged: ['0: late/1/|1', '1: early/1/|2', '3: late/1/|3'],
  },
  { what: 'a smaller one', layouts: [LayoutTypes[1]], arranged: ['0: late/1/|1', '1: early/1/|2'] },
  {
    what: 'a smaller one and a larger one',
    layouts: [LayoutTypes[0], LayoutTypes[5]],
    arranged: ['0: late/1/|1', '1: early/1/|2', '3: late/1/|3'],
  },
  {
    what: 'the scroll view and back',
    layouts: [ScrollViewLayoutType, LayoutTypes[5]],
    arranged: ['0: late/1/|1', '1: early/1/|2', '3: late/1/|3'],
  },
])('what waits has its panel after $what, if there is one', ({ layouts, arranged }) => {
  const { answerLate } = start();
  for (const layout of layouts) PanelActions.setLayout({ id: 'live', layout });
  expect(stored()).toEqual(arranged);
  const { audioDevice } = answerLate();
  expect([shown(), stored()]).toEqual([arranged, arranged]);
  expect(PanelStore.getAudioInput('live')).toBe(audioDevice);
});

describe('a late web service leaves alone', () => {
  test('the panels and the sound that the user has chosen or emptied', () => {
    const { first, answerLate } = start();
    PanelActions.setCamera({ id: 'live', camera: first.camera(5), slot: 0 });
    PanelActions.setCamera({ id: 'live', slot: 1 });
    PanelActions.setAudioInput({ id: 'live', audioDevice: first.audioDevice });
    // This is panel 3 of another group. It must not end the waiting of panel 3 in the live view.
    PanelActions.setCamera({ id: 'search', camera: first.camera(4), slot: 3 });
    const arranged = ['0: early/1/|5', '3: late/1/|3'];
    expect(stored()).toEqual(arranged);

    answerLate();
    // The early recorder lists its cameras again, which must not refill panel 1, emptied by the
    // user.
    listRecorder(first.server.service);
    expect([shown(), stored()]).toEqual([arranged, arranged]);
    expect(PanelStore.getAudioInput('live')).toEqual(first.audioDevice);
  });

  test('another view, even one with the same layout', () => {
    const { answerLate } = start();
    const items = [{ index: 2, serverKey: 'early/1/', item: 4, type: 1 }];
    const data = getClientViewData('live', { name: 'Mine', size: 4, items });
    // The very same layout object is handed over, so the change of view can't be told from the
    // layout. The late cameras must stay away nevertheless.
    PanelActions.setClientView({ ...data, layout: PanelStore.getLayout('live') ?? data.layout });
    answerLate();
    expect(shown()).toEqual(['2: early/1/|4']);
    expect(PanelStore.getStoredLiveView()).toEqual({ name: '2x2', size: 4, items });
  });
});

test.each<{ what: string; happen: (server: KZWEB2.Server) => void }>([
  {
    what: 'recorder is logged out',
    happen: (server) => ServerActions.performLogout(server, ServerLoginTypes.none),
  },
  {
    what: 'web service gets another address',
    happen: ({ service }) => ServiceActions.disableService(service),
  },
])('the application fills no panel that keeps its place for a camera whose $what', ({ happen }) => {
  const [kept, gone] = ['kept', 'gone'].map((slug) =>
    listRecorder(addService(`http://${slug}.test/`, { slug })),
  );
  if (!kept || !gone) throw new Error('There are two recorders.');
  const fill = (...cameras: Camera[]) => PanelActions.fillPanels({ id: 'live', cameras });
  // The order of the cameras gives the missing one panel 0 and the kept one panel 1.
  fill(gone.camera(1), kept.camera(0));
  happen(gone.server);
  // Camera 0 stays in panel 1, cameras 1 and 2 take panels 2 and 3, and camera 3 finds none, as
  // panel 0 is still reserved.
  fill(...[0, 1, 2, 3].map(kept.camera));
  const filled = ['1: kept/1/|0', '2: kept/1/|1', '3: kept/1/|2'];
  expect(shown()).toEqual(filled);
  listRecorder(gone.server.service);
  expect(shown()).toEqual(['0: gone/1/|1', ...filled]);
});

test.each<{ what: string; happen: (server: KZWEB2.Server) => void; slots: number[]; hasAudio: boolean }>([
  {
    what: 'is logged out',
    happen: (server) => ServerActions.performLogout(server, ServerLoginTypes.none),
    slots: [0, 1, 3],
    hasAudio: true,
  },
  {
    what: 'lists neither cameras nor microphones',
    happen: (server) => {
      ServerActions.fetchCamerasSuccess(server, []);
      ServerActions.fetchAudioDevicesSuccess(server, []);
    },
    slots: [0, 1, 3],
    hasAudio: true,
  },
  { what: 'is switched off', happen: ServerActions.disableServer, slots: [0, 1, 3], hasAudio: true },
  {
    what: 'is deleted with its web service',
    // Only here has the user given up the recorder for good. Its panels 0 and 3 and its sound stop
    // waiting, and the early camera in panel 1 remains.
    happen: ({ service }) => ServiceActions.deleteService(service),
    slots: [1],
    hasAudio: false,
  },
])('when the late recorder $what, the slots $slots stay stored', ({ happen, slots, hasAudio }) => {
  const { late } = start();
  // The late recorder has never answered, so no store has an object for it. This one stands in
  // with the same key, late/1/, by which the waiting items are found.
  happen(new KZWEB2.Server(late, 'Late', '1'));
  const view = PanelStore.getStoredLiveView();
  expect([view?.items.map(({ index }) => index), Boolean(view?.audio)]).toEqual([slots, hasAudio]);
});

describe('in the editor', () => {
  const reference = (slug: string, item: number | string = 1) => ({ serverKey: `${slug}/1/`, item });
  const item = (index: number, slug: string, id = index) => ({ index, ...reference(slug, id), type: 1 });
  // An ordinary view of four panels, although its name contains that of the scroll view. One
  // recorder has panels 0 and 1 and the microphone, the other has panel 2 and the speaker, so each
  // part can be missing by itself.
  const MINE = {
    name: 'Not the ScrollView',
    size: 4,
    items: [
      { ...item(0, 'here'), digitalPtz: { type: 'normal', ...region } },
      item(1, 'here'),
      { ...item(2, 'away'), digitalPtz: { type: 'panorama' } },
    ],
    audio: { input: reference('here', '1'), output: reference('away', '1') },
  };
  const save = () => getClientViewForPanelGroup(MINE.name, PanelStore.getContent('editView'));

  /** A view of two recorders, of which one can't be reached. */
  function edit(view: ClientView = MINE) {
    const [here, away] = ['here', 'away'].map((slug) => addService(`http://${slug}.test/`, { slug }));
    if (!here || !away) throw new Error('There are two web services.');
    const recorder = listRecorder(here);
    // One recorder is listed before the view is opened and the other not at all, so the view
    // begins half shown and half waiting.
    PanelActions.editClientView(view);
    return { ...recorder, away };
  }

  test.each<{ what: string; happen: (server: KZWEB2.Server) => void }>([
    { what: 'has been loaded', happen: () => {} },
    { what: 'is logged out', happen: (server) => ServerActions.performLogout(server, ServerLoginTypes.none) },
    { what: 'is switched off', happen: ServerActions.disableServer },
    { what: 'has lost its cameras', happen: (server) => ServerActions.fetchCamerasSuccess(server, []) },
    {
      what: 'is deleted with its web service',
      happen: ({ service }) => ServiceActions.deleteService(service),
    },
    {
      what: 'makes no digital-PTZ view',
      // Panel 2 belongs to the recorder that is away. The first time this meets a panel that only
      // waits, and after the answer one that shows its camera.
      happen: () => PanelActions.refuseDigitalPtzForSlot({ id: 'editView', slot: 2 }),
    },
    { what: 'may not be heard', happen: () => PanelActions.refuseAudioInput('editView') },
  ])('the view is saved as it was when its recorder $what', async ({ happen }) => {
    const { server, away } = edit();
    happen(server);
    expect(await save()).toEqual(MINE);
    listRecorder(away);
    // The same happens once more now that nothing of the second recorder waits. Saving has to give
    // the same view from either state.
    happen(server);
    expect(await save()).toEqual(MINE);
  });

  test('the sound is kept on a device that can play none', async () => {
    // This undoes the setting made before each test and has to come before the view is opened, so
    // that the sound is never taken up but waits.
    HostDeviceActions.audioPlaybackSupported(false);
    edit();
    expect(PanelStore.getAudioInput('editView')).toBeUndefined();
    expect(await save()).toEqual(MINE);
  });

  test('only the user empties a panel, fills it anew, or drops it with a smaller layout', async () => {
    const { camera } = edit({ ...MINE, items: [0, 1, 2, 3].map((slot) => item(slot, 'away')) });
    const saved = async () =>
      (await save()).items.map(({ index, serverKey, item }) => `${index}: ${serverKey}${item}`);
    PanelActions.deleteCamera({ id: 'editView', slot: 0 });
    PanelActions.setCamera({ id: 'editView', slot: 1, camera: camera(5) });
    expect(await saved()).toEqual(['1: here/1/5', '2: away/1/2', '3: away/1/3']);
    // One of the two panels shows a camera and the other just waits for one. Both must move, or
    // camera 2 would be saved in its old place.
    PanelActions.swapPanels({ id: 'editView', slot: 1, target: 2 });
    expect(await saved()).toEqual(['1: away/1/2', '2: here/1/5', '3: away/1/3']);
    // Two panels are left, 0 and 1. What was in 2 and 3 is dropped, whether shown or waiting,
    // because the user has chosen the layout.
    PanelActions.setLayout({ id: 'editView', layout: LayoutTypes[1] });
    expect(await saved()).toEqual(['1: away/1/2']);
    PanelActions.removeAudioInput('editView');
    expect((await save()).audio).toEqual({ output: MINE.audio.output });
  });

  test('a view that is too large for the device stays whole until its panels are changed', async () => {
    startFakePhone();
    fakeScreen(390, 844);
    const slots = Array.from({ length: 16 }, (_, slot) => slot);
    const large = {
      ...MINE,
      size: 16,
      items: slots.map((slot) => item(slot, slot % 2 ? 'away' : 'here', slot % 6)),
    };
    edit(large);
    // The sound is no panel, so all 16 are still saved, including those that the phone can't show.
    PanelActions.removeAudioInput('editView');
    expect(await save()).toEqual({ ...large, audio: { output: MINE.audio.output } });
    PanelActions.deleteCamera({ id: 'editView', slot: 0 });
    // A changed panel settles the view on what the phone shows. Of the first nine panels the
    // emptied one is missing, so 1 to 8 are saved, and 9 to 15 are given up.
    expect(await save()).toMatchObject({ size: PhoneLayouts.at(-1)?.length, items: large.items.slice(1, 9) });
  });
});
