/*
 * Tests, through actions and the readers of `PanelStore`, which camera lands in which panel, and
 * what is shown, heard, awaited and stored as layouts change and recorders come and go. Where a
 * test has two recorders, one stays while the other is deleted or switched off. The state is reset
 * before each test, and `restart` plays a new run of the application by storing and loading the
 * panels.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { appFlux } from '../libs/appFlux';
import { AudioDevice } from '../types/AudioDevice';
import { Camera } from '../types/Camera';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import { getServerKey } from '../types/StoreUtils';
import PanelStore from './PanelStore';

const id = 'live';
/**
 * A side of 2 gives the layout 2x2 with four slots, numbered from 0 to 3.
 */
const grid = (side: number) => new KZWEB2.Layout(`${side}x${side}`, side, side, side * side);
const addRecorder = () => listRecorder(addService('http://site.test/'));

beforeEach(() => {
  ApplicationActions.resetAllData();
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
});

// In these cases the search begins after the lowest taken slot and wraps around: with 1 and 2 of
// four taken it finds 3, not 0, and with 2 and 3 taken it comes back to 0. Awaited slots are
// passed over like taken ones. A full layout gives slot 0.
test.each([
  { side: 2, taken: [], free: 0 },
  { side: 2, taken: [0, 2], free: 1 },
  { side: 2, taken: [1, 2], free: 3 },
  { side: 2, taken: [2, 3], free: 0 },
  { side: 2, taken: [0, 1, 2, 3], free: 0 },
  { side: 4, taken: [10, 2, 3], free: 4 },
  { side: 2, taken: [0], awaited: [1], free: 2 },
  { side: 2, taken: [1, 2], awaited: [3], free: 0 },
])(
  'beside cameras in $taken and places for others in $awaited, one without a slot goes to $free',
  ({ side, taken, awaited = [], free }) => {
    const { camera, server } = addRecorder();
    const late = { serverKey: getServerKey(server), item: 99, type: KZWEB2.ViewSlotItemTypes.camera };
    PanelActions.setLayout({ id, layout: grid(side) });
    PanelActions.setCameras({
      id,
      cameras: taken.map((slot) => ({ camera: camera(0), slot })),
      missing: awaited.map((index) => ({ ...late, index })),
    });
    PanelActions.setCamera({ id, camera: camera(1) });
    // The cameras placed before are copies of `camera(0)`, so the id 1 marks the newcomer.
    expect(PanelStore.getCameras(id).find((shown) => shown.camera.source?.id === 1)?.slot).toBe(free);
    // Lists the places that were lost, so that a failure names them.
    expect(awaited.filter((slot) => !PanelStore.isCameraAwaited(id, slot))).toEqual([]);
  },
);

test('the stored view follows the live page through a smaller layout and the loss of a recorder', () => {
  const [kept, gone] = [addRecorder(), addRecorder()];
  // Nine slots at first, so that the later change to four cuts off slot 4 but not slot 3.
  PanelActions.setLayout({ id, layout: grid(3) });
  PanelActions.setCamera({ id, camera: gone.camera(1), slot: 0 });
  PanelActions.setCamera({ id, camera: kept.camera(2), slot: 3 });
  PanelActions.setCamera({ id, camera: kept.camera(3), slot: 4 });
  PanelActions.setFocusCamera({ groupId: id, camera: gone.camera(1), slot: 0 });
  PanelActions.setAudioInput({ id, audioDevice: gone.audioDevice });
  PanelActions.setAudioOutput({ id, audioDevice: kept.audioDevice });

  // Slots 0 to 3 are left. The camera in slot 4 becomes hidden instead of being forgotten, and the
  // deletion then empties slot 0 and takes the focus and the audio input with it.
  PanelActions.setLayout({ id, layout: grid(2) });
  ServiceActions.deleteService(gone.server.service);
  const serverKey = `${kept.server.service.slug}/1/`;
  expect(PanelStore.getFocusCamera(id)).toBeUndefined();
  // Slot 0 is still among the picked ones although its camera is gone. Strict equality demands the
  // key `askedSound` even without a value, and allows no `input` beside the `output`.
  expect(PanelStore.toStorageData()).toStrictEqual({
    current: {
      name: '2x2',
      size: 4,
      items: [{ index: 3, serverKey, item: 2, type: 1 }],
      audio: { output: { serverKey, item: '1' } },
    },
    askedSound: undefined,
    hidden: [{ index: 4, serverKey, item: 3, type: 1 }],
    picked: [0, 3, 4],
    liveArrangement: 'chosen',
    preferredSource: 'nvr',
  });
});

