import { osdDisplay, osdPosition } from '../../www/scripts/api-v2/head/fonts';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import { byMethod, type DemoReply, type RouteTable, succeed } from '../http';
import { Refusal } from '../Refusal';
import { hasAudio } from '../rights';
import type { Site } from '../Site';
import { defaultOsd, type Osd } from '../site/cameraSettings';
import type { AudioDevice, Camera } from '../site/records';
import { listen } from '../sound/listen';
import { type Visitor, visibleCameras, visitorOf } from '../visitors';
import { asOlderText } from './recorders';

/** The cameras and audio devices of a recorder. */
export const cameraRoutes = (site: Site): RouteTable => ({
  getCameraList: (request) => {
    const visitor = visitorOf(site, request);
    const showsAll = request.data.get('showAll') === '1';
    const { minutesEastOfGreenwich: minutes } = visitor.recorder;
    return asOlderText(site, {
      timezone: minutes / 60,
      timezone_minutes: minutes,
      Cameras: visibleCameras(visitor)
        .filter(({ disabled }) => showsAll || !disabled)
        .map((camera) => describeCamera(camera, visitor)),
    });
  },

  audio: byMethod({
    GET: (request) => {
      if (!request.data.has('s')) return succeed({ formats: ['raw'] });
      const devices = visibleAudio(visitorOf(site, request));
      const heard = request.data.get('a');
      if (heard === null) return succeed({ audio: devices.map(describeAudio) });
      const device = devices.find(({ id, enabled, input }) => `${id}` === heard && enabled && input);
      if (!device) throw new Refusal('Nothing to hear', 404);
      return streamSound(device);
    },
  }),
});

const visibleAudio = ({ recorder, group }: Visitor): AudioDevice[] =>
  recorder.audioDevices.filter(({ id }) => hasAudio(group, id));

/** What a microphone hears from now on, until the listener goes away. */
const streamSound = ({ name, frequency }: AudioDevice): DemoReply => ({
  stream: (response) => {
    response.writeHead(200, { 'Content-Type': 'application/octet-stream', 'Cache-Control': 'no-store' });
    const stop = listen({ device: name, sampleRate: frequency }, ({ samples }) => response.write(samples));
    response.once('close', stop);
  },
});

const describeAudio = (device: AudioDevice) => ({ ...device, id: `${device.id}` });

const describeCamera = (camera: Camera, { s }: Visitor) => ({
  ...(camera.idParts ?? { id: `${camera.id}` }),
  ctx: 0,
  name: camera.name,
  ptz: camera.ptz ? 1 : 0,
  disabled: camera.disabled ? 1 : 0,
  state: camera.hasNoVideo ? 1 : 0,
  OSD: describeOsd(camera.osd ?? defaultOsd),
  digitalPtz: camera.digitalPtz ?? [],
  formats: [cameraFormats.jpeg, cameraFormats.transcodedJpeg, ...(camera.clip ? [cameraFormats.h264] : [])],
  resolution: { width: camera.width, height: camera.height },
  quality: camera.quality ?? 8,
  frameRate: camera.frameRate,
  parentId: camera.parent === undefined ? null : `${camera.parent}`,
  rotation: camera.rotation ?? 0,
  streamFormats: [],
  isSearchOnly: camera.searchOnly ?? false,
  isRVWConfigured: camera.protection !== undefined,
  isRVWOverride: camera.protection?.liftedFor.includes(s) ?? false,
});

/** The list has the position as a text such as "top-left", and a flag for each bit. */
function describeOsd({ position, display }: Osd) {
  const [place = 'none'] = Object.entries(osdPosition).find(([, value]) => value === position) ?? [];
  const flags = Object.entries(osdDisplay).map(([name, bit]) => [name, (display & bit) !== 0]);
  return { position: place.replace(/[A-Z]/, '-$&').toLowerCase(), ...Object.fromEntries(flags) };
}
