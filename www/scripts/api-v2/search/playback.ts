/** What can be asked of an open search. Each operation takes its recorder with the search's id as the session. */
import { urls } from '../head/urls';
import { type Callback, call, timeOf, wholeNumberOf } from '../request/call';
import type { Server } from '../Server';
import { SearchStatus } from '../video/searchRecords';

type SpeedReply = { speed?: string };
type StepReply = { frame?: number | string };
type TimeReply = { timeWithMs?: string; time?: string };
type StatusReply = { status: { status: number; frames: { retrieved: number; total: number } } };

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
  const read = ({ speed }: SpeedReply): [Result] => [interpret(wholeNumberOf(speed))];
  const fromText = (speed: string): SpeedReply => ({ speed });
  call(service, { path, data: { search_id: sessionId } }, callback, read, { fromText });
}

export function step(session: Server, callback: Callback<[number]>, stepSize?: number | string): void {
  const path = `${urls.step}/${stepSize ?? ''}`;
  const read = ({ frame }: StepReply): [number] => [wholeNumberOf(frame)];
  const fromText = (frame: string): StepReply => ({ frame });
  call(session.service, { path, data: askForJson(session) }, callback, read, { fromText });
}

export function getTime(session: Server, callback: TimeCallback): void {
  const read = ({ timeWithMs, time }: TimeReply, headers: Headers): [Date, number, number] => [
    timeOf(timeWithMs || time),
    Number.parseInt(headers.get('X-Duration') ?? '', 10) || 0,
    Math.abs(Date.now() - Date.parse(headers.get('X-Server-Time') ?? '')) || 0,
  ];
  const fromText = (time: string): TimeReply => ({ time });
  call(session.service, { path: urls.time, data: askForJson(session) }, callback, read, { fromText });
}

/** Older web services answer with the bare value all the same. */
const askForJson = ({ sessionId }: Server) => ({ search_id: sessionId, output: 'json' });

export function getSearchStatus({ service, sessionId }: Server, callback: Callback<[SearchStatus]>): void {
  const read = ({ status: { status, frames } }: StatusReply): [SearchStatus] => [
    new SearchStatus(status, frames.retrieved, frames.total),
  ];
  call(service, { path: urls.searchStatus, data: { s: sessionId } }, callback, read);
}
