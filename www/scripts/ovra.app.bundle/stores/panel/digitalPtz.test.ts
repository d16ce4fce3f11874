/*
 * Drives the stores through their actions with a recorder whose camera 1 has dewarped views, and
 * checks that such a view counts as the camera behind it. `listFisheye` sets up the recorder and
 * makes views with ids of their own. The tests then follow names, recent presets and cloud copies
 * from a view to its camera and on to the next view.
 */
import { beforeEach, expect, test } from 'vitest';
import { addService } from '../../../../../test/browser/addService';
import { forgetRun } from '../../../../../test/browser/forgetRun';
import { copyToCloud, listRecorder } from '../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../api-v2';
import CameraActions from '../../actions/CameraActions';
import PanelActions from '../../actions/PanelActions';
import ServerActions from '../../actions/ServerActions';
import { LayoutTypes } from '../../libs/video/LayoutTypes';
import { toRows } from '../../lists/cameras/cameraRows';
import { Camera } from '../../types/Camera';
import { leaveFocus } from '../../utils/search/leaveFocus';
import { frequentPresets, recentCameras, recentPresets } from '../aggregators/ListSelectionUtils';
import CameraStore from '../CameraStore';
import PanelStore from '../PanelStore';

beforeEach(forgetRun);

/** A recorder whose camera 1 has a fisheye lens, and a way to make views of that. */
function listFisheye() {
  const recorder = listRecorder(addService('https://gate.example'));
  const source = recorder.camera(1).source as KZWEB2.Camera;
  const { dewarp: digitalPtzType } = KZWEB2.digitalPtzTypes;
  // Each call clones the source anew, so two views share `sourceCamera` but differ in id. That
  // link is what leads from view 9001 back to camera 1.
  const createView = (id: number) =>
    new Camera(Object.assign(source.cloneCamera(), { id, sourceCamera: source, digitalPtzType }));
  return { ...recorder, createView };
}

test('a fisheye view is the camera that it shows: in pickers, and by its name', () => {
  const { server, camera, createView } = listFisheye();
  PanelActions.setCamera({ id: 'live', slot: 0, camera: createView(9001) });
  const selectedItems = PanelStore.getCamerasArray('live');
  // Cameras 0 and 1 are offered while the panel holds view 9001. The second row has to be marked
  // although no id in the list equals that of the view.
  const rows = toRows([0, 1].map(camera), {
    selectedItems,
    showSourceIndicators: false,
    onItemTap: () => {},
  });
  expect(rows.map(({ source }) => source.selected)).toEqual([false, true]);

  CameraActions.setCameraNameSuccess({ camera: camera(1), name: 'Canteen' });
  expect(PanelStore.getCamerasArray('live').map(({ name }) => name)).toEqual(['Canteen']);

  // The next view is asked for before the recorder lists its cameras, and is there after that.
  const next = createView(9002);
  // `next` was cloned before this listing, so it can't have brought the name Kitchen itself. The
  // name has to be looked up when the finished view is put into its panel.
  ServerActions.fetchCamerasSuccess(server, [new KZWEB2.Camera(server, 1, 0, 'Kitchen')]);
  PanelActions.createDigitalPtzForSlotComplete({
    id: 'live',
    slot: 0,
    camera: next,
  });
  expect(PanelStore.getCamerasArray('live').map(({ name }) => name)).toEqual(['Kitchen']);
});

test('what was used of a fisheye view is remembered for the next one, which has another id', () => {
  const { camera, createView } = listFisheye();
  const [till, door] = [new KZWEB2.PtzPreset(1, 'Till'), new KZWEB2.PtzPreset(2, 'Door')];
  const [first, next] = [createView(9001), createView(9002)];
  CameraActions.getPtzPresetsCompleted({ camera: first, presets: [till, door] });
  // Two presets are known but just one is recalled, so the lists below must hold `door` alone.
  // Camera 0 shows that the memory belongs to one camera, not to the recorder.
  CameraActions.recallPtzPreset({ camera: first, preset: door });
  PanelActions.setCamera({ id: 'live', slot: 0, camera: first });
  expect(recentPresets(next)).toEqual([door]);
  expect(frequentPresets(next)).toEqual([door]);
  expect(recentPresets(camera(0))).toEqual([]);
  expect(recentCameras().map(({ id }) => id)).toEqual([1]);
});

test('a camera keeps its cloud copies when it leaves the focus of a search, and when its view does', () => {
  const { server, createView } = listFisheye();
  copyToCloud(server);
  const cameras = CameraStore.getCameras().slice(0, 2);
  PanelActions.setLayout({ id: 'search', layout: LayoutTypes[1] });
  PanelActions.setCameras({ id: 'search', cameras: cameras.map((camera, slot) => ({ camera, slot })) });
  // The view takes slot 1 from its camera, so the loop below leaves the focus once with a plain
  // camera and once with a view.
  PanelActions.createDigitalPtzForSlotComplete({
    id: 'search',
    slot: 1,
    camera: createView(9001),
  });
  // The list is fetched once, before the first `leaveFocus`, so the loop still gets the view even
  // if the panels change on the way.
  for (const { slot, camera } of PanelStore.getCameras('search')) {
    PanelActions.setFocusCamera({ groupId: 'search', slot, camera });
    leaveFocus();
  }
  expect(cameras[0]?.children).toHaveLength(1);
  // Slot 1 has to hold the plain camera again, not the view.
  expect(PanelStore.getCamerasArray('search')).toEqual(cameras);
});
