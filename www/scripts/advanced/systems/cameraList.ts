import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import type { Server } from '../../api-v2/Server';
import type { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';
import { ask } from './ask';
import { keepKnown } from './keepKnown';

/** Puts a new list in place of the old one. Cameras that are known stay the same objects. */
export function takeCameras(system: SystemRecord, cameras: readonly Camera[]): void {
  if (!system.server.osd) for (const camera of cameras) camera.osd = noText();
  system.cameras = keepKnown(system.cameras, cameras, (known, listed) => {
    const { config, sourceCamera } = known;
    Object.assign(known, listed, { config, sourceCamera });
  });
}

const noText = () => ({ position: 'none', name: false, time: false, date: false, timezone: false });

const readings = new WeakMap<SystemRecord, symbol>();

/** Reads the cameras of a loaded system again, as after one has got another name, and tells of them. */
export async function readCamerasAgain({ id }: Server): Promise<void> {
  const system = getSystem(id);
  if (!system?.loaded) return;
  const { server } = system;
  const { sessionId } = server;
  const reading = Symbol('reading');
  readings.set(system, reading);
  const isWanted = () => system.loaded && server.sessionId === sessionId && readings.get(system) === reading;
  const answer = await ask<[Camera[], Server]>('detail', isWanted, (callback) => server.getCameras(callback));
  if (!isWanted()) return;
  const [status, cameras = []] = answer ?? [];
  readings.delete(system);
  if (!status?.success) {
    compared.delete(system); // the next list of devices leads here again
    return;
  }
  takeCameras(system, cameras);
  publish('serverCamerasUpdated', server, system.cameras);
}

/** What the devices had when their cameras were last compared. */
const compared = new WeakMap<SystemRecord, string>();

/** Keeps the cameras of all systems up to date: those that somebody adds, removes or renames show in the lists of devices. */
export function followCameras(): void {
  subscribe('deviceListRetrieved', (devices, { id }) => {
    const system = getSystem(id);
    if (!system) return;
    const inUse = devices.filter(({ enabled }) => enabled); // the cameras of the others aren't listed
    const named = listNames(inUse.flatMap(({ cameraInfo }) => cameraInfo));
    // Where the two lists never agree, one reading is enough.
    if (named === compared.get(system)) return;
    compared.set(system, named);
    if (named !== listNames(system.cameras)) void readCamerasAgain(system.server);
  });
}

const listNames = (cameras: readonly (Camera | DeviceConfig['cameraInfo'][number])[]): string =>
  JSON.stringify(cameras.map(({ id, name }) => [`${id}`, name]).sort());
