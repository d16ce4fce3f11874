/** Everything that an operation of the client library hands to its callback, the status first. */
export function answerOf<Answer extends unknown[]>(
  ask: (callback: (...answer: Answer) => void) => void,
): Promise<Answer> {
  return new Promise((resolve) => ask((...answer) => resolve(answer)));
}
