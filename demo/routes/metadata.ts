/*
 * Answers with timelines of what was recorded in a span, or with a single frame from that span.
 * The two belong together: the newer form of the timeline answer opens a search session, and a
 * later frame request passes that session as s, from which its search is found again. Older
 * clients get the timelines of cameras alone and no session, so they cannot go on to frames from
 * that answer.
 */
import { readSpan, readUtcText, toUtcText } from '../dates';
import { findInputs } from '../findInputs';
import { searchOf } from '../findSearch';
import { type DemoReply, type DemoRequest, type RouteTable, succeed } from '../http';
import { answerNoSingleFrame } from '../noFrame';
import { openSearchSession } from '../openSearchSession';
import type { Span } from '../pictures/motion';
import { Refusal } from '../Refusal';
import { maySearch } from '../rights';
import { Search } from '../Search';
import type { Site } from '../Site';
import { sendRecorded } from '../sendPicture';
import type { Stretch } from '../steering';
import { timelineOfSound, timelineOfVideo } from '../timelines';
import { enter, type Visitor, visitorOf } from '../visitors';

/** When and why something was recorded. Each newer answer is a session too, in which single frames can be had. */
export const metadataRoutes = (site: Site): RouteTable => ({
  metadata: (request) =>
    request.data.get('action') === 'frame' ? sendFrame(site, request) : sendTimelines(site, request),
});

async function sendTimelines(site: Site, request: DemoRequest): Promise<DemoReply> {
  const { data } = request;
  const visitor = visitorOf(site, request);
  const { recorder, group } = visitor;
  if (!maySearch(group, 'cameras')) throw new Refusal('Not permitted', 403);
  const inputs = findInputs(visitor, data);
  const span = readSpan(data);
  // The newer form needs both a version from 2.11 on and a client that asks for responseVersion 2.
  const isOlder = site.isBefore('2.11') || data.get('responseVersion') !== '2';

  // Pairs an id with its timeline, ready for Object.fromEntries. For older clients the list
  // becomes an object keyed by position, so two stretches give the keys 0 and 1.
  const entryOf = (id: number, stretches: readonly Stretch[]) => {
    const list = stretches.map((stretch) => ({ ...describeSpan(stretch), flags: stretch.flags }));
    return [id, { ...describeSpan(span), metadata: isOlder ? Object.fromEntries(list.entries()) : list }];
  };
  const cameras = await Promise.all(
    inputs.cameras.map(async (camera) => entryOf(camera.id, await timelineOfVideo(camera, recorder, span))),
  );
  // Returns before any sound is looked up, as the older form has no place for it.
  if (isOlder) return { body: Object.fromEntries(cameras) };

  const audio = await Promise.all(
    inputs.microphones.map(async (device) =>
      entryOf(device.id, await timelineOfSound(device, recorder, span)),
    ),
  );
  // The search keeps the span, which later decides whether a frame may be asked for at a given
  // time.
  const { id: sessionId } = openSearchSession(site, request, visitor, new Search(span, { kind: 'metadata' }));
  return succeed({ sessionId, cameras: Object.fromEntries(cameras), audio: Object.fromEntries(audio) });
}

const describeSpan = ({ start, end }: Span) => ({ start: toUtcText(start), end: toUtcText(end) });

async function sendFrame(site: Site, request: DemoRequest): Promise<DemoReply> {
  const { data } = request;
  const visitor = visitorOf(site, request);
  const search = searchOf(site, visitor.s);
  const time = readUtcText(data.get('time'));
  // A time outside the search is not drawn at all. That case and a drawing that yields nothing
  // both end in the same answer below.
  const picture = search.has(time) && (await drawFrame(site, visitor, data, time));
  return picture || answerNoSingleFrame(site, visitor, data);
}

function drawFrame(site: Site, visitor: Visitor, data: URLSearchParams, time: Date) {
  const view = data.get('digitalptz');
  if (view === null) return sendRecorded(data, visitor, time);
  // A digital-PTZ view is found in the session that has made it.
  const ofView = new URLSearchParams(data);
  // Changes a copy, because the caller still needs the request's own data if no frame can be
  // drawn. The view's id takes the place of the camera, and the visitor comes from the session
  // parameter, not from s, which names the search.
  ofView.set('camera', view);
  return sendRecorded(ofView, enter(site, data.get('session') ?? ''), time);
}