/**
 * The document has to be taken first, since recycling drops the state from which it is made. Only
 * the panel store starts anew.
 */
function restart() {
  const stored = PanelStore.toStorageData();
  appFlux.recycle('PanelStore');
  PanelActions.loadStorageData(stored);
}

type Recorder = ReturnType<typeof addRecorder>;

test.each<{ what: string; arrange: (recorder: Recorder) => void; shown: number }>([
  {
    what: 'a sound that is chosen before the first camera is there',
    arrange: ({ audioDevice }) => PanelActions.setAudioInput({ id, audioDevice }),
    shown: 4,
  },
  {
    what: 'a layout that is chosen before the first camera is there',
    // Four cameras are offered, but the chosen layout has a single panel, and it must survive the
    // filling.
    arrange: () => PanelActions.setLayout({ id, layout: grid(1) }),
    shown: 1,
  },
  {
    what: 'what the application has put there',
    // What the application has put there does not count as a choice, so after the restart it gives
    // way to all four cameras.
    arrange: ({ camera }) => PanelActions.fillPanels({ id, cameras: [camera(5)] }),
    shown: 4,
  },
  {
    what: 'a camera that the user has picked',
    // One camera picked by the user is enough to keep the application from filling the page.
    arrange: ({ camera }) => PanelActions.setCamera({ id, camera: camera(5), slot: 0 }),
    shown: 1,
  },
])('after a restart with $what, the application fills the live page with $shown cameras', (given) => {
  const recorder = addRecorder();
  given.arrange(recorder);
  // Read before the restart, so that the last check compares with what was heard then.
  const heard = PanelStore.getAudioInput(id)?.name;
  restart();
  const { camera } = listRecorder(recorder.server.service);
  PanelActions.fillPanels({ id, cameras: [0, 1, 2, 3].map(camera) });
  expect(PanelStore.getCameras(id)).toHaveLength(given.shown);
  expect(PanelStore.getAudioInput(id)?.name).toBe(heard);
});

test('the application fills a live page of which nothing is left, since its web service was deleted', () => {
  const [kept, gone] = [addRecorder(), addRecorder()];
  PanelActions.setCamera({ id, camera: gone.camera(5), slot: 0 });
  ServiceActions.deleteService(gone.server.service);
  // A deleted service does not return to claim its panel, so the picked camera no longer holds the
  // page.
  PanelActions.fillPanels({ id, cameras: [kept.camera(0)] });
  expect(PanelStore.getCamerasArray(id)).toEqual([kept.camera(0)]);
});

test.each([
  {
    who: 'the user',
    choose: (camera: Camera) => PanelActions.setCamera({ id, camera, slot: 0 }),
    end: 'waits for that',
    shown: 5,
  },
  {
    who: 'the application',
    choose: (camera: Camera) => PanelActions.fillPanels({ id, cameras: [camera] }),
    end: 'makes room for others',
    shown: 1,
  },
])('what $who has put on the live page $end when its recorder is switched off', ({ choose, shown }) => {
  const [kept, left] = [addRecorder(), addRecorder()];
  choose(left.camera(5));
  ServerActions.disableServer(left.server);
  // While the recorder is off, the page looks the same whoever chose the camera: nothing is shown
  // and nothing is awaited. The difference appears only when it is back.
  expect([PanelStore.getCameras(id), PanelStore.getAwaitedServerKeys(id)]).toEqual([[], []]);
  PanelActions.fillPanels({ id, cameras: [kept.camera(1)] });
  ServerActions.enableServer(left.server);
  listRecorder(left.server.service);
  // The user's camera 5 has its panel again, while the application's camera 5 has lost it to
  // camera 1.
  expect(PanelStore.getCameraForSlot(id, 0)?.camera.source?.id).toBe(shown);
});

