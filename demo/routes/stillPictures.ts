import { drawPicture } from '../cameraPictures';
import { readUtcText } from '../dates';
import { findCamera } from '../findCamera';
import { type DemoReply, type DemoRequest, isUpgrade, type RouteTable } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { mayLive, maySearch } from '../rights';
import type { Site } from '../Site';
import { type Visitor, visitorOf } from '../visitors';
import { thumbnailSize, wantedSize } from '../wantedSize';
import { streamLive } from './liveStream';

const DAY = 24 * 3_600_000;

/** Single pictures of cameras, live and recorded. */
export const stillPictureRoutes = (site: Site): RouteTable => {
  const live = (request: DemoRequest, sizeOf = wantedSize) => {
    const visitor = visitorOf(site, request);
    if (!mayLive(visitor.group, 'cameras')) throw notPermitted();
    return sendPicture(request, visitor, new Date(), sizeOf);
  };

  return {
    video: (request) => (isUpgrade(request) ? streamLive(site, request) : live(request)),
    legacyGetFrame: live,
    cachedThumbnail: (request) => live(request, thumbnailSize),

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

async function sendPicture(
  { data }: DemoRequest,
  visitor: Visitor,
  time: Date,
  sizeOf = wantedSize,
): Promise<DemoReply> {
  const camera = findCamera(visitor, data);
  const name = data.get('download');
  return {
    body: await drawPicture(camera, visitor.recorder, time, sizeOf(data, camera)),
    headers: {
      'Content-Type': 'image/jpeg',
      'Cache-Control': 'no-store',
      ...(name && { 'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}` }),
    },
  };
}
