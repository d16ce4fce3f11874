import { drawPicture, type PictureSize } from '../cameraPictures';
import { readUtcText } from '../dates';
import type { DemoReply, DemoRequest, Route, RouteTable } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive, maySearch } from '../rights';
import type { Site } from '../Site';
import type { Camera } from '../site/records';
import { type Visitor, visibleCameras, visitorOf } from '../visitors';

const DAY = 24 * 3_600_000;

/** Single pictures of cameras, live and recorded. */
export const stillPictureRoutes = (site: Site): RouteTable => {
  const live: Route = (request) => {
    const visitor = visitorOf(site, request);
    if (!mayLive(visitor.group, 'cameras')) throw notPermitted();
    return sendPicture(request, visitor, new Date());
  };

  return {
    video: live,
    legacyGetFrame: live,
    cachedThumbnail: live,

    searchSnapshot: (request) => {
      const visitor = visitorOf(site, request);
      if (!maySearch(visitor.group, 'cameras')) throw notPermitted();
      const time = readUtcText(request.data.get('time'));
      const age = Date.now() - time.getTime();
      if (age < 0 || age > visitor.recorder.daysRecorded * DAY) throw new Refusal('Nothing recorded', 404);
      return sendPicture(request, visitor, time);
    },
  };
};

function findCamera(visitor: Visitor, data: URLSearchParams): Camera {
  const camera = visibleCameras(visitor).find(({ id }) => `${id}` === data.get('camera'));
  if (!camera) throw new Refusal('Unknown camera', 404);
  if (camera.disabled || camera.hasNoVideo) throw new Refusal('No video', 404);
  return camera;
}

async function sendPicture({ data }: DemoRequest, visitor: Visitor, time: Date): Promise<DemoReply> {
  const camera = findCamera(visitor, data);
  const name = data.get('download');
  return {
    body: await drawPicture(camera, visitor.recorder, time, wantedSize(data, camera)),
    headers: {
      'Content-Type': 'image/jpeg',
      'Cache-Control': 'no-store',
      ...(name && { 'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}` }),
    },
  };
}

/** A picture keeps its shape: it fills the wanted size as far as it can, and never outgrows the camera's own. */
function wantedSize(data: URLSearchParams, { width, height, quality = 8 }: Camera): PictureSize {
  if (data.get('format') === 'jpeg') return { width, height, quality };
  const [, thumbnailWidth, thumbnailHeight] = data.get('size')?.match(/(\d+)x(\d+)/) ?? [];
  const wantedWidth = Number(thumbnailWidth ?? data.get('w')) || width;
  const wantedHeight = Number(thumbnailHeight ?? data.get('h')) || height;
  const scale = Math.min(1, wantedWidth / width, wantedHeight / height);
  return {
    width: Math.max(1, Math.round(width * scale)),
    height: Math.max(1, Math.round(height * scale)),
    quality: Number(data.get('q')) || quality,
  };
}