test('cameras that the user picks take the panels of a recorder that is switched off, one after the other', () => {
  const [kept, left] = [addRecorder(), addRecorder()];
  PanelActions.setLayout({ id, layout: grid(2) });
  const arranged = [left.camera(1), left.camera(2), kept.camera(3), left.camera(4)];
  PanelActions.setCameras({ id, cameras: arranged.map((camera, slot) => ({ camera, slot })) });
  ServerActions.disableServer(left.server);
  // Only slot 2 still shows a camera, number 3. So 5 goes to slot 3, and 0 wraps around to slot 0,
  // which gives 0, 3, 5 in the order of the slots.
  for (const picked of [5, 0]) PanelActions.setCamera({ id, camera: kept.camera(picked) });
  const getShown = () => PanelStore.getCamerasArray(id).map(({ source }) => source?.id);
  expect(getShown()).toEqual([0, 3, 5]);

  // Slot 1 alone is still free, so camera 2 returns there. Cameras 1 and 4 have lost their panels
  // to the picks.
  ServerActions.enableServer(left.server);
  listRecorder(left.server.service);
  expect(getShown()).toEqual([0, 2, 3, 5]);
});

test('in a tour, what the user has asked for is heard with every view that has no sound of its own', () => {
  const { server, audioDevice } = addRecorder();
  const [yard, gate] = ['Yard', 'Gate'].map((name) => new KZWEB2.AudioDevice(server, name, name));
  // Applies a view as a tour would, with or without a sound of its own, and tells what is heard
  // after that.
  const hear = (device?: KZWEB2.AudioDevice) => {
    const audio = device && new AudioDevice(device);
    PanelActions.setView({ id, view: new KZWEB2.View(), layout: grid(1), cameras: [], audio });
    return PanelStore.getAudioInput(id)?.name;
  };
  // As long as the user has asked for nothing, a view without sound is silent.
  expect([hear(yard), hear(), hear(yard)]).toEqual(['Yard', undefined, 'Yard']);
  // Asked for while the view with Yard is there. That same view leaves the Intercom on, Gate is
  // heard as the sound of another view, and a view without sound falls back to the Intercom.
  PanelActions.setAudioInput({ id, audioDevice });
  // The view that is there follows itself when the tour goes on after a pause.
  expect([hear(yard), hear(), hear(gate), hear()]).toEqual(['Intercom', 'Intercom', 'Gate', 'Intercom']);

  // After the logout the sound is gone, but the wish for it is not: once the devices are listed
  // again, the Intercom is back without another request.
  ServerActions.performLogout(server, ServerLoginTypes.none);
  expect(hear()).toBeUndefined();
  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice]);
  expect(PanelStore.getAudioInput(id)?.name).toBe('Intercom');

  // Yard is heard at the restart, yet the Intercom that was asked for before must be stored as
  // well.
  hear(yard);
  restart();
  expect([hear(yard), hear()]).toEqual(['Yard', 'Intercom']);

  // Turning the sound off also ends the wish for the Intercom. The view that is there stays silent
  // when applied again, a view without sound is silent too, and only then is Yard heard as
  // something new.
  hear(yard);
  PanelActions.removeAudioInput(id);
  expect([hear(yard), hear(), hear(yard)]).toEqual([undefined, undefined, 'Yard']);
});

test('a microphone that is heard has the name under which it is listed now', () => {
  const { server, audioDevice } = addRecorder();
  PanelActions.setAudioInput({ id, audioDevice });
  ServerActions.fetchAudioDevicesSuccess(server, [new KZWEB2.AudioDevice(server, audioDevice.id, 'Gate')]);
  expect(PanelStore.getAudioInput(id)?.name).toBe('Gate');
  // An empty list does not take the microphone away. It keeps the last name it was listed under.
  ServerActions.fetchAudioDevicesSuccess(server, []);
  expect(PanelStore.getAudioInput(id)?.name).toBe('Gate');
});

test('the live page is seen to empty when the last web service is deleted', () => {
  const { server, camera } = addRecorder();
  PanelActions.setCamera({ id, camera: camera(1), slot: 0 });
  // Read again inside the listener, so the test fails if the state empties without a notice:
  // `seen` would then still hold the camera.
  let seen = PanelStore.getCameras(id);
  onTestFinished(
    PanelStore.listen(() => {
      seen = PanelStore.getCameras(id);
    }),
  );
  ServiceActions.deleteService(server.service);
  expect(seen).toEqual([]);
});

