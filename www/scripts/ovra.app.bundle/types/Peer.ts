import * as KZWEB2 from '../../api-v2';
import { getServerKey, getServiceKey } from './StoreUtils';

/** A web service, or one of its recorders: what calls are made to. */
export type Peer = KZWEB2.Service | KZWEB2.Server;

/** A recorder with its web service, or a web service alone. */
export const withOwner = (peer: Peer): Peer[] =>
  peer instanceof KZWEB2.Server ? [peer, peer.service] : [peer];

export const getPeerKey = (peer: Peer): string =>
  peer instanceof KZWEB2.Server ? getServerKey(peer) : getServiceKey(peer);
