import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import type { ItemId } from '../../../api-v2/ItemId';
import ApplicationActions from '../../actions/ApplicationActions';
import ViewActions from '../../actions/ViewActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { toClientView } from '../../libs/video/PanelGroupUtils';
import { readClientView } from '../../types/ClientView';
import { getServerKey } from '../../types/StoreUtils';
import ViewStore from '../ViewStore';
import { clientViewToView } from './clientViewToView';
import { getClientViewData, getViewData } from './View';

beforeEach(() => ApplicationActions.resetAllData());

/**
 * The recorders belong to two web services and share item ids, so an id says which item is meant
 * only together with its server.
 */
const listTwo = () => [
  listRecorder(addService('http://a.test/')),
  listRecorder(addService('http://b.test/')),
];

test('a view of the recorders brings what is known of it: the first camera for each panel, the first sound', () => {
  const [gate, yard] = listTwo();
  // Destructuring an array may give undefined; the throw narrows both for the type checker and
  // stops early with a clear message.
  if (!gate || !yard) throw new Error('Two recorders were expected.');
  const { dewarp, normal } = KZWEB2.digitalPtzTypes;
  const camera = (id: ItemId, server: KZWEB2.Server | null, slot: number, type?: string) =>
    new KZWEB2.ViewSlotItem(id, server, KZWEB2.Camera, slot, type);
  // Slot 0 is named four times: by an item without a server, by the unknown camera 99, by camera 2
  // and by camera 3. The first that can be resolved wins, so camera 2 is expected there and camera
  // 3 is passed over. Its id is the string '2', which must match the number under which the camera
  // is listed.
  const view = new KZWEB2.View(
    'Round',
    null,
    [
      camera(1, null, 0),
      camera(99, gate.server, 0, dewarp),
      camera('2', gate.server, 0, normal),
      camera(3, yard.server, 0),
      camera(4, yard.server, 3, dewarp),
      new KZWEB2.ViewSlotItem(8, gate.server, KZWEB2.AudioDevice),
      new KZWEB2.ViewSlotItem(1, yard.server, KZWEB2.AudioDevice),
    ],
    4,
  );

  const { cameras, audio, service, historyName, layout } = getViewData('live', view);

  // Slots 1 and 2 get no entry. Camera 2 has no `digitalPtzView` because its type is "normal",
  // while the dewarped camera 4 starts from the view itself and its slot.
  expect(cameras).toEqual([
    { camera: gate.camera(2), slot: 0 },
    {
      camera: yard.camera(4),
      slot: 3,
      digitalPtzView: new KZWEB2.DigitalPtzView(dewarp, { view, slotIndex: 3 }),
    },
  ]);
  // Audio device 8 is not known on the first recorder, so the search goes on to the second one.
  expect(audio?.source).toBe(yard.audioDevice);
  // The service comes from the first item that has a server at all, here the unknown camera 99;
  // its camera need not be found.
  expect(service).toBe(gate.server.service);
  expect([historyName, layout.length]).toEqual(['Round', 4]);

  const empty = getViewData('live', new KZWEB2.View('Empty', null, [], 1));
  expect(empty).toMatchObject({ id: 'live', cameras: [] });
  expect(empty.audio).toBeUndefined();
});

test('of a view that two recorders have, each knows its own panels by the id that it has given the view', () => {
  const recorders = listTwo();
  // Both recorders report a view called "Entrance", but each fills only the slot of its own index
  // and gives the view an id of its own.
  for (const [index, { server }] of recorders.entries()) {
    const root = new KZWEB2.ViewFolder(0, '', 0);
    const items = [new KZWEB2.ViewSlotItem(1, server, KZWEB2.Camera, index, 'dewarp')];
    const view = new KZWEB2.View('Entrance', root, items, 4, null, 0, null, '', `own ${index}`);
    ViewActions.fetchViewsSuccess(server, [view], [root]);
  }
  // Asked for by name alone, the store answers with one view that holds the panels of both
  // recorders.
  const view = ViewStore.getView('Entrance');
  if (!view) throw new Error('There is no view.');
  // A recorder knows the view only by the id it gave out itself, so the id must follow the panel's
  // server and not the merged view.
  expect(getViewData('live', view).cameras.map(({ digitalPtzView }) => digitalPtzView?.start)).toMatchObject([
    { view: { id: 'own 0' }, slotIndex: 0 },
    { view: { id: 'own 1' }, slotIndex: 1 },
  ]);
});

