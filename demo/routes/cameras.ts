import { osdDisplay, osdPosition } from '../../www/scripts/api-v2/head/fonts';
import { cameraFormats } from '../../www/scripts/api-v2/head/mediaTypes';
import { type RouteTable, withoutEmpty } from '../http';
import type { Site } from '../Site';
import { defaultOsd, type Osd } from '../site/cameraSettings';
import type { Camera } from '../site/records';
import type { CameraFormat } from '../steering';
import { readerOf } from '../storing';
import { type Visitor, visibleCameras, visitorOf } from '../visitors';
import { asOlderText } from './recorders';

/** The cameras of a recorder. */
export const cameraRoutes = (site: Site): RouteTable => ({
  getCameraList: (request) => {
    const visitor = readerOf(visitorOf(site, request));
    // Older clients don't know the parameter, and are told of disabled cameras by their state.
    const showAll = request.data.get('showAll');
    const { minutesEastOfGreenwich: minutes } = visitor.recorder;
    const cameras = visibleCameras(visitor)
      .filter(({ disabled }) => showAll !== '0' || !disabled)
      .map((camera) => ({
        ...describeCamera(site, camera, visitor),
        ...(showAll === null && camera.disabled && { state: DISABLED }),
      }));
    return asOlderText(site, {
      timezone: minutes / 60,
      timezone_minutes: minutes,
      ...withoutEmpty({ Cameras: cameras }),
    });
  },
});

/** The state of a camera, beside 0 and 1, which tell whether it has video. */
const DISABLED = 2;

const describeCamera = (site: Site, camera: Camera, { s }: Visitor) => ({
  ...(camera.idParts ?? { id: `${camera.id}`, ...partsOf(camera.id) }),
  ctx: 0,
  name: camera.name,
  ptz: camera.ptz ? 1 : 0,
  disabled: camera.disabled ? 1 : 0,
  state: camera.hasNoVideo ? 1 : 0,
  OSD: describeOsd(camera.osd ?? defaultOsd),
  digitalPtz: camera.digitalPtz ?? [],
  formats: formatsOf(camera).filter((format) => site.formats?.includes(format) ?? true),
  resolution: camera.hidesResolution ? null : { width: camera.width, height: camera.height },
  quality: camera.quality ?? 8,
  frameRate: camera.hidesFrameRate ? undefined : camera.frameRate,
  parentId: camera.parent === undefined ? null : `${camera.parent}`,
  rotation: camera.rotation ?? 0,
  streamFormats: [],
  isSearchOnly: camera.searchOnly ?? false,
  isRVWConfigured: camera.protection !== undefined,
  isRVWOverride: camera.protection?.liftedFor.includes(s) ?? false,
});

/** Plugin, device and interface, of which older clients make the id. */
const partsOf = (id: number) => ({ p: 0, d: id >> 8, i: id & 0xff });

const formatsOf = ({ isH264Only, clip }: Camera): CameraFormat[] => [
  ...(isH264Only ? [] : [cameraFormats.jpeg, cameraFormats.transcodedJpeg]),
  ...(clip ? [cameraFormats.h264] : []),
];

/** The list has the position as a text such as "top-left", and a flag for each bit. */
function describeOsd({ position, display }: Osd) {
  const [place = 'none'] = Object.entries(osdPosition).find(([, value]) => value === position) ?? [];
  const flags = Object.entries(osdDisplay).map(([name, bit]) => [name, (display & bit) !== 0]);
  return { position: place.replace(/[A-Z]/, '-$&').toLowerCase(), ...Object.fromEntries(flags) };
}
