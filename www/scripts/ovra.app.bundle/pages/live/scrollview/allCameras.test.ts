import { expect, test } from 'vitest';
import { addService } from '../../../../../../test/browser/addService';
import { listRecorder } from '../../../../../../test/browser/knownRecorders';
import * as KZWEB2 from '../../../../api-v2';
import { Camera } from '../../../types/Camera';
import { findPlaceInList, isInOrder, toPanels } from './allCameras';

test('a panel keeps the digital-PTZ view of its camera, wherever the list has that now', () => {
  const { server, camera } = listRecorder(addService('https://gate.example'));
  const view = new KZWEB2.Camera(server, 'view');
  view.sourceCamera = camera(2).source as KZWEB2.Camera;
  const panel = { camera: new Camera(view), slot: 0, digitalPtzType: 'panorama' };
  const listed = [camera(1), camera(2), camera(3)];

  const panels = toPanels(listed, [panel]);
  expect(panels.map(({ camera: { key }, slot }) => [key, slot])).toEqual([
    [camera(1).key, 0],
    [panel.camera.key, 1],
    [camera(3).key, 2],
  ]);
  expect(panels[1]).toMatchObject({ digitalPtzType: 'panorama' });
  expect([isInOrder(panels, listed), isInOrder([panel], listed)]).toEqual([true, false]);
  expect(findPlaceInList(listed, panel)).toBe(1);
});
