import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';
import type { Trigger } from '../../api-v2/events/Trigger';
import type { Server } from '../../api-v2/Server';
import { getTriggers } from '../../api-v2/server/triggers';
import type { AudioDevice } from '../../api-v2/video/AudioDevice';
import type { Camera } from '../../api-v2/video/Camera';
import { publish, subscribe } from '../core/bus';
import { tellOutside } from '../core/outside';
import type { SystemRecord } from '../core/records';
import { getSystem } from '../state/queries';
import { completeDevice } from './completeDevice';
import { ListLink } from './Link';
import { progressOf } from './progress';

type Lists = ReturnType<typeof createLists>;
const lists = new WeakMap<SystemRecord, Lists>();

/** The links to what a system holds. Each is asked for anew after every log-in. */
export function listsOf(system: SystemRecord): Lists {
  const known = lists.get(system) ?? createLists(system);
  lists.set(system, known);
  return known;
}

/** Another user may see less: whatever is listed next counts as it is. */
export function believeLists(system: SystemRecord): void {
  for (const list of Object.values(listsOf(system))) list.believeNext();
}

/** Empties a system whose user has left. Whoever comes next finds nothing of theirs, such as the presets of a camera. */
export function forgetLists(system: SystemRecord): void {
  for (const list of Object.values(listsOf(system))) list.forget();
  Object.assign(system, { cameras: [], audio: [], triggers: [] });
}

/** Tells whether a system is still connected, or about to be, under the log-in that it has now. */
export function watchLogin(system: SystemRecord): () => boolean {
  const { server } = system;
  const { sessionId } = server;
  return () => server.sessionId === sessionId && (system.loaded || progressOf(system) === 'loading');
}

function createLists(system: SystemRecord) {
  const { server } = system;
  const common = { owner: server.id, watch: () => watchLogin(system) };
  return {
    cameras: new ListLink<Camera>({
      ...common,
      send: (callback) => server.getCameras(callback),
      isCertain: (cameras) =>
        cameras.length > 0 && (changed.has(system) || listNames(cameras) === listDeviceNames(system.devices)),
      update: (known, listed) => {
        const { config, sourceCamera } = known;
        Object.assign(known, listed, { config, sourceCamera });
      },
      take(cameras) {
        changed.delete(system);
        takeCameras(system, cameras);
      },
    }),
    triggers: new ListLink<Trigger>({
      ...common,
      send: (callback) => getTriggers(callback, server),
      update: (known, { name, state }) => {
        Object.assign(known, { name, state, server }); // the end of a log-in has given it the old session
      },
      take(triggers) {
        system.triggers = triggers;
        publish('serverTriggersLoaded', system);
        tellOutside(({ Actions }) => Actions.SoftTriggerActions.softTriggersLoaded(triggers));
      },
    }),
    devices: new ListLink<DeviceConfig>({
      ...common,
      send: (callback) => server.configuration.getDevicesConfiguration(callback),
      update: (known, listed) => Object.assign(known, completeDevice(listed, known)),
      take(devices) {
        system.devices = devices;
        publish('deviceListRetrieved', system.devices, server);
      },
    }),
    /** Microphones and speakers. */
    audio: new ListLink<AudioDevice>({
      ...common,
      send: (callback) => server.getAudioDevices(callback),
      update: Object.assign,
      take(devices) {
        system.audio = devices;
        publish('serverAudioInputsLoaded', system);
      },
    }),
  };
}

function takeCameras(system: SystemRecord, cameras: Camera[]): void {
  const { server } = system;
  if (!server.osd) for (const camera of cameras) camera.osd = noText();
  system.cameras = cameras;
  if (progressOf(system) !== 'loading') {
    publish('serverCamerasUpdated', server, system.cameras);
    return;
  }
  publish('serverCamerasLoaded', system);
  tellOutside(({ Actions }) => {
    Actions.CameraActions.camerasLoaded({ server, cameras: system.cameras });
    Actions.CameraActions.subscribeToUpdates(server);
  });
}

const noText = () => ({ position: 'none', name: false, time: false, date: false, timezone: false });

/** Takes what a system tells of one soft trigger. Its state concerns those alone who watch that, and hear of it by themselves. */
export function mergeTrigger({ id }: Server, changed: Trigger): void {
  const system = getSystem(id);
  if (!system?.loaded) return;
  const known = system.triggers.find((trigger) => `${trigger.id}` === `${changed.id}`);
  const name = known?.name;
  const [trigger = changed] = listsOf(system).triggers.recognize([changed]);
  if (!system.triggers.includes(trigger)) system.triggers.push(trigger);
  if (!known || trigger.name !== name) publish('serverTriggersLoaded', system);
}

/** Those of which the user has changed a device. The next cameras listed count as they are: some may be gone. */
const changed = new WeakSet<SystemRecord>();

/** Reads the cameras of a loaded system again after the user has changed something there, and tells of them. */
export function readCamerasAgain({ id }: Server, what: 'name' | 'device'): void {
  const system = getSystem(id);
  if (!system?.loaded) return;
  const { cameras, devices } = listsOf(system);
  if (what === 'device') {
    changed.add(system);
    devices.believeNext();
    void devices.ask();
  }
  void cameras.ask();
}

/** What the devices had when their cameras were last compared. */
const compared = new WeakMap<SystemRecord, string>();

/** Keeps the cameras of all systems up to date: those that somebody adds, removes or renames show in the lists of devices. */
export function followCameras(): void {
  subscribe('deviceListRetrieved', (devices, { id }) => {
    const system = getSystem(id);
    if (!system?.loaded) return;
    const named = listDeviceNames(devices);
    // Where the two lists never agree, one reading is enough.
    if (named === compared.get(system)) return;
    compared.set(system, named);
    const { cameras } = listsOf(system);
    if (named !== listNames(system.cameras) || cameras.isDoubted()) void cameras.ask();
  });
}

const listNames = (cameras: readonly (Camera | DeviceConfig['cameraInfo'][number])[]): string =>
  JSON.stringify(cameras.map(({ id, name }) => [`${id}`, name]).sort());

/** The cameras of devices that aren't in use aren't listed. */
const listDeviceNames = (devices: readonly DeviceConfig[]): string =>
  listNames(devices.filter(({ enabled }) => enabled).flatMap(({ cameraInfo }) => cameraInfo));
