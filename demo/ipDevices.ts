import { connectionProtocols } from '../www/scripts/api-v2/head/deviceTypes';
import type { SceneName } from './pictures/scenes';
import { nameAndClock } from './site/cameraSettings';
import { deviceTypes } from './site/deviceTypes';
import type { Camera, Recorder } from './site/records';

/** What a recorder has its cameras from. One that has never been connected has none yet. */
export type IpDevice = {
  /** Its camera gets the same one. */
  readonly id: number;
  readonly type: string;
  host: string;
  port: number;
  user: string;
  connectionProtocol: number;
  enabled: boolean;
};

/** Milliseconds until a recorder has found what is at the address of a new device. */
const SEARCH_TIME = 3_000;

/** What new cameras see, in turn. */
const newScenes: readonly SceneName[] = ['entrance', 'corridor', 'yard', 'packing'];

type IpDevices = { list: IpDevice[]; nextId: number };

const devicesByRecorder = new WeakMap<Recorder, IpDevices>();

function stateOf(recorder: Recorder): IpDevices {
  const known = devicesByRecorder.get(recorder) ?? {
    list: recorder.cameras.filter(({ parent }) => parent === undefined).map(deviceOf(recorder)),
    nextId: Math.max(0, ...recorder.cameras.map(({ id }) => id)) + 1,
  };
  devicesByRecorder.set(recorder, known);
  return known;
}

/** Every camera of the start is a device of its own, with all its streams. */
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
  });

export const devicesOf = (recorder: Recorder): readonly IpDevice[] => stateOf(recorder).list;

/** The camera of a device, and the further streams of it. */
export const camerasFrom = ({ cameras }: Recorder, device: number): Camera[] =>
  cameras.filter(({ id, parent = id }) => parent === device);

/** The recorder finds its camera some seconds later. */
export function addDevice(recorder: Recorder, settings: Omit<IpDevice, 'id'>): void {
  const state = stateOf(recorder);
  const device = { ...settings, id: state.nextId++ };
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

export function switchDevice(recorder: Recorder, device: IpDevice, enabled: boolean): void {
  if (device.enabled === enabled) return;
  device.enabled = enabled;
  for (const camera of camerasFrom(recorder, device.id)) camera.disabled = !enabled;
  search(recorder, device);
}

function search(recorder: Recorder, device: IpDevice): void {
  const find = () => {
    const isWanted = device.enabled && devicesOf(recorder).includes(device);
    if (isWanted && camerasFrom(recorder, device.id).length === 0) recorder.cameras.push(newCamera(device));
  };
  setTimeout(find, SEARCH_TIME).unref();
}

const newCamera = ({ id, host }: IpDevice): Camera => ({
  id,
  name: `Camera ${host}`,
  scene: newScenes[id % newScenes.length] ?? 'entrance',
  width: 1280,
  height: 720,
  frameRate: 10,
  osd: nameAndClock,
  signal: {},
});
