import { watch } from '../conditions';
import { type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { describeAssociation } from '../routes/cameraSettings';
import type { Site } from '../Site';
import { defaultOsd } from '../site/cameraSettings';
import type { Camera } from '../site/records';
import { type Visitor, visibleCameras, visitorOf } from '../visitors';

/** Where the subscription channel is, and what clients without one ask for instead. */
export const channelRoutes = (site: Site): RouteTable => ({
  brokerConfig: async ({ incoming }) => {
    if (!site.isBefore('9.6')) throw new Refusal('There is no broker.');
    const { localAddress: host = '127.0.0.1' } = incoming.socket;
    const [port, sslPort] = await Promise.all([
      site.broker.open('http', host),
      site.broker.open('https', host),
    ]);
    return succeed({ port, sslPort });
  },

  legacyWebsocketStatus: async (request) => {
    const { cameras } = await watch(visitorOf(site, request));
    return succeed({ camera: [...cameras].map(([id, status]) => ({ id, status })) });
  },

  legacyWebsocketCamerasOsd: (request) =>
    succeed({
      camera: visibleCameras(visitorOf(site, request)).map(({ id, osd = defaultOsd }) => ({
        cameraId: `${id}`,
        osdInfo: osd,
      })),
    }),

  associations: (request) =>
    succeed({
      associations: visibleCameras(visitorOf(site, request)).flatMap((camera) => {
        const association = describeAssociation(camera);
        return association ? [{ cameraId: `${camera.id}`, ...association }] : [];
      }),
    }),

  devices: (request) => {
    const visitor = visitorOf(site, request);
    const devices = visibleCameras(visitor).filter(({ parent }) => parent === undefined);
    return succeed({ devices: devices.map((camera, index) => describeDevice(camera, index, visitor)) });
  },
});

/** Every camera is a device of its own, with all its streams. */
function describeDevice(camera: Camera, index: number, visitor: Visitor) {
  const { id, name, disabled = false, hasNoVideo = false, signal, ptz = false } = camera;
  const streams = visibleCameras(visitor).filter(({ parent }) => parent === id);
  return {
    id,
    name,
    host: visitor.recorder.address.replace(/\d+$/, `${100 + index}`),
    port: 80,
    type: 'Acme',
    model: ptz ? 'Dome 20' : 'Bullet 4',
    macAddress: `00-16-3E-60-00-${index.toString(16).toUpperCase().padStart(2, '0')}`,
    firmware: '5.2.1',
    enabled: !disabled,
    isConnected: !disabled && !hasNoVideo && signal?.lostAt === undefined,
    cameras: [camera, ...streams].map((stream) => ({
      cameraId: stream.id,
      parentCameraId: id,
      name: stream.name,
      isPrimary: stream === camera,
    })),
    user: 'recorder',
    serial: `CAM-${id}`,
    videoStandard: 0,
    connectionProtocol: 1,
  };
}
