import { awaitedSearches } from './awaitedSearches';
import type { Camera } from './Camera';
import { isRefusal, type Reply, readRecord } from './replies';
import { askAndWait, type Callback, NO_SUCH_ADDRESS, pairs, waitForRecord } from './requests';
import { idOf, keyFor } from './Server';
import {
  askOtherSite,
  type Context,
  contextOfReply,
  createHandler,
  createTextHandler,
  requireCallback,
} from './scriptCalls';

type SearchId = string | number;

/**
 * Opens a search of one camera.
 *
 * @param start a date, or milliseconds since 1970; as is `end`
 * @param element an image, or the id of one, in which `viewFeed` then shows what the search plays
 * @param fifth on another site the callback, and else whether the search starts paused; there, both may come in either order
 */
export function startSearch(
  camera: Camera,
  start: Date | number,
  end: Date | number,
  element?: Element | string,
  fifth?: Callback | boolean,
  sixth?: Callback | boolean,
): SearchId | 2 | -1 {
  if (!camera?.isCamera?.()) throw new Error('Invalid parameter for: camera');
  const image = findElement(element);
  const server = camera.server || '';
  const from = { s: idOf(server), camera: camera.id, start: kzweb.Date2IETF(new Date(start)) };
  const to = { end: kzweb.Date2IETF(new Date(end)) };
  if (kzweb.targetHost !== -1) {
    const isSwapped = typeof fifth === 'boolean' && typeof sixth === 'function';
    const [callback, isPaused] = isSwapped ? [sixth, fifth] : [fifth, sixth];
    requireCallback(callback);
    const further = { ...keyFor(server), ...(isPaused && { start_paused: 1 }) };
    const path = `${kzweb.searchURL}?${pairs({ ...from, output: 'json', ...to, ...further })}`;
    const call = { element: image };
    const claim = () => image && awaitedSearches.set(image, call);
    claim();
    queueMicrotask(claim); // a `viewFeed` that follows at once is the one which shows the search
    return askOtherSite('processSearchId', path, takeAnswer(callback, call), call);
  }
  const paused = { ...(fifth === true && { start_paused: 1 }) };
  const reply = waitForRecord(`${kzweb.searchURL}?${pairs({ ...from, ...to, output: 'json', ...paused })}`);
  const id = reply === -1 ? -1 : readSearch(reply);
  showSearch(id, image);
  return id;
}

/** The callback also gets the number of frames, which tells a search that has found none from one that has failed. */
export const processSearchId = createHandler((reply) => [readSearch(reply), reply.frames]);

/** Hands on what is still wanted: the callback of the last call gets the answers to all. */
const takeAnswer = (callback: Callback, lastCall: Context) => (id: SearchId, frames?: unknown) => {
  const call = contextOfReply(lastCall);
  const image = call.element as Element | undefined; // as the call has left it
  if (image && awaitedSearches.get(image) !== call) {
    if (id !== -1) kzweb.logoutServer(id);
    return;
  }
  showSearch(id, image);
  callback(id, frames);
};

/** Has an image show what a search plays. */
function showSearch(id: SearchId, image?: Element): void {
  if (id !== -1) image?.setAttribute('alt', `${id}`);
}

/** Gives the id of a search that has found something. */
function readSearch({ frames, search_id: id }: Reply): SearchId | -1 {
  if (typeof id !== 'string' && typeof id !== 'number') return -1;
  if (frames === 0) {
    kzweb.logoutServer(`${id}`); // the web service keeps it open, and nobody else learns its id
    return -1;
  }
  return id;
}

function findElement(element?: Element | string): Element | undefined {
  if (typeof element !== 'string') return element?.nodeName ? element : undefined;
  return document.getElementById(element) ?? undefined;
}

/** Sets the speed of a search in hundredths of the normal one, or only reads it. */
export function playspeed(searchId: SearchId, speed?: number, callback?: Callback): number | 2 {
  return Number(searchId) < 0 ? -1 : steerSearch(kzweb.speedURL, searchId, speed, callback);
}

/** Moves a search by so many frames. */
export const step = (searchId: SearchId, frames?: number | string, callback?: Callback): number | 2 =>
  steerSearch(kzweb.stepURL, searchId, frames, callback);

function steerSearch(
  path: string,
  searchId: SearchId,
  value: number | string | undefined,
  callback?: Callback,
): number | 2 {
  const query = pairs({ search_id: searchId });
  const address = value === undefined ? `${path}?${query}` : `${path}/${encodeURIComponent(value)}?${query}`;
  if (kzweb.targetHost !== -1 && value !== undefined) return askOtherSite('processJSON', address, callback);
  const answer = askAndWait(address);
  if (!answer) return -1;
  if (answer.status !== 200 || isRefusedText(answer.text)) throw new Error(NO_SUCH_ADDRESS);
  return Number.parseInt(answer.text, 10);
}

/** Calls back with whether a search has stopped. */
export function checkSearch(searchId: SearchId, callback: (hasStopped: boolean) => void): void {
  const address = `${kzweb.speedURL}?${pairs({ search_id: searchId })}`;
  const receive = (speed: unknown) => callback(STANDING_SPEEDS.includes(Number.parseInt(`${speed}`, 10)));
  if (kzweb.targetHost === -1) {
    fetch(kzweb.subdir + address)
      .then((response) => response.text())
      .then(receive, () => callback(false));
    return;
  }
  const call = new kzweb.ndCall();
  call.context = { searchId };
  call.setFunction((speed) => {
    const { searchId: asked = searchId } = contextOfReply();
    if (asked === searchId) receive(speed); // else a late reply would stop another search
  });
  call.setTarget(kzweb.targetHost + address);
  call.makeCall();
}

/** What the web service gives as the speed of a search that stands still. */
const STANDING_SPEEDS = [0, -1];

/** The time at which a search stands. */
export function getTime(searchId: SearchId, callback?: Callback): Date | 2 | -1 {
  if (Number(searchId) < 0) return -1;
  const address = `${kzweb.timeURL}?${pairs({ search_id: searchId })}`;
  if (kzweb.targetHost !== -1) return askOtherSite('processDate', address, callback);
  const answer = askAndWait(address);
  return answer?.status === 200 ? kzweb.IETF2Date(answer.text) : -1;
}

/** The time comes as a text, or as a record that holds it. */
export const processDate = createTextHandler((reply) => {
  const { timeWithMs, time } = readRecord(reply) ?? {};
  return [kzweb.IETF2Date(String(timeWithMs ?? time ?? reply))];
});

const isRefusedText = (text: string) => isRefusal(text) || (text.startsWith('{') && !readRecord(text));
