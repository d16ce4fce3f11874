import { ResponseStatus } from '../../www/scripts/api-v2/ResponseStatus';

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

/** What is reported where the web service has refused, by the calls that tell this from having had no answer. */
export const refusal = (errorText: string): ResponseStatus =>
  new ResponseStatus(false, errorText, 0, undefined, true);
