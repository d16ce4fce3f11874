import { expect, test } from 'vitest';
import { Server } from '../Server';
import { Service } from '../Service';
import {
  AudioDevice,
  Camera,
  Map as RecorderMap,
  View,
  ViewAudioInputInfo,
  ViewCameraInfo,
  ViewSlotItem,
} from '.';

const server = new Server(new Service('http://recorder.test'), 'Warehouse', '12');
const lobbyMicrophone = new ViewAudioInputInfo('3', server);
const microphoneItem = new ViewSlotItem('3', server, AudioDevice, 1);

test.each([
  {
    title: 'one entry for each panel',
    items: [new ViewSlotItem('771', server, Camera, 0), new ViewSlotItem('9', server, Camera, 2, 'dewarp')],
    layout: 4,
    cameras: [new ViewCameraInfo(771, server), null, new ViewCameraInfo(9, server, 'dewarp'), null],
  },
  {
    title: 'as many entries as the last camera needs, though fewer panels are known',
    items: [new ViewSlotItem(1, server, Camera, 0), new ViewSlotItem(2, server, Camera, 3)],
    layout: -1,
    cameras: [new ViewCameraInfo(1, server), null, null, new ViewCameraInfo(2, server)],
  },
  {
    title: 'the later of two cameras in one panel',
    items: [new ViewSlotItem(1, server, Camera, 0), new ViewSlotItem(2, server, Camera, 0)],
    layout: 1,
    cameras: [new ViewCameraInfo(2, server)],
  },
  {
    title: 'nothing for maps and for items without a kind',
    items: [new ViewSlotItem(1, server, RecorderMap, 0), new ViewSlotItem(2, server, null, 1)],
    layout: 2,
    cameras: [null, null],
  },
])('a view built from items lists $title', ({ items, layout, cameras }) => {
  const view = new View('Entrance', null, items, layout);
  expect(view.cameras).toEqual(cameras);
  expect(view.items).toEqual(items);
});

test('a view built from a list of cameras has one item for each', () => {
  const cameras = [new ViewCameraInfo('771', server), null, new ViewCameraInfo('9', server, 'panorama')];
  const view = new View('Old style', null, cameras, 3);
  expect(view.cameras).toBe(cameras);
  expect(view.items).toEqual([
    new ViewSlotItem('771', server, Camera, 0),
    new ViewSlotItem('9', server, Camera, 2, 'panorama'),
  ]);
});

test('a view built without items has no panels either', () => {
  expect(new View('Plain', null, undefined, 4)).toMatchObject({ items: [], cameras: [], audioInput: null });
});

test('a view built from empty panels only has no items', () => {
  const view = new View('Empty', null, [null, null], 2);
  expect(view.items).toEqual([]);
  expect(view.cameras).toEqual([null, null]);
});

test.each([
  {
    title: 'its items',
    items: [microphoneItem],
    given: null,
    audioInput: lobbyMicrophone,
    kept: [microphoneItem],
  },
  {
    title: 'the caller, who adds it to the items',
    items: [],
    given: lobbyMicrophone,
    audioInput: lobbyMicrophone,
    kept: [new ViewSlotItem('3', server, AudioDevice, 0)],
  },
  {
    title: 'the caller rather than its items',
    items: [microphoneItem],
    given: new ViewAudioInputInfo('4', server),
    audioInput: new ViewAudioInputInfo('4', server),
    kept: [microphoneItem],
  },
])('a view takes its microphone from $title', ({ items, given, audioInput, kept }) => {
  const view = new View('Lobby', null, items, 4, null, 0, given);
  expect(view.audioInput).toEqual(audioInput);
  expect(view.items).toEqual(kept);
});
