import { readUtcText } from '../dates';
import { findView } from '../digitalViews';
import { findSearch } from '../findSearch';
import { isUpgrade, type Route, type RouteTable } from '../http';
import { answerNoFrame, answerNoSingleFrame } from '../noFrame';
import { noSuchPath, Refusal } from '../Refusal';
import type { Site } from '../Site';
import { sendLive, sendRecorded, sendThumbnail } from '../sendPicture';
import { enter, visitorOf } from '../visitors';
import { streamLive } from './liveStream';

/** Single pictures of cameras, live and recorded. */
export const stillPictureRoutes = (site: Site): RouteTable => {
  /** The picture of now, or the one at which a search stands. */
  const current: Route = async (request) => {
    const { data } = request;
    const visitor = visitorOf(site, request);
    // A digital-PTZ view that was made over a search names the search as its session.
    const search = data.has('search_id')
      ? findSearch(site, data, visitor.recorder)
      : site.sessions.use(visitor.s)?.search;
    if (search) return (await sendRecorded(data, visitor, new Date(search.time))) ?? answerNoFrame(site);
    const picture = await sendLive(data, visitor);
    if (!picture && site.noFrame !== 'pixel') throw new Refusal('No video', 503);
    return picture ?? answerNoFrame(site);
  };

  return {
    video: (request) => (isUpgrade(request) ? streamLive(site, request) : current(request)),
    legacyGetFrame: current,
    cachedThumbnail: (request) => sendThumbnail(request.data, visitorOf(site, request)),

    searchVideo: async (request) => {
      if (site.isBefore('9.7')) throw noSuchPath(request.path);
      const { data } = request;
      const visitor = visitorOf(site, request);
      const search = findSearch(site, data, visitor.recorder);
      const time = readUtcText(data.get('time'));
      // A digital-PTZ view that was made over the search belongs to the search's session.
      const inSearch = enter(site, data.get('search_id') ?? '');
      const viewer = findView(inSearch, data.get('camera')) ? inSearch : visitor;
      const picture = search.has(time) && (await sendRecorded(data, viewer, time));
      return picture || answerNoSingleFrame(site, visitor, data);
    },

    searchSnapshot: async (request) => {
      const { data } = request;
      const visitor = visitorOf(site, request);
      const time = readUtcText(data.get('time'));
      const answer = await sendRecorded(data, visitor, time);
      if (!answer) throw new Refusal('Nothing recorded', 404);
      return answer;
    },
  };
};
