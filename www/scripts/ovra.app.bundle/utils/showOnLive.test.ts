/*
 * Checks what the live page holds after cameras, groups or audio devices have been opened on it:
 * which camera stands in which slot, the layout, the focus and the sound. The tests prepare the
 * panels through actions, call one of the functions that open the page, and read the stores back.
 * Cameras made by createCameras are named by their bare index, while those of a listed or
 * connected recorder are called Camera 0, Camera 1 and so on, so an expected name also tells where
 * a camera came from.
 */
import { range } from 'es-toolkit';
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { fakeScreen, startFakePhone } from '../../../../test/browser/fakePhone';
import { connectRecorder, copyToCloud, listRecorder } from '../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import HostDeviceActions from '../actions/HostDeviceActions';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import { PageTypes } from '../libs/PageTypes';
import { LayoutTypes, ScrollViewLayoutType } from '../libs/video/LayoutTypes';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import { AudioDevice } from '../types/AudioDevice';
import { Camera } from '../types/Camera';
import { GroupItemTypes } from '../types/GroupTypes';
import { Permission } from '../types/Permission';
import { getServerKey } from '../types/StoreUtils';
import { showCameraAlone, showCameraOnLive, showGroupOnLive } from './showOnLive';

const id = 'live';

// The stores are shared by the tests, so what one leaves there must not reach the next. Sound is
// reported as supported both ways for the tests with audio devices.
beforeEach(() => {
  ApplicationActions.resetAllData();
  HostDeviceActions.audioPlaybackSupported(true);
  HostDeviceActions.audioCaptureSupported(true);
});

/** Cameras with the names 0, 1 and so on, all of one recorder. */
function createCameras(count: number, disabled: readonly number[] = []) {
  const { server } = listRecorder(addService('http://gate.example'));
  // A disabled camera is still created and keeps its index as its name, so a test can tell which
  // one was left out.
  return Array.from({ length: count }, (_, index) => {
    const source = new KZWEB2.Camera(server, index, 0, `${index}`);
    return new Camera(Object.assign(source, { disabled: disabled.includes(index) }));
  });
}

const getLive = () => PanelStore.getCameras(id).map(({ slot, camera }) => `${slot}: ${camera.name}`);

test('a camera that is shown alone takes the place of all others, and of the one in focus', () => {
  const [gate, yard, door] = createCameras(3);
  if (!gate || !yard || !door) throw new Error('There are three cameras.');
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [gate, yard].map((camera, slot) => ({ camera, slot })) });
  PanelActions.setFocusCamera({ groupId: id, camera: yard, slot: 1 });

  showCameraAlone(door);
  expect(PanelStore.getLayout(id)).toBe(LayoutTypes[0]);
  // The camera in slot 0 is door, whose name is its index 2.
  expect(getLive()).toEqual(['0: 2']);
  expect(PanelStore.getFocusCamera(id)).toBeUndefined();
});

// The numbers in shown are camera indexes in the order of the slots. makeRoomOnLive settles the
// slot first and keeps it free while the others are filled. With cameras 0 and 1 in place and 4
// picked, slot 2 is kept free, camera 2 goes to slot 3, and the result is 0, 1, 4, 2.
test.each([
  { page: 'that nobody has opened yet', filled: 0, picked: 3, shown: [3, 0, 1, 2] },
  {
    page: 'that nobody has opened yet, for its third panel',
    filled: 0,
    slot: 2,
    picked: 3,
    shown: [0, 1, 3, 2],
  },
  { page: 'that has filled itself with others', filled: 2, picked: 4, shown: [0, 1, 4, 2] },
  { page: 'that has filled itself with that one, too', filled: 4, picked: 3, shown: [0, 1, 2, 3] },
])(
  'a camera picked for a live page $page drops none and is there once',
  ({ filled, slot, picked, shown }) => {
    const { camera } = connectRecorder();
    // With nothing to fill, the action isn't sent at all, so the page stays one that nobody has
    // opened.
    if (filled > 0) PanelActions.fillPanels({ id, cameras: range(filled).map(camera) });
    if (slot !== undefined) PanelActions.setSelectedPanelSlot({ id, slot });
    showCameraOnLive(camera(picked));
    expect(getLive()).toEqual(shown.map((index, place) => `${place}: Camera ${index}`));
  },
);

