/** What can be asked of an open search. Each operation takes its recorder with the search's id as the session. */
import { SearchStatusType } from '../head/states';
import { urls } from '../head/urls';
import { ask, type Callback, call } from '../request/call';
import { needed, numberOf, recordOf, type Sent, timeOf } from '../request/reading';
import type { Server } from '../Server';
import { SearchStatus } from '../video/searchRecords';

/** `clockDifference`: by how many milliseconds the web service's clock is off from ours, either way. */
export type TimeCallback = Callback<[time: Date, duration: number, clockDifference: number]>;

/** What the web service gives as the speed of a search that stands still. */
const STANDING_SPEEDS = [0, -1];

export function setSpeed(session: Server, callback: Callback<[number]>, speed: number): void {
  askSpeed(session, `${urls.speed}/${speed}`, callback, (inForce) => inForce);
}

export function playing(session: Server, callback: Callback<[boolean]>): void {
  askSpeed(session, urls.speed, callback, (speed) => !STANDING_SPEEDS.includes(speed));
}

function askSpeed<Result>(
  { service, sessionId }: Server,
  path: string,
  callback: Callback<[Result]>,
  interpret: (speed: number) => Result,
): void {
  const read = ({ speed }: Sent): [Result] => [interpret(needed(numberOf)(speed, 'speed'))];
  const fromText = (speed: string) => ({ speed });
  call(service, { path, data: { search_id: sessionId } }, callback, read, { fromText });
}

export function step(session: Server, callback: Callback<[number]>, stepSize?: number | string): void {
  const path = `${urls.step}/${stepSize ?? ''}`;
  const read = ({ frame }: Sent): [number] => [needed(numberOf)(frame, 'frame')];
  const fromText = (frame: string) => ({ frame });
  call(session.service, { path, data: askForJson(session) }, callback, read, { fromText });
}

export function getTime(session: Server, callback: TimeCallback): void {
  const read = ({ timeWithMs, time }: Sent, headers: Headers): [Date, number, number] => [
    timeOf(timeWithMs) ?? needed(timeOf)(time, 'time'),
    Number.parseInt(headers.get('X-Duration') ?? '', 10) || 0,
    Math.abs(Date.now() - Date.parse(headers.get('X-Server-Time') ?? '')) || 0,
  ];
  const fromText = (time: string) => ({ time });
  ask(session.service, { path: urls.time, data: askForJson(session) }, callback, read, { fromText });
}

/** Older web services answer with the bare value all the same. */
const askForJson = ({ sessionId }: Server) => ({ search_id: sessionId, output: 'json' });

const statusRecord = recordOf({
  status: numberOf,
  frames: recordOf({ retrieved: numberOf, total: numberOf }),
});

export function getSearchStatus({ service, sessionId }: Server, callback: Callback<[SearchStatus]>): void {
  const read = (reply: Sent): [SearchStatus] => {
    const { status = SearchStatusType.unknown, frames } = needed(statusRecord)(reply.status, 'status');
    return [new SearchStatus(status, frames?.retrieved ?? 0, frames?.total ?? 0)];
  };
  ask(service, { path: urls.searchStatus, data: { s: sessionId } }, callback, read);
}
