import { askAs, getWish } from '@brinmoor/chain/wish';
import { ResponseStatus } from '../ResponseStatus';
import { requireCallback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import type * as calls from './calls';
import type * as lists from './lists';

type Calls = typeof calls;
type Lists = typeof lists;

let load: (() => Promise<Calls>) | undefined;
let loadLists = (): Promise<Lists> => Promise.reject(new Error('The lists are not there.'));
/** There once they have been loaded. */
let loaded: Calls | undefined;

/** Says where the operations are. They import the records, and the records import this file, which so can't import them. */
export function provideCalls(loadCalls: () => Promise<Calls>, lists: () => Promise<Lists>): void {
  load = loadCalls;
  loadLists = lists;
}

/**
 * Runs an operation of the administration, or another that not every start needs. They load when the first one is called,
 * so that no first screen carries them; from then on each goes out at once. A failed load is a failed call.
 */
export function administer(
  callback: (status: ResponseStatus) => void,
  operate: (calls: Calls) => void,
): void {
  if (loaded) {
    requireCallback(callback);
    operate(loaded);
  } else runLate(callback, loadCalls, operate);
}

/** Asks for a list that comes with `lists.ts`. */
export function askLate(callback: (status: ResponseStatus) => void, ask: (lists: Lists) => void): void {
  runLate(callback, loadLists, ask);
}

/** Runs an operation that comes with a file of its own. */
export function runLate<Operations>(
  callback: (status: ResponseStatus) => void,
  load: () => Promise<Operations>,
  operate: (operations: Operations) => void,
): void {
  requireCallback(callback);
  const wish = getWish();
  load().then(
    (operations) => askAs(wish, () => operate(operations)),
    () => callback(new ResponseStatus(false, GENERAL_ERROR)),
  );
}

/** Runs an operation that wants an administration log-in. Without one, the answer comes before this returns. */
export function configure(
  { authToken }: { authToken: string | null },
  callback: (status: ResponseStatus) => void,
  operate: (calls: Calls) => void,
  refusalText = 'No authorization.',
): void {
  if (authToken) administer(callback, operate);
  else callback(new ResponseStatus(false, refusalText));
}

/** For whoever will call in a moment that waits for nothing, such as the end of the page. */
export async function loadCalls(): Promise<Calls> {
  if (!load) throw new Error('The operations are not there.');
  loaded = await load();
  return loaded;
}
