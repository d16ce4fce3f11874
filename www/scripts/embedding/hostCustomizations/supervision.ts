import type { Kzweb } from '../kzweb/index';
import { renewKey } from './resourceKey';
import { addressOf, emptyImage, isComplete } from './Viewer';

/** Seconds until a request is made again whose answer was of no use. */
const RETRY_PAUSE = 10;

type OpenRequest = {
  /** Waits for the answer, or for the next attempt. */
  timer: number;
  /** How often it has timed out since its last answer. */
  errorCount: number;
};

/**
 * What is still to be answered, by the names of the requests: whatever comes for any other one is too late. The globals that
 * the host page reads tell of the last one alone.
 */
const openRequests = new Map<string, OpenRequest>();

/** Has a request wait for its answer until the time has run out, in place of what it has waited for so far. */
function wait(request: string, errorCount: number, seconds: number, act: () => void): OpenRequest {
  clearTimeout(openRequests.get(request)?.timer);
  const waiting = { timer: window.setTimeout(act, seconds * window.MS_IN_SECONDS), errorCount };
  openRequests.set(request, waiting);
  return waiting;
}

/** Ends the supervision of a request, whatever has come of it. */
export function endSupervision(request: string): void {
  clearTimeout(openRequests.get(request)?.timer);
  openRequests.delete(request);
  if (window.XSSRequest !== request) return;
  window.resetXSSErrorHandler();
  window.XSSRequest = '';
}

/** Nothing that was asked so far is wanted any more. */
export function endAllSupervision(): void {
  for (const request of openRequests.keys()) endSupervision(request);
}

/** The host page's own functions may have set the global that tells of an answer. */
function heedHostPage(): void {
  if (window.XSSRequestSuccess) endSupervision(window.XSSRequest);
}

/**
 * Watches over a request whose failure nobody reports, and makes it again when no answer comes, for as long as that takes.
 *
 * @param request its name, which messages show
 */
export function setXSSErrorHandler(request: string, retry: () => void): void {
  heedHostPage();
  const errorCount = openRequests.get(request)?.errorCount ?? 0;
  const timeout = window.XSSRequestTimeoutInterval * (errorCount + 1);
  window.XSSRequest = request;
  window.XSSRequestSuccess = false;
  window.XSSRequestErrorCount = errorCount;
  window.XSSRequestTimeout = timeout;
  const waiting = wait(request, errorCount, timeout, () => {
    heedHostPage();
    if (!openRequests.has(request)) return;
    waiting.errorCount = Math.min(errorCount + 1, window.XSSRequestMaxErrors);
    window.XSSRequestErrorCount = waiting.errorCount;
    window.cancelLastXSSRequest();
    renewKey();
    const isHopeful = waiting.errorCount < window.XSSRequestMaxErrors;
    reportFailure(
      isHopeful ? `${request} timed out (${timeout} seconds). Retrying.` : `${request} has failed.`,
    );
    retry();
  });
}

/** Tells why there is no picture. One that has all it needs goes on, and has messages of its own. */
function reportFailure(message: string): void {
  if (isComplete()) return;
  emptyImage();
  window.displayErrorSpan(message);
}

export function resetXSSErrorHandler(): void {
  window.XSSRequestSuccess = true;
  window.XSSRequestErrorCount = 0;
}

export function cancelLastXSSRequest(): void {
  document.getElementById(window.kzweb.nodeID)?.remove();
}

type Question<Result extends unknown[]> = {
  request: string;
  /** What is asked about. `kzweb` hands a late answer about something else to the last one who has asked. */
  subject: string | number;
  /** Makes the request, and hands its answer on. */
  ask: (answer: (...result: Result) => void) => void;
  /** Uses the answer, or tells why it is of no use. The request is then made again after a while. */
  take: (...result: Result) => string | undefined;
  /** Receives what nobody wants any more. */
  drop?: (...result: Result) => void;
  retry: () => void;
};

/** Makes a request under supervision. Its answer counts once, also where an earlier attempt is answered late. */
export function supervise<Result extends unknown[]>(question: Question<Result>): void {
  const { request, ask, take, drop, retry } = question;
  const subject = `${addressOf('')} ${question.subject}`; // the host page may turn to another web service
  const { key, nodeID } = window.kzweb;
  const fail = (problem: string) => {
    reportFailure(problem);
    retryLater(request, key, retry);
  };
  const receive = (...result: Result) => {
    const { subject: asked = subject } = document.currentScript?.dataset ?? {};
    if (!openRequests.has(request) || asked !== subject) {
      drop?.(...result);
      return;
    }
    endSupervision(request);
    const problem = take(...result);
    if (problem !== undefined) fail(problem);
  };
  setXSSErrorHandler(request, retry);
  try {
    ask(receive);
  } catch (error) {
    if (key !== -1) throw error;
    // The host page has set no key, and the web service wants one: `kzweb` doesn't even ask then.
    endSupervision(request);
    fail("Waiting for the web service's key.");
    return;
  }
  const script = document.getElementById(nodeID);
  if (script) script.dataset.subject = subject;
}

/** Makes a request again after a pause, or at once where the web service has another key than the request has named. */
function retryLater(request: string, namedKey: Kzweb['key'], retry: () => void): void {
  const pause = wait(request, 0, RETRY_PAUSE, retry);
  renewKey().then(() => {
    if (openRequests.get(request) !== pause || window.kzweb.key === namedKey) return;
    endSupervision(request);
    retry();
  });
}