test('whatever shows a camera or a view of it follows its recorder, and stays the same record where there is no news', () => {
  const { server, camera } = addRecorder();
  const view = new KZWEB2.Camera(server, 'view');
  // The view has no number among the listed cameras. It follows camera 3, its source, and so takes
  // the name Yard below.
  view.sourceCamera = camera(3).source as KZWEB2.Camera;
  const roi = { top: 1, left: 2, width: 300, height: 300 };
  const cameras = [camera(2), new Camera(view), camera(4)].map((shown, slot) => ({
    camera: shown,
    slot,
    roi,
  }));
  const groups = [id, 'search', 'cameraDetails'];
  for (const group of groups) {
    PanelActions.setLayout({ id: group, layout: grid(2) });
    PanelActions.setCameras({ id: group, cameras });
  }
  PanelActions.setFocusCamera({ groupId: id, slot: 1, camera: new Camera(view) });
  // The ids count from 2, so the three names go to cameras 2, 3 and 4, in the order of the slots.
  const list = (...names: string[]) =>
    ServerActions.fetchCamerasSuccess(
      server,
      names.map((name, index) => new KZWEB2.Camera(server, index + 2, 0, name)),
    );
  const names = () => groups.map((group) => PanelStore.getCamerasArray(group).map(({ name }) => name));

  list('Gate', 'Yard', 'Hall');
  expect(names()).toEqual(groups.map(() => ['Gate', 'Yard', 'Hall']));
  expect(PanelStore.getFocusCamera(id)?.camera.name).toBe('Yard');
  expect(PanelStore.getRoiForSlot(id, 0)).toEqual(roi);
  // Kept to compare by reference: listing the same recorder again brings no news, so the very same
  // groups must remain.
  const before = PanelStore.getState().groups;
  ServiceActions.fetchServersSuccess(server.service, [server]);
  expect(PanelStore.getState().groups).toBe(before);

  // Cameras 3 and 4 are no longer listed. The live page drops them and awaits them in slots 1 and
  // 2, while the other two groups go on showing what they had.
  list('Gate');
  expect(names()).toEqual([['Gate'], ['Gate', 'Yard', 'Hall'], ['Gate', 'Yard', 'Hall']]);
  expect([1, 2].map((slot) => PanelStore.isCameraAwaited(id, slot))).toEqual([true, true]);
});

test('a panel keeps its camera while only a further stream of it is listed, and has the main one again after that', () => {
  const { server } = addRecorder();
  const main = new KZWEB2.Camera(server, 5, 0, 'Gate');
  // Each camera is named after its id and has 5 as its parent, so the name tells which stream the
  // panel shows.
  const list = (...ids: number[]) =>
    ServerActions.fetchCamerasSuccess(
      server,
      ids.map((each) => Object.assign(new KZWEB2.Camera(server, each, 0, `${each}`), { parentId: 5 })),
    );
  PanelActions.setLayout({ id, layout: grid(2) });
  PanelActions.setCamera({ id, slot: 1, camera: new Camera(main) });
  const shown = [[6, 7], [7], [5, 7]].map((ids) => {
    list(...ids);
    const stored = PanelStore.getStoredLiveView()?.items.map(({ item }) => item);
    return [PanelStore.getCameraForSlot(id, 1)?.camera.name, stored];
  });
  expect(shown).toEqual(['6', '7', '5'].map((name) => [name, [5]]));
});

// Without a usable view the whole document is dropped: the preferred source is not taken over
// either, though it is a valid one.
test.each([undefined, 'view', { size: 0 }, { size: '4' }, { size: 1e9 }])(
  'a document whose view is %j is ignored',
  (current) => {
    const before = PanelStore.toStorageData();
    PanelActions.loadStorageData({ current, preferredSource: 'cloud' });
    expect(PanelStore.toStorageData()).toEqual(before);
  },
);

test('a stored view gives up only what is damaged in it', () => {
  const item = { index: 0, serverKey: 'web/1/', item: 0, type: 1 };
  // In turn: no object at all, a second camera for slot 0, a slot below 0, and a server key that
  // is not a string. Slot 2 itself would fit into the four, so only the key rules out the last.
  const damaged = [null, { ...item, item: 7 }, { ...item, index: -1 }, { ...item, index: 2, serverKey: 5 }];
  const current = { name: null, size: 4, items: [item, ...damaged], audio: { input: 'on' } };
  ApplicationActions.applyRestoreData({ panels: { current, preferredSource: 'cloud' } });
  // The first camera keeps slot 0, the missing name is made from the size of 4 as 2x2, and the
  // damaged sound is left out. Unlike in the test before, the preferred source is taken over.
  expect(PanelStore.toExportData()).toEqual({
    current: { name: '2x2', size: 4, items: [item] },
    liveArrangement: 'chosen',
    preferredSource: 'cloud',
  });
});