test('a group keeps the layout, and leaves no gap for a disabled camera', () => {
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  showGroupOnLive(createCameras(4, [1]));
  // Camera 1 is taken out before slots are given, so camera 2 moves up to slot 1 and camera 3 to
  // slot 2.
  expect(getLive()).toEqual(['0: 0', '1: 2', '2: 3']);
  expect(PanelStore.getLayout(id)).toBe(LayoutTypes[3]);
});

test('a group keeps a place for each camera that its recorder has yet to list', () => {
  const { server, camera } = connectRecorder();
  const references = [1, 0].map((index) => ({ key: camera(index).key, type: GroupItemTypes.camera }));
  // Replaces the recorder's list by one with camera 0 alone, so that camera 1 is named by the
  // group but not known.
  ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 0, 0, '0')]);
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  showGroupOnLive([camera(0)], references);
  // The references name camera 1 first, yet known cameras get the first slots: 0 stands in slot 0,
  // and slot 1 waits for 1.
  expect([getLive(), PanelStore.isCameraAwaited(id, 1)]).toEqual([['0: Camera 0'], true]);
  ServerActions.fetchCamerasSuccess(
    server,
    [0, 1].map((each) => new KZWEB2.Camera(server, each, 0, `${each}`)),
  );
  // The names are those of the new list, so the camera in slot 0 was renewed as well, while the
  // awaited one took slot 1.
  expect(getLive()).toEqual(['0: 0', '1: 1']);
});

test('a group gets room for cameras that may yet come, as far as the device has it, and none for those that the user may not see', () => {
  startFakePhone({ device: { platform: 'iOS', model: '', version: '' } });
  fakeScreen(390, 844);
  const { server, camera } = connectRecorder();
  // Builds keys for cameras 0 to 29 of one recorder, from the server key, a bar and the index:
  // more than a phone has panels for.
  const refer = (serverKey: string) =>
    range(30).map((index) => ({ key: `${serverKey}|${index}`, type: GroupItemTypes.camera }));
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  showGroupOnLive([0, 1].map(camera), refer(getServerKey(server)));
  // This recorder has listed cameras, so those it lacks count as gone and ask for no room. The
  // count is 2, which fits the four panels.
  expect(PanelStore.getLayout(id).length).toBe(4);

  const late = listRecorder(addService('http://late.example'), '2');
  // With an empty list, isLate holds for the cameras of this recorder, so room is made for them.
  ServerActions.fetchCamerasSuccess(late.server, []);
  showGroupOnLive([0, 1].map(camera), refer(getServerKey(late.server)));
  // Two shown cameras and the late ones together exceed what the platform allows, so the count is
  // cut to nine.
  expect(PanelStore.getLayout(id).length).toBe(9);
});

test('cameras that come late have room, whatever else of the group is gone', () => {
  const { server, camera } = connectRecorder();
  const late = listRecorder(addService('http://late.example'), '2');
  ServerActions.fetchCamerasSuccess(late.server, []);
  // Cameras 90 and 91 belong to a recorder that has listed others, so they count as gone. Only
  // camera 4 is late.
  const keys = [`${getServerKey(server)}|90`, `${getServerKey(server)}|91`, late.camera(4).key];
  const references = keys.map((key) => ({ key, type: GroupItemTypes.camera }));
  PanelActions.setLayout({ id, layout: LayoutTypes[0] });
  showGroupOnLive([camera(0)], references);
  listRecorder(late.server.service, '2');
  // Late cameras are placed ahead of those that are gone: camera 4 waits in slot 1, and 90 and 91
  // get 2 and 3. In the order of the references it would wait in slot 3, though the layout is
  // chosen for two cameras.
  expect(getLive()).toEqual(['0: Camera 0', '1: Camera 4']);
});

test('so does one of which only a cloud copy is known', () => {
  const { server, camera } = connectRecorder();
  // Has to come before the empty list below, which then leaves the copies as all that is known of
  // these cameras.
  copyToCloud(server);
  ServerActions.fetchCamerasSuccess(server, []);
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  showGroupOnLive([], [{ key: camera(1).key, type: GroupItemTypes.camera }]);
  expect(PanelStore.isCameraAwaited(id, 0)).toBe(true);
});

