import type { Logger } from '@brinmoor/logger';
import type * as KZWEB2 from '../../api-v2';
import { runLater } from '../libs/flux/runLater';
import type { Source } from '../types/Source';
import { unlessOutdated } from './outdatedCalls';

/**
 * Gives a call of the client library its callback: it fires the one action or the other, and logs a failure, unless
 * the source has been taken out of use meanwhile. An action that takes the source and its answer, as
 * `fetchServersSuccess` does, is given as it is.
 *
 * @param source the web service or the recorder that is asked
 * @param tag what was asked for, in the log's words
 */
export function reportOutcome<Asked extends Source, Results extends readonly unknown[] = []>(
  logger: Logger,
  tag: string,
  source: Asked,
  succeed: (source: Asked, ...results: Results) => void,
  fail: (source: Asked, status: KZWEB2.ResponseStatus) => void,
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
