import type { Logger } from '@brinmoor/logger';
import type * as KZWEB2 from '../../api-v2';
import { runLater } from '../libs/flux/runLater';
import { unlessOutdated } from './outdatedCalls';

/**
 * Gives a call of the client library its callback: it fires the one action or the other, and logs a failure, unless
 * the source has been taken out of use meanwhile.
 * `fetchServersSuccess` fits as it is; a function in its place adds what else the action wants.
 *
 * @param source the web service or the recorder that is asked
 * @param tag what was asked for, in the log's words
 */
export function reportOutcome<
  Source extends KZWEB2.Service | KZWEB2.Server,
  Results extends readonly unknown[] = [],
>(
  logger: Logger,
  tag: string,
  source: Source,
  succeed: (source: Source, ...results: Results) => void,
  fail: (source: Source, status: KZWEB2.ResponseStatus) => void,
): KZWEB2.Callback<Results> {
  const report = unlessOutdated(source, (status: KZWEB2.ResponseStatus, results: readonly unknown[]) => {
    if (status.success) {
      succeed(source, ...(results as Results)); // all there when the status says so
    } else {
      logger.error(tag, source.name, status.errorText);
      fail(source, status);
    }
  });
  // What is known already is answered while the call itself is still being dispatched.
  return (status, ...results) => runLater(() => report(status, results));
}
