import { connectionProtocols, videoStandards } from '../www/scripts/api-v2/head/deviceTypes';
import type { SceneName } from './pictures/scenes';
import { nameAndClock } from './site/cameraSettings';
import { deviceTypes } from './site/deviceTypes';
import type { Camera, IpDevice, Recorder } from './site/records';

/** What a client can set; the password only along with a new one. */
export type DeviceSettings = Pick<IpDevice, 'host' | 'port' | 'user' | 'connectionProtocol' | 'enabled'> & {
  password?: string;
};

/** The devices of the start had theirs changed when they were put up. */
const INSTALLED_PASSWORD = 'bollard';

/** Milliseconds until a recorder has found what is at the address of a new device. */
const SEARCH_TIME = 3_000;

/** What new cameras see, in turn. */
const newScenes: readonly SceneName[] = ['entrance', 'corridor', 'yard', 'packing'];

type IpDevices = { list: IpDevice[]; nextId: number };

type DeviceType = (typeof deviceTypes)[number];

const devicesByRecorder = new WeakMap<Recorder, IpDevices>();

function stateOf(recorder: Recorder): IpDevices {
  const known = devicesByRecorder.get(recorder) ?? {
    list: recorder.cameras.filter((camera) => deviceIdOf(camera) === camera.id).map(deviceOf(recorder)),
    nextId: Math.max(0, ...recorder.cameras.map(({ id }) => id)) + 1,
  };
  devicesByRecorder.set(recorder, known);
  return known;
}

/** Every camera of the start is a device of its own, with all its streams, unless its recorder says otherwise. */
const deviceOf =
  (recorder: Recorder) =>
  ({ id }: Camera, index: number): IpDevice => ({
    id,
    type: deviceTypes[0].name,
    host: recorder.address.replace(/\d+$/, `${100 + index}`),
    port: deviceTypes[0].defaultPort,
    user: deviceTypes[0].defaultUser,
    connectionProtocol: connectionProtocols.http,
    enabled: camerasFrom(recorder, id).some(({ disabled }) => !disabled),
    password: INSTALLED_PASSWORD,
    ownPassword: INSTALLED_PASSWORD,
    videoStandard: videoStandards.none,
    ...recorder.ipDevices?.[id],
  });

export const devicesOf = (recorder: Recorder): readonly IpDevice[] => stateOf(recorder).list;

/** Has a copy of a recorder keep the devices as they are now. */
export function copyDevices(recorder: Recorder, copy: Recorder): void {
  const { list, nextId } = stateOf(recorder);
  devicesByRecorder.set(copy, { list: list.map((device) => ({ ...device })), nextId });
}

const deviceIdOf = ({ id, parent = id, neighbour = parent }: Camera): number => neighbour;

/** The cameras of a device, and their further streams. */
export const camerasFrom = ({ cameras }: Recorder, device: number): Camera[] =>
  cameras.filter((camera) => deviceIdOf(camera) === device);

export const isAdmitted = ({ password, ownPassword }: IpDevice): boolean => password === ownPassword;

/** The recorder finds its camera some seconds later. */
export function addDevice(recorder: Recorder, type: DeviceType, settings: DeviceSettings): void {
  const state = stateOf(recorder);
  const device = {
    password: '',
    ...settings,
    id: state.nextId++,
    type: type.name,
    ownPassword: type.defaultPassword,
    videoStandard: videoStandards.none,
  };
  state.list.push(device);
  search(recorder, device);
}

/** Without its device, a camera is nowhere any more. Gives those that have gone. */
export function deleteDevice(recorder: Recorder, device: IpDevice): Camera[] {
  const state = stateOf(recorder);
  const gone = camerasFrom(recorder, device.id);
  state.list = state.list.filter((other) => other !== device);
  recorder.cameras = recorder.cameras.filter((camera) => !gone.includes(camera));
  return gone;
}

/** Puts up one more camera, with a device of its own. */
export function addCamera(recorder: Recorder, camera: Camera): void {
  const state = stateOf(recorder);
  const { idParts, parent, neighbour, ...own } = camera;
  const added = { ...own, id: state.nextId++, signal: {} };
  recorder.cameras.push(added);
  state.list.push(deviceOf(recorder)(added, state.list.length));
}

/** Takes a camera down, along with its device. Gives all that have gone. */
export function deleteCamera(recorder: Recorder, camera: Camera): Camera[] {
  const device = devicesOf(recorder).find(({ id }) => id === deviceIdOf(camera));
  if (!device) throw new Error(`${camera.name} has no device.`);
  return deleteDevice(recorder, device);
}

/** The password stays unless there is a new one. With a wrong one, the device sends nothing any more. */
export function updateDevice(recorder: Recorder, device: IpDevice, settings: DeviceSettings): void {
  const before = { ...device };
  Object.assign(device, settings);
  const cameras = camerasFrom(recorder, device.id);
  if (device.enabled !== before.enabled) for (const camera of cameras) camera.disabled = !device.enabled;
  if (isAdmitted(device) !== isAdmitted(before)) {
    for (const { signal } of cameras) if (signal) signal.lostAt = isAdmitted(device) ? undefined : Date.now();
  }
  search(recorder, device);
}

function search(recorder: Recorder, device: IpDevice): void {
  const find = () => {
    const isWanted = device.enabled && isAdmitted(device) && devicesOf(recorder).includes(device);
    if (isWanted && camerasFrom(recorder, device.id).length === 0) recorder.cameras.push(newCamera(device));
  };
  setTimeout(find, SEARCH_TIME).unref();
}

/** The host in the address of a device, which may also hold a password. */
export const hostOf = (address: string): string => address.replace(/^\w+:\/\/(?:.*@)?([^/]*).*/, '$1');

const newCamera = ({ id, host }: IpDevice): Camera => ({
  id,
  name: `Camera ${hostOf(host)}`,
  scene: newScenes[id % newScenes.length] ?? 'entrance',
  width: 1280,
  height: 720,
  frameRate: 10,
  osd: nameAndClock,
  signal: {},
});
