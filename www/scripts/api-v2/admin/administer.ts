import { ResponseStatus } from '../ResponseStatus';
import { requireCallback } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';

/**
 * Runs an operation of the administration, or another that most clients never need. They load when the first one is
 * called, so that the others don't carry them. A failed load is a failed call.
 */
export function administer(
  callback: (status: ResponseStatus) => void,
  operate: (calls: typeof import('./calls')) => void,
): void {
  requireCallback(callback);
  import('./calls').then(operate, () => callback(new ResponseStatus(false, GENERAL_ERROR)));
}
