/*
 * Serves thumbnails in two steps under one address. A request without a frame number opens a
 * search: it picks the moments at which something was recorded, remembers them under a new session
 * and returns their count and times. Requests that follow bring that session and the index of a
 * moment, and get the picture drawn for it.
 */
import { drawPicture } from '../cameraPictures';
import { readUtcText, toUtcText } from '../dates';
import { findListedCamera } from '../findCamera';
import { type DemoReply, type DemoRequest, type RouteTable, succeed } from '../http';
import { openSearchSession } from '../openSearchSession';
import { notPermitted, Refusal, sessionExpired } from '../Refusal';
import { recordingsOf } from '../recordings';
import { maySearch } from '../rights';
import { Search } from '../Search';
import type { Session } from '../Sessions';
import type { Site } from '../Site';
import type { Camera } from '../site/records';
import { visitorOf } from '../visitors';
import { wantedSize } from '../wantedSize';

/** No client shows more at once: whoever asks for more has mistaken the interval. */
const MOST_THUMBNAILS = 10_000;

/** Still pictures spread over a stretch of recordings. Each search is a session, and ends as sessions do. */
export const thumbnailRoutes = (site: Site): RouteTable => {
  // Keyed by the session object itself, so an entry can be cleared away once nothing else holds
  // the session.
  const searches = new WeakMap<Session, { camera: Camera; times: Date[] }>();

  const openSearch = async (request: DemoRequest): Promise<DemoReply> => {
    const { data } = request;
    const visitor = visitorOf(site, request);
    const { recorder, group } = visitor;
    if (!maySearch(group, 'cameras')) throw notPermitted();
    const camera = findListedCamera(visitor, data.get('camera'));
    const [start, end] = [readUtcText(data.get('start')), readUtcText(data.get('end'))];
    const span = { start: start.getTime(), end: end.getTime() };
    const recordings = await recordingsOf(camera, recorder, span);
    // A recording includes its start and excludes its end. Moments in gaps are dropped before the
    // frames are numbered, so indices run on without holes: with 0, 30, 60 and 90 seconds and
    // nothing recorded at 30, frame 1 is the one at 60.
    const times = spread(start, end, Number(data.get('interval'))).filter((time) =>
      recordings.some((recording) => recording.start <= +time && +time < recording.end),
    );
    // Nothing to show opens no session, so this answer carries no session id.
    if (times.length === 0) return succeed({ frames: '0' });

    const search = new Search(span, { kind: 'thumbnails' });
    const session = openSearchSession(site, request, visitor, search);
    searches.set(session, { camera, times });
    return succeed({
      frames: `${times.length}`,
      session_id: session.id,
      frames_timestamps: times.map((time) => Math.floor(time.getTime() / 1000)),
      start: toUtcText(start),
      end: toUtcText(end),
    });
  };

  const sendThumbnail = async ({ data }: DemoRequest): Promise<DemoReply> => {
    const session = site.sessions.use(data.get('s') ?? '');
    const search = session && searches.get(session);
    // A live session that wasn't opened by a thumbnail search ends here too, since it has no
    // entry.
    if (!search) throw sessionExpired();
    const { camera, times } = search;
    // An index past the end, or one that is no number, finds nothing and is answered with 404.
    const time = times[Number(data.get('frame'))];
    if (!time) throw new Refusal('Unknown frame', 404);
    const body = await drawPicture(camera, session.recorder, time, wantedSize(data, camera));
    return { body, headers: { 'Content-Type': 'image/jpeg' } };
  };

  return {
    thumbnail: (request) => (request.data.has('frame') ? sendThumbnail(request) : openSearch(request)),
  };
};

/** A time every so many seconds, from the start on and before the end. */
function spread(start: Date, end: Date, seconds: number): Date[] {
  // Rounded up so that a last, shorter step still counts: 100 seconds by 30 give 4 times (0, 30,
  // 60, 90), while 90 by 30 give 3, as the end itself is left out.
  const length = Math.ceil((end.getTime() - start.getTime()) / (seconds * 1000));
  // Written as a negation so that NaN is refused along with zero and negative numbers. A missing
  // interval reads as 0 and is refused as well.
  if (!(seconds > 0) || length > MOST_THUMBNAILS) throw new Refusal('The interval is too short.');
  return Array.from({ length }, (_, index) => new Date(start.getTime() + index * seconds * 1000));
}
