import { clamp, sumBy } from 'es-toolkit';
import { readUtcText, toUtcText } from '../dates';
import { findListedCamera } from '../findCamera';
import { findSearch } from '../findSearch';
import { frameAt } from '../frameTimes';
import { type DemoReply, type DemoRequest, type RouteTable, succeed } from '../http';
import { openSearchSession } from '../openSearchSession';
import type { Span } from '../pictures/motion';
import { notPermitted, Refusal } from '../Refusal';
import { recordingsOf } from '../recordings';
import { maySearch } from '../rights';
import { NORMAL_SPEED, Search } from '../Search';
import type { Site } from '../Site';
import type { Camera, Recorder } from '../site/records';
import { requireKey, visitorOf } from '../visitors';

/** Searches in recordings: opening one, and playing it. Each is a session, and is ended by a log-out. */
export const searchRoutes = (site: Site): RouteTable => ({
  search: (request) => openSearch(site, request),

  speed: ({ data, argument }) => {
    const search = findSearch(site, data);
    if (argument) search.play(readWholeNumber(argument));
    return { body: `${search.speed}` };
  },

  step: ({ data, argument }) => {
    const search = findSearch(site, data);
    search.step(readWholeNumber(argument));
    return { body: site.isBefore('7.6') ? `${search.frame}` : { frame: search.frame } };
  },

  time: ({ data }) => {
    const { time, span } = findSearch(site, data);
    const date = new Date(time);
    const timeWithMs = date.toISOString().replace('.000', '');
    return {
      body: site.isBefore('7.6') ? timeWithMs : { timeWithMs, time: toUtcText(date) },
      headers: { 'X-Duration': `${span.end - span.start}`, 'X-Server-Time': new Date().toUTCString() },
    };
  },
});

function openSearch(site: Site, request: DemoRequest): DemoReply {
  const { data } = request;
  const visitor = visitorOf(site, request);
  const { recorder, group } = visitor;
  requireKey(site, request, [visitor]);
  if (!maySearch(group, 'cameras')) throw notPermitted();
  const cameras = data.getAll('camera').map((id) => findListedCamera(visitor, id));
  const search = new Search(readSpan(data), Math.max(1, ...cameras.map(({ frameRate }) => frameRate)));
  if (data.get('start_paused') !== '1') search.play(NORMAL_SPEED);

  const { id } = openSearchSession(site, request, visitor, search);
  return succeed({ search_id: id, ...describeFindings(cameras, recorder, search.span) });
}

/** What is still to come isn't searched. */
function readSpan(data: URLSearchParams): Span {
  const start = readUtcText(data.get('start')).getTime();
  const end = readUtcText(data.get('end')).getTime();
  if (end < start) throw new Refusal('The search ends before it starts.', 400);
  return { start, end: clamp(new Date().setMilliseconds(0), start, end) };
}

function readWholeNumber(text: string): number {
  if (!Number.isInteger(Number(text))) throw new Refusal(`"${text}" is no whole number.`, 400);
  return Number(text);
}

function describeFindings(cameras: readonly Camera[], recorder: Recorder, span: Span) {
  const found = cameras.map((camera) => ({ ...camera, spans: recordingsOf(camera, recorder, span) }));
  const frames = sumBy(found, ({ spans, frameRate }) =>
    sumBy(spans, ({ start, end }) => frameAt(end, frameRate) - frameAt(start, frameRate)),
  );
  const text = (time: number) => toUtcText(new Date(time));
  return {
    start_time: text(span.start),
    end_time: text(span.end),
    frames,
    frameCounts: { video: frames, audio: 0 },
    videoInfo: found.map(({ id, spans }) => ({
      deviceId: `${id}`,
      clips: spans.map(({ start, end }) => ({ startTime: text(start), endTime: text(end) })),
    })),
  };
}
