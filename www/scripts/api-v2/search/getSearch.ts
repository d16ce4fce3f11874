/*
 * Opens a search on a recorder and hands the callback a `Search`, or a status that says why there
 * is none. The inputs are split by kind and their ids written into the path, while the resource
 * key travels apart from them as data. `call` is given what it needs for the answer: a reader for
 * JSON, one for the older text form, the wording of a failure and a way to end the session.
 */
import { urls } from '../head/urls';
import { ResponseStatus } from '../ResponseStatus';
import { type Callback, call } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { withFields } from '../request/mediaAddress';
import type { FailedRequest } from '../request/Request';
import type { Sent } from '../request/reading';
import { idsOf, type RecordedInput, splitInputs } from '../server/inputs';
import { closerOf } from '../server/session';
import { keyField } from '../service/resourceKey';
import { Date2IETF } from '../util/dates';
import type { Search } from '../video';
import { readOlderReply, readSearch } from './searchReply';

/** Opens a search in what some inputs, all of one recorder, have recorded. */
export function getSearch(
  callback: Callback<[search: Search]>,
  inputs: readonly RecordedInput[],
  start: Date,
  end: Date,
  startPaused = false,
): void {
  // The first input alone decides which recorder is asked; the others are not compared with it.
  const server = inputs[0]?.server;
  if (!server) {
    callback(new ResponseStatus(false, 'No search inputs provided.'));
    return;
  }
  const { cameras, audioInputs, serialInputs } = splitInputs(inputs);
  // Spreading `false` adds nothing, so `start_paused` is either 1 or not sent at all.
  const fields = {
    s: server.sessionId,
    camera: idsOf(cameras),
    audio: idsOf(audioInputs),
    serial: idsOf(serialInputs),
    start: Date2IETF(start),
    end: Date2IETF(end),
    output: 'json',
    ...(startPaused && { start_paused: 1 }),
  };
  const request = {
    path: withFields(urls.search, fields, '&'),
    data: keyField(server.service, server.requiresResourceKey()),
    rank: 'urgent',
    takesLong: true,
  } as const;
  const read = (reply: Sent): [Search] => [readSearch(reply, inputs)];
  const endSession = closerOf(server);
  const close = ({ search_id }: Sent) => endSession(search_id);
  call(server.service, request, callback, read, { fromText: readOlderReply, explain, close });
}

const explain = ({ status }: FailedRequest): string =>
  status === 408 ? 'A timeout has occurred requesting the search.' : GENERAL_ERROR;
