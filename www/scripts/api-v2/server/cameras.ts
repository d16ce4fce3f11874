import { ptzTypes } from '../head/mediaTypes';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import { pidToCameraId } from '../util/cameraId';
import { Camera, type CameraOsd, CameraResolution } from '../video';

export type CameraReply = {
  id?: ItemId;
  /** Plugin, interface and device: what the id is made of where it doesn't come along. */
  p?: number;
  i?: number;
  d?: number;
  ctx?: number;
  name?: string;
  ptz?: number;
  disabled?: number;
  state?: number;
  OSD?: CameraOsd | null;
  digitalPtz?: string[];
  formats?: string[];
  resolution?: { width: number; height: number } | null;
  quality?: number;
  frameRate?: number;
  parentId?: ItemId | null;
  rotation?: number;
  streamFormats?: string[];
  isSearchOnly?: boolean;
  isRVWConfigured?: boolean;
  isRVWOverride?: boolean;
};

type CameraListReply = { Cameras?: CameraReply[]; timezone?: number; timezone_minutes?: number };

export function getCameras(server: Server, callback: Callback<[Camera[], Server]>, showAll: boolean): void {
  const data = { s: server.sessionId, output: 'json', showAll: showAll ? 1 : 0 };
  const read = (reply: CameraListReply): [Camera[], Server] => {
    const cameras = listOf(reply.Cameras).map((camera) => responseToCameraInstance(camera, server));
    keepTimeZone(server, reply);
    return [cameras, server];
  };
  call(server.service, { path: urls.getCameraList, data }, callback, read, {
    content: 'Cameras',
    list: 'Cameras',
  });
}

export function responseToCameraInstance(camera: CameraReply, server: Server): Camera {
  const { id, p = 0, i = 0, d = 0, ctx, resolution } = camera;
  const isPtz = camera.ptz === 1;
  return new Camera(
    server,
    id ?? pidToCameraId(p, i, d, ctx),
    ctx,
    camera.name,
    isPtz,
    camera.disabled !== 0,
    (camera.state ?? camera.disabled) === 0, // recorders without a state have video of every enabled camera
    camera.OSD ?? {},
    isPtz ? ptzTypes.standard : ptzTypes.none,
    listOf(camera.digitalPtz),
    listOf(camera.formats),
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
function keepTimeZone(server: Server, { timezone, timezone_minutes }: CameraListReply): void {
  server.gmtOffset = timezone ?? server.gmtOffset;
  server.gmtOffsetMinutes = timezone_minutes ?? server.gmtOffsetMinutes;
  if ((timezone ?? timezone_minutes ?? null) !== null) server.osd = true;
}
