import type { Kzweb } from '../kzweb/index';
import { renewKey } from './resourceKey';
import { emptyImage, isComplete, type ViewerState } from './Viewer';

/** Seconds. */
const RETRY_PAUSE = 10;

type Standing = Pick<ViewerState, 'XSSRequestSuccess' | 'XSSRequestErrorCount'>;

/** How each request stands of which the shared globals don't tell at the moment. */
const standings = new Map<string, Standing>();
const timers = new Map<string, number>();
/** The key of the web service that each request has named last. */
const keys = new Map<string, Kzweb['key']>();

/** Has the globals tell of a request, so that the host page's own functions end or abandon this one alone. */
function turnTo(request: string): void {
  const { XSSRequest, XSSRequestSuccess, XSSRequestErrorCount } = window;
  standings.set(XSSRequest, { XSSRequestSuccess, XSSRequestErrorCount });
  const standing = standings.get(request) ?? { XSSRequestSuccess: true, XSSRequestErrorCount: 0 };
  Object.assign(window, { ...standing, XSSRequest: request });
}

/** Lets `kzweb` make or abandon a request in a script element of its own. Else, each call replaces that of the last one. */
function inOwnScript(request: string, act: () => void): void {
  const { kzweb } = window;
  const { nodeID } = kzweb;
  kzweb.nodeID = `${nodeID}${request}`;
  try {
    act();
  } finally {
    kzweb.nodeID = nodeID;
  }
}

/** Each request has one timer: it waits for the answer, or for the next attempt. */
function setTimer(request: string, seconds: number, act: () => void): void {
  clearTimeout(timers.get(request));
  timers.set(request, window.setTimeout(act, seconds * window.MS_IN_SECONDS));
}

/**
 * Watches over a request whose failure nobody reports, and makes it again when no answer comes, for as long as that takes.
 *
 * @param request its name, which messages show
 */
export function setXSSErrorHandler(request: string, retry: () => void): void {
  turnTo(request);
  keys.set(request, window.kzweb.key);
  window.XSSRequestSuccess = false;
  const timeout = window.XSSRequestTimeoutInterval * (window.XSSRequestErrorCount + 1);
  window.XSSRequestTimeout = timeout;
  setTimer(request, timeout, () => {
    turnTo(request);
    if (window.XSSRequestSuccess) return;
    window.XSSRequestErrorCount = Math.min(window.XSSRequestErrorCount + 1, window.XSSRequestMaxErrors);
    inOwnScript(request, () => window.cancelLastXSSRequest());
    renewKey();
    const isHopeful = window.XSSRequestErrorCount < window.XSSRequestMaxErrors;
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

/** Makes a request again after a while that was answered, but brought nothing; at once where its key was an old one. */
export function retryLater(request: string, message: string, retry: () => void): void {
  reportFailure(message);
  setTimer(request, RETRY_PAUSE, retry);
  const timer = timers.get(request);
  renewKey(() => {
    const isWaiting = timers.get(request) === timer;
    if (isWaiting && window.kzweb.key !== keys.get(request)) setTimer(request, 0, retry);
  });
}

/** Ends the supervision of a request, whatever has come of it. */
export function endSupervision(request: string): void {
  clearTimeout(timers.get(request));
  turnTo(request);
  window.resetXSSErrorHandler();
}

/** Nothing that was asked so far is wanted any more. */
export function endAllSupervision(): void {
  for (const timer of timers.values()) clearTimeout(timer);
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
  retry: () => void;
  /** Makes the request, and hands its answer on. */
  ask: (answer: (...result: Result) => void) => void;
  take: (...result: Result) => void;
  /** Receives what nobody wants any more. */
  drop?: (...result: Result) => void;
};

/** Makes a request under supervision. Its answer counts once, also where an earlier attempt is answered late. */
export function supervise<Result extends unknown[]>(question: Question<Result>): void {
  const { request, retry, ask, take, drop } = question;
  const subject = `${question.subject}`;
  window.setXSSErrorHandler(request, retry);
  let isAnswered = false;
  const answer = (...result: Result) => {
    const { subject: asked = subject } = document.currentScript?.dataset ?? {};
    if (isAnswered || asked !== subject) {
      drop?.(...result);
      return;
    }
    isAnswered = true;
    endSupervision(request);
    take(...result);
  };
  try {
    inOwnScript(request, () => {
      ask(answer);
      const script = document.getElementById(window.kzweb.nodeID);
      if (script) script.dataset.subject = subject;
    });
  } catch (error) {
    endSupervision(request);
    const reason = error instanceof Error ? error.message : '';
    retryLater(request, `${request} has failed. ${reason}`, retry);
  }
}
