/*
 * Checks that the last frame kept for each panel follows the camera of that panel, and who is told
 * when a frame arrives. Before each test, cameras 0 to 3 are put into two panel groups and get one
 * frame apiece; a test then changes panels through the actions and reads the names that the store
 * still has. Layout and cameras have to come before the frames, since the store ignores a frame
 * whose camera its panel does not show.
 */
import type { Frame } from '@brinmoor/renderer';
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import CameraActions from '../actions/CameraActions';
import FrameActions from '../actions/FrameActions';
import PanelActions from '../actions/PanelActions';
import SearchActions from '../actions/SearchActions';
import ServerActions from '../actions/ServerActions';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import type { Camera } from '../types/Camera';
import { ServerLoginTypes } from '../types/ServerLoginTypes';
import FrameStore from './FrameStore';

const frameOf = ({ name }: Camera): Frame => ({ width: name.length, height: 1, drawOn() {}, moveTo() {} });

const show = (id: string, slot: number, item: Camera, time = new Date(0)) =>
  FrameActions.setFrame({ id, slot, item, frame: frameOf(item), time });

/** What is known of the first four panels, such as "Camera 1". */
const known = (id = 'live') =>
  [0, 1, 2, 3].map((slot) => FrameStore.getFrameInfoForSlot(id, slot)?.item.name);

/**
 * Both are undefined until `beforeEach` fills them. The table below is built before that, which is
 * why its cases touch them only inside `happen`.
 */
let { server, camera } = {} as ReturnType<typeof listRecorder>;

beforeEach(() => {
  ({ server, camera } = listRecorder(addService('http://gate.example')));
  const cameras = [0, 1, 2, 3].map((slot) => ({ slot, camera: camera(slot) }));
  for (const id of ['live', 'search']) {
    PanelActions.setLayout({ id, layout: LayoutTypes[3] });
    PanelActions.setCameras({ id, cameras });
    for (const shown of cameras) show(id, shown.slot, shown.camera);
  }
});

test.each<{ what: string; happen: () => void; left: (string | undefined)[]; others?: 'gone' }>([
  {
    what: 'a smaller layout',
    happen: () => PanelActions.setLayout({ id: 'live', layout: LayoutTypes[0] }),
    left: ['Camera 0', undefined, undefined, undefined],
  },
  {
    what: 'a larger layout',
    happen: () => PanelActions.setLayout({ id: 'live', layout: LayoutTypes[5] }),
    left: ['Camera 0', 'Camera 1', 'Camera 2', 'Camera 3'],
  },
  {
    what: 'an emptied panel',
    happen: () => PanelActions.deleteCamera({ id: 'live', slot: 2 }),
    left: ['Camera 0', 'Camera 1', undefined, 'Camera 3'],
  },
  {
    what: 'another camera',
    happen: () => PanelActions.setCamera({ id: 'live', slot: 0, camera: camera(5) }),
    left: [undefined, 'Camera 1', 'Camera 2', 'Camera 3'],
  },
  {
    what: 'a swap, with which the pictures go',
    // Cameras 0 and 3 change places. Each record is copied with the slot where its camera is now,
    // so the names swap although no new frame has come.
    happen: () =>
      PanelActions.setCameras({
        id: 'live',
        cameras: [3, 1, 2, 0].map((number, slot) => ({ slot, camera: camera(number) })),
      }),
    left: ['Camera 3', 'Camera 1', 'Camera 2', 'Camera 0'],
  },
  {
    what: 'a log-out',
    happen: () => ServerActions.performLogout(server, ServerLoginTypes.none),
    left: [undefined, undefined, undefined, undefined],
    others: 'gone',
  },
])('after $what, the live panels have the frames of $left', ({ happen, left, others }) => {
  happen();
  expect(known()).toEqual(left);
  expect(known('search').filter(Boolean)).toHaveLength(others === 'gone' ? 0 : 4);
});

test('a search that is cleared takes its frames along, and no others', () => {
  SearchActions.clearSearch();
  expect([known('search').some(Boolean), known().every(Boolean)]).toEqual([false, true]);
});

test('a frame that comes too late bears no other name, and a camera with a new name bears that', () => {
  show('live', 0, camera(4));
  expect(known()[0]).toBe('Camera 0');
  expect(FrameStore.getFrameForSlot('live', 0)?.width).toBe('Camera 0'.length);

  // The key stays the same, so the frame passes `isShown` and the known record is changed in
  // place, name included.
  const renamed = Object.assign(camera(0), { name: 'Front Door' });
  CameraActions.setCameraNameSuccess({ camera: renamed, name: 'Front Door' });
  show('live', 0, renamed);
  expect(known()[0]).toBe('Front Door');
});

test('a frame is told to those who listen to its panel; the others hear only of the first one', () => {
  const calls: string[] = [];
  const stop = FrameStore.listenToSlot('live', 1, () => {
    calls.push(`panel 1 at ${FrameStore.getFrameTimeForSlot('live', 1)?.getTime()}`);
  });
  const stopAll = FrameStore.listen(() => calls.push('store'));
  // Both cameras have a record already, so these frames only change it and the store keeps silent.
  // The listener of panel 1 reads 40 because the record is written before listeners are told.
  show('live', 1, camera(1), new Date(40));
  show('live', 2, camera(2), new Date(50));
  expect(calls).toEqual(['panel 1 at 40']);

  // Another camera drops the record, so the next frame has to make a new one, and that is a change
  // the store tells. Sorting leaves the order of the two calls open.
  PanelActions.setCamera({ id: 'live', slot: 1, camera: camera(5) });
  calls.length = 0;
  show('live', 1, camera(5), new Date(60));
  expect(calls.toSorted()).toEqual(['panel 1 at 60', 'store']);

  stop();
  stopAll();
  show('live', 1, camera(5), new Date(70));
  expect(calls).toHaveLength(2);
});
