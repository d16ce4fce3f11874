/*
 * Asks a web service for the thumbnails of one camera between two times and gives the callback a
 * search object, or null when nothing was found. The reply names a session, which the search keeps
 * for its pictures; a reply that yields no search has its session ended here.
 */
import { urls } from '../head/urls';
import { type Callback, call, requireCallback } from '../request/call';
import { withFields } from '../request/mediaAddress';
import { idOf, listOf, needed, numberOf, type Sent, textOf } from '../request/reading';
import { closerOf } from '../server/session';
import { Date2IETF } from '../util/dates';
import type { Camera } from '../video';
import { ThumbnailSearch } from '../video/ThumbnailSearch';
import { ThumbnailSearchInfo } from '../video/ThumbnailSearchInfo';

export function getThumbnailSearch(
  camera: Camera,
  callback: Callback<[ThumbnailSearch | null]>,
  start: Date,
  end: Date,
  interval: number,
): void {
  requireCallback(callback);
  const { server, id } = camera;
  const fields = { s: server.sessionId, camera: id, start: Date2IETF(start), end: Date2IETF(end), interval };
  const path = withFields(urls.thumbnail, fields, ';');
  const request = { path, data: { output: 'json' }, rank: 'urgent', takesLong: true } as const;
  const endSession = closerOf(server);
  const close = ({ session_id }: Sent) => endSession(session_id);
  const read = (reply: Sent): [ThumbnailSearch | null] => {
    const search = readSearch(reply, camera);
    if (!search) close(reply); // nobody else would
    return [search];
  };
  call(server.service, request, callback, read, { close });
}

/**
 * A count of zero returns before the session id and the list are looked at, so neither matters in
 * such a reply.
 */
function readSearch(reply: Sent, camera: Camera): ThumbnailSearch | null {
  if (textOf(reply.frames) === '0') return null; // so many were found
  const sessionId = `${needed(idOf)(reply.session_id, 'session_id')}`;
  // Pictures are fetched by their place in this list, so one without a time keeps its own until they are numbered.
  const times = listOf((sent) => [numberOf(sent)])(reply.frames_timestamps, 'frames_timestamps');
  // The index is that of the whole list: of three entries whose second has no time, the pictures 0
  // and 2 remain, not 0 and 1. Without a list, frames stays undefined.
  const frames = times?.flatMap(([time], index) =>
    time === undefined ? [] : new ThumbnailSearchInfo(sessionId, camera, time, index),
  );
  return new ThumbnailSearch(sessionId, camera, textOf(reply.start), textOf(reply.end), frames);
}
