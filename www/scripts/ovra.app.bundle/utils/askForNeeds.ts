import { steadyNow } from '@brinmoor/chain';
import { lookFor } from '../actions/lookFor';
import { followStores } from '../libs/followStores';
import APIFetchStore from '../stores/APIFetchStore';
import { getListState, isConfirmed } from '../stores/aggregators/lists';
import { getNeeds, type Need } from '../stores/aggregators/lookUp';
import { getServerKey } from '../types/StoreUtils';
import { isAskable } from './isAskable';
import { renewList } from './renewList';

/** Milliseconds between two attempts to get the same list, however many look for something in it. */
const DISTANCE = 4000;

/** What was done last for a list. */
type Attempt = { need: Need; at: number; isUnderWay: boolean };

/**
 * Asks recorders at once for the lists in which somebody looks for something, until the returned function is called. What fails to
 * come then is asked for again as any list is.
 *
 * @param ask calls back with the answer
 */
export function askForNeeds(ask = renewList, distance = DISTANCE): () => void {
  const attempts = new WeakMap<Need['server'], Map<string, Attempt>>();
  let timer: number | undefined;

  const look = () => {
    clearTimeout(timer);
    const rest = Math.min(...getNeeds().map(meet));
    if (Number.isFinite(rest)) timer = window.setTimeout(look, rest);
  };

  /** Gives the milliseconds after which another attempt is due, whatever happens. */
  function meet(need: Need): number {
    const { server, call } = need;
    const ofServer = attempts.get(server) ?? new Map<string, Attempt>();
    attempts.set(server, ofServer);
    const last = ofServer.get(call.id);
    const isOpen =
      isConfirmed(getListState(server, call)) &&
      isAskable(server) &&
      !APIFetchStore.isRefreshing(getServerKey(server));
    if (last?.isUnderWay || (!isOpen && last?.need === need)) return Number.POSITIVE_INFINITY;
    const rest = last ? last.at + distance - steadyNow() : 0;
    if (rest > 0) return rest;
    const attempt = { need, at: steadyNow(), isUnderWay: isOpen };
    ofServer.set(call.id, attempt);
    const end = () => {
      attempt.isUnderWay = false;
      look();
    };
    if (isOpen) ask(server, call, end);
    else lookFor(server);
    return Number.POSITIVE_INFINITY;
  }

  const unsubscribe = followStores(look);
  return () => {
    unsubscribe();
    clearTimeout(timer);
  };
}
