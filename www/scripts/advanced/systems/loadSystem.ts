import { formatString } from '@brinmoor/localization/formatString';
import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import type { Trigger } from '../../api-v2/events/Trigger';
import type { Server } from '../../api-v2/Server';
import { getTriggers } from '../../api-v2/server/triggers';
import type { Camera } from '../../api-v2/video/Camera';
import { publish } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { _ } from '../core/texts';
import { showAlert } from '../kit/modal/showAlert';
import { getLoadedSystems } from '../state/queries';
import { ask, type Rank } from './ask';
import { takeCameras } from './cameraList';
import { endLogin } from './endLogin';
import { keepKnown } from './keepKnown';
import { beginStep, isCurrent } from './progress';

/** Fetches the cameras and soft triggers of a system, under the log-in that it has. */
export async function loadSystem(system: SystemRecord, rank: Rank = 'load'): Promise<void> {
  const { server } = system;
  const step = beginStep(system, 'loading');
  const isWanted = () => isCurrent(system, step);
  const parts = await Promise.all([
    loadCameras(system, rank, isWanted),
    loadTriggers(system, rank, isWanted),
  ]);
  if (!isWanted()) return;

  system.loaded = parts.every((isLoaded) => isLoaded);
  beginStep(system, system.loaded ? 'loaded' : 'failed');
  publish('loadedServersChanged', getLoadedSystems());
  publish('serverLoaded', server.id, system.loaded);
  tellOutside(({ Actions }) => Actions.ServerActions.serverLoaded(server));
  if (system.loaded) void loadDevices(system);
  else if (server.isPassthroughServer()) tellOfNoAccess(server);
}

export const tellOfNoAccess = ({ name }: Server): void =>
  showAlert(formatString(_('You cannot access {0} right now.'), [name]));

async function loadCameras(system: SystemRecord, rank: Rank, isWanted: () => boolean): Promise<boolean> {
  const { server } = system;
  if (server.sessionId === '-1') server.sessionId = server.id; // how some web services name a system without a log-in
  const answer = await ask<[Camera[], Server]>(rank, isWanted, (callback) => server.getCameras(callback));
  if (!answer || !isWanted()) return false;
  const [status, cameras = []] = answer;
  if (!status.success) {
    endLogin(system);
    return false;
  }
  takeCameras(system, cameras);
  publish('serverCamerasLoaded', system);
  tellOutside(({ Actions }) => {
    Actions.CameraActions.camerasLoaded({ server, cameras: system.cameras });
    Actions.CameraActions.subscribeToUpdates(server);
  });
  return true;
}

async function loadTriggers(system: SystemRecord, rank: Rank, isWanted: () => boolean): Promise<boolean> {
  const answer = await ask<[Trigger[], Server]>(rank, isWanted, (callback) =>
    getTriggers(callback, system.server),
  );
  if (!answer?.[0].success || !isWanted()) return false;
  const [, triggers = []] = answer;
  system.triggers = keepKnown(system.triggers, triggers, (known, { name, state, server }) => {
    Object.assign(known, { name, state, server }); // the end of a log-in has given it the old session
  });
  publish('serverTriggersLoaded', system);
  tellOutside(({ Actions }) => Actions.SoftTriggerActions.softTriggersLoaded(triggers));
  return true;
}

/** What panels don't need, and so asked for last. Without an answer the devices stay as they were. */
async function loadDevices(system: SystemRecord): Promise<void> {
  const { server } = system;
  const { sessionId } = server;
  const isWanted = () => system.loaded && server.sessionId === sessionId;
  const answer = await ask<[DeviceConfig[], Server]>('detail', isWanted, (callback) =>
    server.configuration.getDevicesConfiguration(callback),
  );
  if (!answer?.[0].success || !isWanted()) return;
  const [, devices = []] = answer;
  system.devices = keepKnown(system.devices, devices, (known, listed) => Object.assign(known, listed));
  publish('deviceListRetrieved', system.devices, server);
}
