/*
 * Lists the devices that a recorder has its cameras from, and lets them be added, changed and
 * deleted. A change goes through `keeperOf`, which checks the right, then through `findDevice` or
 * `readSettings`, which refuse bad input, and is made inside `change`. If a device is switched off
 * or deleted, `endVideo` then ends the video of its cameras. The list needs no such right, but is
 * cut down to what the visitor may see.
 */
import { endVideo } from '../endVideo';
import { byMethod, type DemoRequest, type RouteTable, succeed } from '../http';
import {
  addDevice,
  camerasFrom,
  type DeviceSettings,
  deleteDevice,
  devicesOf,
  hostOf,
  isAdmitted,
  updateDevice,
} from '../ipDevices';
import { readNumber } from '../ptzCommands';
import { notPermitted, Refusal } from '../Refusal';
import { mayChangeCameras } from '../rights';
import type { Site } from '../Site';
import { deviceTypes } from '../site/deviceTypes';
import type { Camera, IpDevice } from '../site/records';
import { change, readerOf } from '../storing';
import { type Visitor, visibleCameras, visitorOf } from '../visitors';

/** The devices that recorders have their cameras from. */
export const ipDeviceRoutes = (site: Site): RouteTable => {
  const keeperOf = (request: DemoRequest): Visitor => {
    const visitor = visitorOf(site, request);
    if (!mayChangeCameras(visitor.group)) throw notPermitted();
    return visitor;
  };

  return {
    deviceTypes: (request) => {
      keeperOf(request);
      return succeed({ deviceTypes });
    },

    devices: byMethod({
      GET: (request) => succeed({ devices: describeDevices(readerOf(visitorOf(site, request))) }),
      POST: (request) => {
        const { recorder } = keeperOf(request);
        const type = deviceTypes.find(({ name }) => name === request.data.get('deviceType'));
        if (!type) throw new Refusal('There is no such type of device.');
        // The settings are read before `addDevice` is called, so a refusal leaves the recorder
        // without a half-made device.
        change(recorder, () => addDevice(recorder, type, readSettings(request.data)));
        return succeed();
      },
      PUT: (request) => {
        const { recorder } = keeperOf(request);
        const device = findDevice(request, devicesOf(recorder));
        change(recorder, () => updateDevice(recorder, device, readSettings(request.data)));
        // Looked at after the update, so it is the new setting that counts. Each change that
        // leaves the device disabled comes through here, even if it was so before.
        if (!device.enabled) endVideo(site, recorder, camerasFrom(recorder, device.id));
        return succeed();
      },
      DELETE: (request) => {
        const { recorder } = keeperOf(request);
        const device = findDevice(request, devicesOf(recorder));
        // The arguments are worked out first: the device is already gone when `endVideo` gets the
        // cameras that `deleteDevice` returned.
        endVideo(
          site,
          recorder,
          change(recorder, () => deleteDevice(recorder, device)),
        );
        return succeed();
      },
    }),
  };
};

function findDevice({ data }: DemoRequest, devices: readonly IpDevice[]): IpDevice {
  // Compared as text, so `01` does not find device 1, and a missing id finds none.
  const device = devices.find(({ id }) => `${id}` === data.get('id'));
  if (!device) throw new Refusal('There is no such device.');
  return device;
}

function readSettings(data: URLSearchParams): DeviceSettings {
  const host = data.get('host');
  if (!host) throw new Refusal('A device needs an address.');
  // Null means that no password was sent; the key is then left out and the stored one stays. An
  // empty password counts as sent. `enabled`, in contrast, is false unless the text is exactly
  // `true`, so leaving it out switches the device off.
  const password = data.get('password');
  return {
    host,
    port: data.get('port') ? readNumber(data, 'port') : 0, // some types have none
    user: data.get('user') ?? '',
    connectionProtocol: readNumber(data, 'connectionProtocol'),
    enabled: data.get('enabled') === 'true',
    ...(password !== null && { password }),
  };
}

/** Those that the visitor sees a camera of. What has none yet concerns whoever looks after the devices. */
function describeDevices(visitor: Visitor) {
  const { recorder, group } = visitor;
  const visible = visibleCameras(visitor);
  return devicesOf(recorder).flatMap((device) => {
    // All cameras are needed beside the visible ones, to tell a device without cameras from one
    // whose cameras are hidden from this visitor.
    const all = camerasFrom(recorder, device.id);
    const cameras = all.filter((camera) => visible.includes(camera));
    const isListed = all.length > 0 ? cameras.length > 0 : mayChangeCameras(group);
    return isListed ? [describe(device, cameras)] : [];
  });
}

/**
 * A camera without any record of its signal counts as sending.
 */
const isSending = ({ disabled, hasNoVideo, signal }: Camera): boolean =>
  !disabled && !hasNoVideo && signal?.lostAt === undefined;

function describe(device: IpDevice, cameras: readonly Camera[]) {
  const { id, type, host, port, user, connectionProtocol, enabled, videoStandard } = device;
  // The first camera that the visitor sees lends its name and decides the model. Without one the
  // name comes from the host, and model, firmware and serial are undefined.
  const [camera] = cameras;
  // The MAC address ends in the high and the low byte of the id: 300 gives `01-2C`. `isConnected`
  // needs a camera that is sending, so a device that has none yet is not connected.
  return {
    id,
    type,
    host,
    port,
    user,
    connectionProtocol,
    enabled,
    videoStandard,
    name: camera?.name ?? hostOf(host),
    macAddress: `00-16-3E-C0-${[id >> 8, id & 255].map(toHex).join('-')}`,
    isConnected: isAdmitted(device) && cameras.some(isSending),
    cameras: cameras.map((stream) => ({
      cameraId: stream.id,
      parentCameraId: stream.parent ?? stream.id,
      name: stream.name,
      isPrimary: stream.parent === undefined,
    })),
    // The recorder asks the device itself.
    model: camera && (camera.ptz ? 'Dome 20' : 'Bullet 4'),
    firmware: camera && '5.2.1',
    serial: camera && `CAM-${id}`,
  };
}

const toHex = (byte: number): string => byte.toString(16).toUpperCase().padStart(2, '0');
