import { expect } from 'vitest';
import type { ResponseStatus } from '../../www/scripts/api-v2/ResponseStatus';
import { isRefusal } from '../../www/scripts/api-v2/request/answers';

/** Everything that an operation of the client library hands to its callback, the status first. */
export function answerOf<Answer extends unknown[] = [status: ResponseStatus, ...results: unknown[]]>(
  ask: (callback: (...answer: Answer) => void) => void,
): Promise<Answer> {
  return new Promise((resolve) => ask((...answer) => resolve(answer)));
}

/** The results of an operation that has to succeed. */
export async function resultsOf<Results extends unknown[]>(
  ask: (callback: (status: ResponseStatus, ...results: unknown[]) => void) => void,
): Promise<Results> {
  const [status, ...results] = await answerOf(ask);
  if (!status.success) throw new Error(`The operation has failed: ${status.errorText}`);
  return results as Results;
}

/** Equals what is reported where the web service has refused with this reason. */
export const refusal = (errorText: string): ResponseStatus =>
  expect.toSatisfy((status) => isRefusal(status) && status.errorText === errorText);
