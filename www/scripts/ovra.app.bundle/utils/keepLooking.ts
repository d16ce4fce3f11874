import type { LinkState, Repetition } from '@brinmoor/chain';
import type * as KZWEB2 from '../../api-v2';
import { getListing } from '../actions/listings';
import { followStores } from '../libs/followStores';
import { getListState } from '../stores/aggregators/lists';
import type { ListCall } from '../stores/aggregators/lookUp';
import { isAskable } from './isAskable';
import { renewList } from './renewList';
import { repeat } from './repeat';

/** Milliseconds for which a list that has just come, or is being asked for, is as good as a new one. */
const PRESENT = 1000;

/**
 * Has a list asked for again and again that may yet bring what the user has put together, until the returned function is called.
 *
 * @param getServers the recorders of which something is missing on the screen
 */
export function keepLooking(call: ListCall, getServers: () => readonly KZWEB2.Server[]): () => void {
  const repetitions = new Map<KZWEB2.Server, Repetition>();

  function createRepetition(server: KZWEB2.Server): Repetition {
    let isUnderWay = false;
    const getState = (): LinkState => {
      if (isUnderWay) return 'asking';
      // All others are asked for as any list is.
      const isKnown = getListState(server, call) === 'known' && isAskable(server);
      return isKnown && getServers().includes(server) ? 'missed' : 'notAsked';
    };
    const repetition = repeat(server, getState, () => {
      isUnderWay = true;
      renewList(server, call, () => {
        isUnderWay = false;
        if (repetitions.has(server)) repetition.follow();
      });
      repetition.follow();
    });
    return repetition;
  }

  const unsubscribe = followStores(() => {
    for (const server of getServers()) {
      if (repetitions.has(server)) continue;
      const repetition = createRepetition(server);
      repetitions.set(server, repetition);
      if (getListing(server, call).age >= PRESENT) repetition.repeat();
    }
    for (const repetition of repetitions.values()) repetition.follow();
  });
  return () => {
    unsubscribe();
    for (const repetition of repetitions.values()) repetition.stop();
    repetitions.clear();
  };
}
