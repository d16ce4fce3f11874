import { urls } from '../head/urls';
import { type Callback, call, listOf, requireCallback } from '../request/call';
import { withFields } from '../request/mediaAddress';
import { Date2IETF } from '../util/dates';
import type { Camera } from '../video';
import { ThumbnailSearch, ThumbnailSearchInfo } from '../video/ThumbnailSearch';

type ThumbnailSearchReply = {
  /** How many were found. */
  frames?: string;
  session_id?: string;
  frames_timestamps?: number[];
  start?: string;
  end?: string;
};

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
  const request = { path: withFields(urls.thumbnail, fields, ';'), data: { output: 'json' } };
  call(server.service, request, callback, (reply: ThumbnailSearchReply) => [readSearch(reply, camera)]);
}

function readSearch(reply: ThumbnailSearchReply, camera: Camera): ThumbnailSearch | null {
  if (reply.frames === '0') return null;
  const { session_id: sessionId, start, end } = reply;
  if (!sessionId) throw new TypeError('a session was expected'); // without it nobody could fetch the pictures
  const frames = listOf(reply.frames_timestamps).map(
    (timestamp, index) => new ThumbnailSearchInfo(sessionId, camera, timestamp, index),
  );
  return new ThumbnailSearch(sessionId, camera, start, end, frames);
}
