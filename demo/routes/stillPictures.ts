import { drawPicture } from '../cameraPictures';
import { readUtcText } from '../dates';
import { findCamera } from '../findCamera';
import { findSearch } from '../findSearch';
import { isUpgrade, type Route, type RouteTable } from '../http';
import { notPermitted, Refusal } from '../Refusal';
import { isRecorded } from '../recordings';
import { mayLive, maySearch } from '../rights';
import type { Site } from '../Site';
import type { Answer } from '../steering';
import { type Visitor, visitorOf } from '../visitors';
import { thumbnailSize, wantedSize } from '../wantedSize';
import { streamLive } from './liveStream';

const NOTHING_RECORDED: Answer = { status: 204, headers: { 'Cache-Control': 'no-store' } };

/** Single pictures of cameras, live and recorded. */
export const stillPictureRoutes = (site: Site): RouteTable => {
  /** The picture of now, or the one at which a search stands. */
  const current: Route = (request) => {
    const { data } = request;
    const visitor = visitorOf(site, request);
    // A digital-PTZ view that was made over a search names the search as its session.
    const search = data.has('search_id')
      ? findSearch(site, data, visitor.recorder)
      : site.sessions.use(visitor.s)?.search;
    return search ? sendRecorded(data, visitor, new Date(search.time)) : sendLive(data, visitor, wantedSize);
  };

  return {
    video: (request) => (isUpgrade(request) ? streamLive(site, request) : current(request)),
    legacyGetFrame: current,
    cachedThumbnail: (request) => sendLive(request.data, visitorOf(site, request), thumbnailSize),

    searchVideo: (request) => {
      if (site.isBefore('9.7')) throw new Refusal(`There is no ${request.path} here.`, 404);
      const { data } = request;
      const visitor = visitorOf(site, request);
      findSearch(site, data, visitor.recorder);
      return sendRecorded(data, visitor, readUtcText(data.get('time')));
    },

    searchSnapshot: async (request) => {
      const { data } = request;
      const answer = await sendRecorded(data, visitorOf(site, request), readUtcText(data.get('time')));
      if (answer === NOTHING_RECORDED) throw new Refusal('Nothing recorded', 404);
      return answer;
    },
  };
};

async function sendLive(data: URLSearchParams, visitor: Visitor, sizeOf: typeof wantedSize): Promise<Answer> {
  if (!mayLive(visitor.group, 'cameras')) throw notPermitted();
  const camera = findCamera(visitor, data);
  return asFile(data, await drawPicture(camera, visitor.recorder, new Date(), sizeOf(data, camera)));
}

async function sendRecorded(data: URLSearchParams, visitor: Visitor, time: Date): Promise<Answer> {
  if (!maySearch(visitor.group, 'cameras')) throw notPermitted();
  const camera = findCamera(visitor, data);
  if (!isRecorded(camera, visitor.recorder, time.getTime())) return NOTHING_RECORDED;
  return asFile(data, await drawPicture(camera, visitor.recorder, time, wantedSize(data, camera)));
}

function asFile(data: URLSearchParams, jpeg: Buffer): Answer {
  const name = data.get('download');
  return {
    body: jpeg,
    headers: {
      'Content-Type': 'image/jpeg',
      'Cache-Control': 'no-store',
      ...(name && { 'Content-Disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}` }),
    },
  };
}
