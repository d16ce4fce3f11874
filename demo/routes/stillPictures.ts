import { readUtcText } from '../dates';
import { findView } from '../digitalViews';
import { findSearch } from '../findSearch';
import { isUpgrade, type Route, type RouteTable } from '../http';
import { noSuchPath, Refusal } from '../Refusal';
import type { Site } from '../Site';
import { isWithin, NOTHING_RECORDED, sendLive, sendRecorded, sendThumbnail } from '../sendPicture';
import { enter, visitorOf } from '../visitors';
import { streamLive } from './liveStream';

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
    return search ? sendRecorded(data, visitor, new Date(search.time)) : sendLive(data, visitor);
  };

  return {
    video: (request) => (isUpgrade(request) ? streamLive(site, request) : current(request)),
    legacyGetFrame: current,
    cachedThumbnail: (request) => sendThumbnail(request.data, visitorOf(site, request)),

    searchVideo: (request) => {
      if (site.isBefore('9.7')) throw noSuchPath(request.path);
      const { data } = request;
      const visitor = visitorOf(site, request);
      const { span } = findSearch(site, data, visitor.recorder);
      const time = readUtcText(data.get('time'));
      if (!isWithin(span, time)) return NOTHING_RECORDED;
      // A digital-PTZ view that was made over the search belongs to the search's session.
      const inSearch = enter(site, data.get('search_id') ?? '');
      const viewer = findView(inSearch, data.get('camera')) ? inSearch : visitor;
      return sendRecorded(data, viewer, time);
    },

    searchSnapshot: async (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      const time = readUtcText(data.get('time'));
      const answer = await sendRecorded(data, visitor, time);
      if (answer === NOTHING_RECORDED) throw new Refusal('Nothing recorded', 404);
      return answer;
    },
  };
};
