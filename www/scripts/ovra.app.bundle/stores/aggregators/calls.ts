import { APIFetchState } from '../../types/APIFetchState';
import type { APIFetchStates } from '../APIFetchStore';

/** Whether any call has failed, apart from those that may. The error code of a log-in is no call. */
export function hasFailedCall(calls: APIFetchStates, mayFail: readonly string[] = []): boolean {
  return Object.entries(calls).some(
    ([call, state]) => state === APIFetchState.error && !mayFail.includes(call),
  );
}

/** Whether the last answer to any call was a failure, also while it is made again. */
export const hasLastFailed = ({ earlier, ...calls }: APIFetchStates): boolean =>
  Object.entries(calls).some(
    ([call, state]) => (state === APIFetchState.started ? earlier?.[call] : state) === APIFetchState.error,
  );
