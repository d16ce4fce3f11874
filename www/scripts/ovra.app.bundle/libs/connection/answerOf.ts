import { askAs } from '@brinmoor/chain/wish';
import type * as KZWEB2 from '../../../api-v2';

/** Waits for a call of the client library. The result is missing where the call has failed. */
export const answerOf = <Result>(call: (callback: KZWEB2.Callback<[Result, ...unknown[]]>) => void) =>
  new Promise<[status: KZWEB2.ResponseStatus, result?: Result]>((resolve) =>
    call((status, result) => resolve([status, result])),
  );

/**
 * The same without a turn at the host, for what is asked before a web service can be used: log-ins that hold all turns may wait for the
 * answer. Nor does it end with the network.
 */
export const answerAtOnce: typeof answerOf = (call) =>
  answerOf((callback) => askAs({ rank: 'atOnce' }, () => call(callback)));
