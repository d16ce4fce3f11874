/*
 * Checks that opening one camera by itself clears a live page that was already full: three cameras
 * and one in focus are put there first, then layout, slots and focus are read back from the panel
 * store.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import { LayoutTypes } from '../libs/video/LayoutTypes';
import PanelStore from '../stores/PanelStore';
import { showCameraAlone } from './showCameraAlone';

const id = 'live';

test('a camera that is shown alone takes the place of all others, and of the one in focus', () => {
  ApplicationActions.resetAllData();
  const { camera } = listRecorder(addService('http://gate.example'));
  PanelActions.setLayout({ id, layout: LayoutTypes[3] });
  PanelActions.setCameras({ id, cameras: [0, 1, 2].map((slot) => ({ camera: camera(slot), slot })) });
  PanelActions.setFocusCamera({ groupId: id, camera: camera(2), slot: 2 });

  showCameraAlone(camera(4));
  expect(PanelStore.getLayout(id)).toBe(LayoutTypes[0]);
  expect(PanelStore.getCameras(id).map(({ slot, camera: { name } }) => [slot, name])).toEqual([
    [0, 'Camera 4'],
  ]);
  // Camera 2 was put in focus above. If it stayed there, the user would see it in place of the
  // camera just picked.
  expect(PanelStore.getFocusCamera(id)).toBeUndefined();
});
