import { isSilent } from '@brinmoor/chain/sendInTurn';
import type { Server } from '../Server';

/**
 * Those recorders that a request for several may name: a silent one would hold up what the others have to tell. Where all of them
 * are silent, the network may be at fault, and whoever goes on asking is the first to find it back.
 */
export function withoutSilent(servers: readonly Server[]): readonly Server[] {
  const heard = servers.filter(({ service, sessionId }) => !isSilent(service.url(), sessionId));
  return heard.length > 0 ? heard : servers;
}
