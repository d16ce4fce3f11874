/*
 * Checks that panels are matched to the camera list by the camera a view was made from, not by the
 * view itself.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../../../test/browser/addService';
import { listRecorder } from '../../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../../api-v2';
import { Camera } from '../../../types/Camera';
import { findPlaceInList, isInOrder } from './allCameras';

test('a panel with a digital-PTZ view is that of its camera, wherever the list has it now', () => {
  const { server, camera } = listRecorder(addService('https://gate.example'));
  const view = new KZWEB2.Camera(server, 'view');
  view.sourceCamera = camera(2).source as KZWEB2.Camera;
  const panels = [camera(1), new Camera(view), camera(3)].map((each, slot) => ({ camera: each, slot }));
  const listed = [camera(1), camera(2), camera(3)];

  // Slots 0, 1 and 2 match the list; reversed, slot 0 would need camera 3.
  expect([isInOrder(panels, listed), isInOrder(panels, listed.toReversed())]).toEqual([true, false]);
  // Slot 1 now holds camera 1, so the search by key finds place 0.
  expect(findPlaceInList([camera(2), camera(1)], panels[1])).toBe(0);
});
