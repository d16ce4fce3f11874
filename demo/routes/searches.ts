/*
 * Answers the requests that open a search in recordings and those that read or move its position.
 * Opening checks the visitor, collects findings and recordings for the cameras and span, and hands
 * out a session id; the other handlers look the `Search` up again from the request data and work
 * on that shared object. The site's version decides which paths exist and whether a reply is JSON
 * or bare text.
 */
import { SearchStatusType } from '../../www/scripts/api-v2/head/states';
import { readSpan, toUtcText } from '../dates';
import { findInputs } from '../findInputs';
import { describeFindings } from '../findings';
import { findSearch, searchOf } from '../findSearch';
import { type DemoReply, type DemoRequest, type RouteTable, succeed } from '../http';
import { openSearchSession } from '../openSearchSession';
import { noSuchPath, notPermitted } from '../Refusal';
import { readWholeNumber } from '../readWholeNumber';
import { joined, recordingsOf } from '../recordings';
import { maySearch } from '../rights';
import { NORMAL_SPEED, Search } from '../Search';
import type { Site } from '../Site';
import { requireKey, visitorOf } from '../visitors';

/** Searches in recordings: opening one, and playing it. Each is a session, and is ended by a log-out. */
export const searchRoutes = (site: Site): RouteTable => ({
  search: (request) => openSearch(site, request),

  searchStatus: (request) => {
    if (site.isBefore('7.9.7000')) throw noSuchPath(request.path);
    const { status, frames: total } = searchOf(site, request.data.get('s'));
    const { state, retrieved } = status;
    // `retrieved` comes from the search's status and `total` is its frame count, so the two
    // together tell how far the retrieval has got.
    return succeed({ status: { status: SearchStatusType[state], frames: { retrieved, total } } });
  },

  speed: ({ data, argument }) => {
    const search = findSearch(site, data);
    // Without an argument the speed is only read. The text "0" isn't empty, so it does reach
    // `play`.
    if (argument) search.play(readWholeNumber(argument));
    return { body: `${search.speed}` };
  },

  // Without the wish for JSON, both answer with the bare text, as the first web services always do.
  step: ({ data, argument }) => {
    const search = findSearch(site, data);
    search.step(readWholeNumber(argument));
    return { body: wantsJson(site, data) ? { frame: search.frame } : `${search.frame}` };
  },

  time: ({ data }) => {
    const { time, span } = findSearch(site, data);
    const date = new Date(time);
    // Whole seconds lose their milliseconds: 10:00:00.000Z becomes 10:00:00Z, while 10:00:00.250Z
    // stays as it is.
    const timeWithMs = date.toISOString().replace('.000', '');
    return {
      body: wantsJson(site, data) ? { timeWithMs, time: toUtcText(date) } : timeWithMs,
      headers: { 'X-Duration': `${span.end - span.start}`, 'X-Server-Time': new Date().toUTCString() },
    };
  },
});

/**
 * Sites before 7.6 give the bare text even to those who ask for JSON.
 */
const wantsJson = (site: Site, data: URLSearchParams) =>
  data.get('output') === 'json' && !site.isBefore('7.6');

async function openSearch(site: Site, request: DemoRequest): Promise<DemoReply> {
  const { data } = request;
  const visitor = visitorOf(site, request);
  // The key and the right to search are checked before the inputs are looked up, and the session
  // is opened last, so a refusal leaves none behind.
  requireKey(site, request, [visitor]);
  if (!maySearch(visitor.group, 'cameras')) throw notPermitted();
  const { cameras, microphones } = findInputs(visitor, data);
  const span = readSpan(data);
  const heard = site.isBefore('8.7.13') ? [] : microphones;
  const found = await describeFindings(cameras, heard, visitor.recorder, span);
  // The fastest camera sets the rate: 5 and 25 give 25. The leading 1 is the lower bound, and
  // without it an empty list of cameras would give -Infinity.
  const frameRate = Math.max(1, ...cameras.map((camera) => camera.frameRate));
  const recorded = await Promise.all(cameras.map((camera) => recordingsOf(camera, visitor.recorder, span)));
  const { retrieval } = site;
  const { frames } = found;
  const search = new Search(span, { frames, frameRate, recorded: joined(recorded.flat()), retrieval });
  // Only the exact value "1" keeps a new search from playing at once.
  if (data.get('start_paused') !== '1') search.play(NORMAL_SPEED);

  const { id: search_id } = openSearchSession(site, request, visitor, search);
  // Before 3.1 the reply is URL-encoded text with four fields, and from then on an object with all
  // the findings.
  if (!site.isBefore('3.1')) return succeed({ search_id, ...found });
  const { start_time: start, end_time: end } = found;
  return { body: `${new URLSearchParams({ frames: `${frames}`, start, end, search_id })}` };
}
