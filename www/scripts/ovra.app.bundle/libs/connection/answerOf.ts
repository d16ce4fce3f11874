import type * as KZWEB2 from '../../../api-v2';

/** Waits for a call of the client library. The result is missing where the call has failed. */
export const answerOf = <Result>(call: (callback: KZWEB2.Callback<[Result, ...unknown[]]>) => void) =>
  new Promise<[status: KZWEB2.ResponseStatus, result?: Result]>((resolve) =>
    call((status, result) => resolve([status, result])),
  );
