import type { Logger } from '@brinmoor/logger';
import type * as KZWEB2 from '../../api-v2';
import { describeFailure } from '../../api-v2/request/answers';
import { runLater } from '../libs/flux/runLater';
import type { Peer } from '../types/Peer';
import { unlessOutdated } from './outdatedCalls';

/**
 * Gives a call of the client library its callback: it fires the one action or the other, and logs a failure, unless
 * the peer has been taken out of use meanwhile. An action that takes the peer and its answer, as
 * `fetchServersSuccess` does, is given as it is.
 *
 * @param peer the web service or the recorder that is asked
 * @param tag what was asked for, in the log's words
 */
export function reportOutcome<Asked extends Peer, Results extends readonly unknown[] = []>(
  logger: Logger,
  tag: string,
  peer: Asked,
  succeed: (peer: Asked, ...results: Results) => void,
  fail: (peer: Asked, status: KZWEB2.ResponseStatus) => void,
): KZWEB2.Callback<Results> {
  const report = unlessOutdated(peer, (status: KZWEB2.ResponseStatus, results: readonly unknown[]) => {
    if (status.success) {
      succeed(peer, ...(results as Results)); // all there when the status says so
    } else {
      logger.error(tag, peer.name, describeFailure(status));
      fail(peer, status);
    }
  });
  // What is known already is answered while the call itself is still being dispatched.
  return (status, ...results) => runLater(() => report(status, results));
}
