import { type LinkState, Repetition } from '@brinmoor/chain';
import APIFetchStore from '../stores/APIFetchStore';
import { getPeerKey, type Peer } from '../types/Peer';

/**
 * Has something asked for again until a web service or a recorder has sent it. After a pause or a dead spot, a new log-in
 * comes first.
 */
export function repeat(peer: Peer, getState: () => LinkState, ask: () => void): Repetition {
  const owner = getPeerKey(peer);
  return new Repetition({ owner, getState, ask, isHeld: () => APIFetchStore.isRefreshing(owner) });
}
