import { APIFetchState } from '../../types/APIFetchState';
import type { APIFetchStates } from '../APIFetchStore';

/** Whether any call has failed, apart from those that may. The error code of a log-in is no call. */
export function hasFailedCall(calls: APIFetchStates, mayFail: readonly string[] = []): boolean {
  return Object.entries(calls).some(
    ([call, state]) => state === APIFetchState.error && !mayFail.includes(call),
  );
}
