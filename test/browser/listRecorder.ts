/*
 * Builds a recorder and its devices as API objects and hands them to the success actions, so a
 * test gets filled stores and the same objects back.
 */
import * as KZWEB2 from '../../www/scripts/api-v2';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import ServiceActions from '../../www/scripts/ovra.app.bundle/actions/ServiceActions';
import { Camera } from '../../www/scripts/ovra.app.bundle/types/Camera';

/** Tells the stores of a recorder with the cameras 0 to 5 and the audio device 1, without asking anybody. */
export function listRecorder(service: KZWEB2.Service, id = '1') {
  const server = new KZWEB2.Server(service, `Recorder ${id}`, id, false, `0x${id}`);
  const cameras = Array.from(
    { length: 6 },
    (_, index) => new KZWEB2.Camera(server, index, 0, `Camera ${index}`),
  );
  const audioDevice = new KZWEB2.AudioDevice(server, '1', 'Intercom');
  // The list names this recorder alone, and goes out before the devices that refer to it.
  ServiceActions.fetchServersSuccess(service, [server]);
  ServerActions.fetchCamerasSuccess(server, cameras);
  ServerActions.fetchAudioDevicesSuccess(server, [audioDevice]);
  // Index and camera id coincide: `camera(2)` wraps "Camera 2", anew on each call. Only 0 to 5
  // exist.
  return { server, audioDevice, camera: (index: number) => new Camera(cameras[index]) };
}
