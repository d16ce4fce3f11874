import { hurry } from '@brinmoor/chain';
import { tryAnew } from '@brinmoor/chain/sendInTurn';
import * as KZWEB2 from '../../api-v2';
import { getPeerKey, type Peer, withOwner } from '../types/Peer';

/** Has what was asked of a recorder or a web service asked once more, if it is silent: that may be lost. */
export function tryOnceMore(peer: Peer): void {
  if (peer instanceof KZWEB2.Server) tryAnew(peer.service.url(), peer.sessionId);
  else tryAnew(peer.url(), '');
}

/** Has all that is missing of a recorder or a web service asked for at once: somebody needs it, or it is there again. */
export function lookFor(peer: Peer): void {
  for (const each of withOwner(peer)) {
    tryOnceMore(each);
    hurry(getPeerKey(each));
  }
}
