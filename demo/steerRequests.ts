/*
 * Sets through the paths how requests are answered, and reads from the log which ones came.
 */
import type { RequestLog } from './RequestLog';
import type { RequestSteering } from './RequestSteering';
import type { SteeredPaths } from './SteeredPaths';

export const steerRequests = (paths: SteeredPaths, log: RequestLog): RequestSteering => ({
  // Answers come as separate arguments but go on as one array, which is empty if none is given.
  answer: (which, ...answers) => paths.answer(which, answers),
  answerOne: (which, answer) => paths.answerOne(which, answer),
  delay: (which, milliseconds) => paths.delay(which, milliseconds),
  hold: (which) => paths.hold(which),
  release: (which) => paths.release(which),
  releaseOne: (which) => paths.releaseOne(which),
  seizeOne: (which) => paths.seizeOne(which),
  requests: (path) => log.list(path),
  forgetRequests: () => log.forget(),
});