test.each([
  { of: 'a sound alone', heard: 'Microphone', layout: LayoutTypes[3] },
  { of: 'a sound alone', heard: 'Microphone', layout: ScrollViewLayoutType },
  { of: 'nothing but a disabled camera', heard: undefined, layout: LayoutTypes[3] },
])('a group of $of changes no panel of the $layout.name', ({ heard, layout }) => {
  const [gate, yard, broken] = createCameras(3, [2]);
  if (!gate?.source || !yard || !broken) throw new Error('There are three cameras.');
  const microphone = new KZWEB2.AudioDevice(gate.source.server, '1', 'Microphone', true, true);
  PanelActions.setLayout({ id, layout });
  PanelActions.setCameras({ id, cameras: [gate, yard].map((camera, slot) => ({ camera, slot })) });
  PanelActions.setFocusCamera({ groupId: id, camera: yard, slot: 1 });

  // Neither group has a camera left to show, so showGroupOnLive only changes the page and never
  // enters showOnLive, which would give up the focus.
  showGroupOnLive(heard ? [new AudioDevice(microphone)] : [broken]);
  expect([getLive(), PanelStore.getLayout(id)]).toEqual([['0: 0', '1: 1'], layout]);
  expect(PanelStore.getFocusCamera(id)?.slot).toBe(1);
  // For the group without sound, heard is undefined, which matches an input that was never set.
  expect(PanelStore.getAudioInput(id)?.name).toBe(heard);
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.live);
});

// Five cameras leave one of six panels empty. Twelve exceed the nine that a phone may show, so the
// last three are dropped.
test.each([
  { count: 5, panels: 6, shown: 5 },
  { count: 12, panels: 9, shown: 9 },
])('in place of the scroll view, $count cameras get a layout of $panels panels on a phone', (expected) => {
  startFakePhone({ device: { platform: 'iOS', model: '', version: '' } });
  fakeScreen(390, 844);
  PanelActions.setLayout({ id, layout: ScrollViewLayoutType });
  showGroupOnLive(createCameras(expected.count));
  expect(PanelStore.getLayout(id).length).toBe(expected.panels);
  expect(getLive()).toHaveLength(expected.shown);
});

/**
 * A case states only what differs from an enabled device without sound in either direction.
 */
type Device = { enabled?: boolean; supportsInput?: boolean; supportsOutput?: boolean };

// The values of input and output are names: 'before' is the device set at the start of the test,
// '0' the first one of the group. Only that first one is looked at, so in the third case the
// output stays as it was, although the second device could be talked to.
test.each<{ name: string; mayTalk?: boolean; devices: Device[]; input: string; output: string }>([
  {
    name: 'the first one is talked to if it can be',
    devices: [{ supportsInput: true, supportsOutput: true }, { supportsInput: true }],
    input: 'before',
    output: '0',
  },
  {
    name: 'it is listened to by those who may not talk',
    mayTalk: false,
    devices: [{ supportsInput: true, supportsOutput: true }],
    input: '0',
    output: 'before',
  },
  {
    name: 'else it is listened to',
    devices: [{ supportsInput: true }, { supportsOutput: true }],
    input: '0',
    output: 'before',
  },
  {
    name: 'no other one takes the place of one that is disabled',
    devices: [{ enabled: false, supportsInput: true }, { supportsInput: true }],
    input: 'before',
    output: 'before',
  },
])('of the audio devices of a group, $name', ({ mayTalk = true, devices, input, output }) => {
  // Whether the user may talk depends on the rights given here, and without them the same device
  // is listened to instead.
  const { server } = connectRecorder(mayTalk ? Permission.live.twoWayAudio : Permission.live.base);
  // The case's own values are spread last, so that they win over the defaults.
  const create = (name: string, device: Device) =>
    Object.assign(new KZWEB2.AudioDevice(server, name, name), {
      enabled: true,
      supportsInput: false,
      supportsOutput: false,
      ...device,
    });
  PanelActions.setAudioInput({ id, audioDevice: create('before', {}) });
  PanelActions.setAudioOutput({ id, audioDevice: create('before', {}) });
  showGroupOnLive(devices.map((device, index) => new AudioDevice(create(`${index}`, device))));
  expect(PanelStore.getAudioInput(id)?.name).toBe(input);
  expect(PanelStore.getAudioOutput(id)?.name).toBe(output);
});