test('a stored part of a fisheye picture is the same one once the camera has another resolution', () => {
  const [gate] = listTwo();
  if (!gate) throw new Error('A recorder was expected.');
  const { panorama } = KZWEB2.digitalPtzTypes;
  // Changes the listed camera in place, so that the next lookup by `getClientViewData` meets the
  // new size.
  const setResolution = (width: number, height: number) =>
    Object.assign(gate.camera(2).source ?? {}, { resolution: new KZWEB2.CameraResolution(width, height) });
  setResolution(1536, 1536);
  const rectangle = new KZWEB2.DigitalPtzRectangle(100, 200, 301, 400);
  const digitalPtzView = new KZWEB2.DigitalPtzView(panorama, { rectangle });
  const cameras = [{ slot: 0, camera: gate.camera(2), digitalPtzView }];
  // Turned into text while the picture is still 1536 by 1536, so that size is stored along with
  // the rectangle and later changes can't reach it.
  const stored = JSON.stringify(toClientView('Till', { layout: LayoutTypes[0], cameras }));
  const getRectangle = () => {
    const view = readClientView(JSON.parse(stored));
    return view && getClientViewData('live', view).cameras[0]?.digitalPtzView?.rectangle;
  };
  // With the size unchanged, the way through storage must not alter the rectangle.
  expect(getRectangle()).toEqual(rectangle);
  setResolution(3072, 2304);
  // The width has doubled and the height grown by half: left 100 becomes 200 and width 301 becomes
  // 602, while top 200 becomes 300 and height 400 becomes 600.
  expect(getRectangle()).toEqual(new KZWEB2.DigitalPtzRectangle(200, 300, 602, 600));
});

test('a view of this device becomes one of the web service, without what lies on recorders that are gone', () => {
  const [gate] = listTwo();
  if (!gate) throw new Error('A recorder was expected.');
  const serverKey = getServerKey(gate.server);
  const { panorama, normal } = KZWEB2.digitalPtzTypes;
  const region = { top: 1, left: 2, width: 3, height: 4 };
  const rectangle = new KZWEB2.DigitalPtzRectangle(2, 1, 3, 4);
  // One item for each case: a recorder that is gone, a whole region of type "normal", a whole
  // region of a panorama, and a region of which only the top is known.
  const view = {
    name: 'Night',
    size: 4,
    items: [
      { index: 0, serverKey: 'gone/1/', item: 1, type: 1 },
      { index: 1, serverKey, item: 1, type: 1, digitalPtz: { type: normal, ...region } },
      { index: 2, serverKey, item: 2, type: 1, digitalPtz: { type: panorama, ...region } },
      { index: 3, serverKey, item: 3, type: 1, digitalPtz: { type: normal, top: 1 } },
    ],
    audio: { input: { serverKey, item: 1 }, output: { serverKey, item: 1 } },
  };

  const { name, layout, items } = clientViewToView(view);
  expect([name, layout]).toEqual(['Night', 4]);
  // The slots stay 1, 2 and 3 although the first item is dropped. Only the panorama keeps its
  // type, and the audio output adds no item.
  expect(items).toEqual([
    new KZWEB2.ViewSlotItem(1, gate.server, KZWEB2.Camera, 1),
    new KZWEB2.ViewSlotItem(2, gate.server, KZWEB2.Camera, 2, panorama),
    new KZWEB2.ViewSlotItem(3, gate.server, KZWEB2.Camera, 3),
    new KZWEB2.ViewSlotItem(1, gate.server, KZWEB2.AudioDevice),
  ]);
  expect(clientViewToView()).toMatchObject({ name: '', items: [] });

  const { cameras, audio } = getClientViewData('live', view);
  expect(audio?.source).toBe(gate.audioDevice);
  // The region becomes a `roi` for "normal" and a rectangle for the panorama, unscaled since no
  // picture size was stored. The incomplete region of camera 3 is ignored, but the camera stays.
  expect(cameras).toEqual([
    { camera: gate.camera(1), slot: 1, roi: region },
    { camera: gate.camera(2), slot: 2, digitalPtzView: new KZWEB2.DigitalPtzView(panorama, { rectangle }) },
    { camera: gate.camera(3), slot: 3 },
  ]);
});
