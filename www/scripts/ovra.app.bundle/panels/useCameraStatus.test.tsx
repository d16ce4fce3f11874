/*
 * Two mounted components watch one recorder camera, one directly and one through a view, while the
 * stores tell the subscription counts and whether there is video. One component then turns to
 * another camera, and at last both go. Each step starts from the subscriptions that the one before
 * left.
 */
import { expect, test } from 'vitest';
import { addService } from '../../../../test/browser/addService';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ServerActions from '../actions/ServerActions';
import CameraStore from '../stores/CameraStore';
import StatusStore from '../stores/StatusStore';
import { Camera } from '../types/Camera';
import { useCameraStatus } from './useCameraStatus';

function Watcher({ camera }: { camera: Camera }) {
  useCameraStatus([camera]);
  return null;
}

test('a camera is polled for as long as anybody shows it or a view of it, and what it has reported counts no longer', async () => {
  const { server, camera } = listRecorder(addService('http://gate.example'));
  const [watched, other] = [camera(1), camera(2)];
  const source = watched.source as KZWEB2.Camera;
  const view = new KZWEB2.Camera(server, 99);
  view.sourceCamera = source;
  const polled = async () => {
    // The hook defers its subscribe and unsubscribe actions, so the store has them only in a later
    // turn.
    await nextTurn();
    return StatusStore.getCameraSubscriptions().map(({ item, count }) => `${item.name} × ${count}`);
  };
  // The view leads to the same source and so the same key: one entry, counted twice.
  const [first, second] = [watched, new Camera(view)].map((shown) => render(<Watcher camera={shown} />));
  expect(await polled()).toEqual(['Camera 1 × 2']);
  const dark = new KZWEB2.StatusCameraItem(source, false, true);
  ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, [dark]));

  // The second component still holds camera 1, so its count falls to 1 and its reported status
  // stays in force.
  first?.redraw(<Watcher camera={other} />);
  expect(await polled()).toEqual(['Camera 1 × 1', 'Camera 2 × 1']);
  const hasVideo = () => [watched, new Camera(view), other].map(CameraStore.hasVideo);
  expect(hasVideo()).toEqual([false, false, true]);
  second?.unmount();
  first?.unmount();
  expect(await polled()).toEqual([]);
  expect(hasVideo()).toEqual([true, true, true]);
});
