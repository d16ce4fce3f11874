import { ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { ask, type Callback } from '../request/call';
import {
  flagOf,
  idOf,
  listOf,
  needed,
  numberOf,
  type Read,
  type Reader,
  readList,
  recordOf,
  type Sent,
  textOf,
} from '../request/reading';
import type { Server } from '../Server';
import { pidToCameraId } from '../util/cameraId';
import { Camera, CameraResolution } from '../video';

const cameraRecord = recordOf({
  id: idOf,
  ctx: numberOf,
  name: textOf,
  ptz: numberOf,
  disabled: numberOf,
  state: numberOf,
  OSD: recordOf({ position: textOf, name: flagOf, time: flagOf, date: flagOf, timezone: flagOf }),
  digitalPtz: listOf(textOf),
  formats: listOf(textOf),
  resolution: recordOf({ width: needed(numberOf), height: needed(numberOf) }),
  quality: numberOf,
  frameRate: numberOf,
  parentId: idOf,
  rotation: numberOf,
  streamFormats: listOf(textOf),
  isSearchOnly: flagOf,
  isRVWConfigured: flagOf,
  isRVWOverride: flagOf,
});

/** Plugin, interface and device: what the id is made of where it doesn't come along. */
const partsRecord = recordOf({
  p: needed(numberOf),
  i: needed(numberOf),
  d: needed(numberOf),
  ctx: numberOf,
});

export type CameraDetails = Read<typeof cameraRecord> & { id: ItemId };

/** Reads one camera of a list. Without an id, no request could name it. */
export const cameraOf: Reader<CameraDetails> = (sent) => {
  const camera = cameraRecord(sent);
  if (!camera) return undefined;
  const id = camera.id ?? idFromParts(sent);
  return id === undefined ? undefined : { ...camera, id };
};

const idFromParts: Reader<ItemId> = (sent) => {
  const parts = partsRecord(sent);
  return parts && pidToCameraId(parts.p, parts.i, parts.d, parts.ctx);
};

export function getCameras(server: Server, callback: Callback<[Camera[], Server]>, showAll: boolean): void {
  const data = { s: server.sessionId, output: 'json', showAll: showAll ? 1 : 0 };
  const read = (reply: Sent): [Camera[], Server] => {
    const cameras = readList(reply, 'Cameras', cameraOf).map((camera) => readCamera(camera, server));
    keepTimeZone(server, reply);
    return [cameras, server];
  };
  const request = { path: urls.getCameraList, data, rank: 'load' } as const;
  ask(server.service, request, callback, read, { content: 'Cameras' });
}

export function readCamera(camera: CameraDetails, server: Server): Camera {
  const { resolution } = camera;
  const isPtz = camera.ptz === 1;
  return new Camera(
    server,
    camera.id,
    camera.ctx,
    camera.name,
    isPtz,
    camera.disabled !== 0,
    (camera.state ?? camera.disabled) === 0, // recorders without a state have video of every enabled camera
    camera.OSD,
    isPtz ? ptzTypes.standard : ptzTypes.none,
    camera.digitalPtz,
    camera.formats,
    resolution && new CameraResolution(resolution.width, resolution.height),
    camera.quality,
    camera.frameRate,
    camera.parentId,
    camera.rotation,
    camera.streamFormats,
    camera.isSearchOnly,
    camera.isRVWConfigured,
    camera.isRVWOverride,
  );
}

/** Only recorders that write text into their pictures tell their time zone. */
function keepTimeZone(server: Server, reply: Sent): void {
  const [hours, minutes] = [numberOf(reply.timezone), numberOf(reply.timezone_minutes)];
  server.gmtOffset = hours ?? server.gmtOffset;
  server.gmtOffsetMinutes = minutes ?? server.gmtOffsetMinutes;
  if ((hours ?? minutes) !== undefined) server.osd = true;
}
