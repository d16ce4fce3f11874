import { emptyImage } from './frames';

/** Seconds. */
const RETRY_PAUSE = 10;

let timer = 0;

/**
 * Watches over a request whose failure nobody reports, and makes it again when no answer comes, for as long as that takes.
 *
 * @param request its name, which messages show
 */
export function setXSSErrorHandler(request: string, retry: () => void): void {
  window.XSSRequest = request;
  window.XSSRequestSuccess = false;
  const timeout = window.XSSRequestTimeoutInterval * (window.XSSRequestErrorCount + 1);
  window.XSSRequestTimeout = timeout;
  clearTimeout(timer);
  timer = window.setTimeout(() => {
    if (window.XSSRequestSuccess || window.XSSRequest !== request) return;
    window.XSSRequestErrorCount = Math.min(window.XSSRequestErrorCount + 1, window.XSSRequestMaxErrors);
    window.cancelLastXSSRequest();
    emptyImage();
    const isHopeful = window.XSSRequestErrorCount < window.XSSRequestMaxErrors;
    window.displayErrorSpan(
      isHopeful ? `${request} timed out (${timeout} seconds). Retrying.` : `${request} has failed.`,
    );
    retry();
  }, timeout * window.MS_IN_SECONDS);
}

/** Makes a request again after a while that was answered, but brought nothing. */
export function retryLater(retry: () => void): void {
  clearTimeout(timer);
  timer = window.setTimeout(retry, RETRY_PAUSE * window.MS_IN_SECONDS);
}

export function resetXSSErrorHandler(): void {
  window.XSSRequestSuccess = true;
  window.XSSRequestErrorCount = 0;
}

export function cancelLastXSSRequest(): void {
  document.getElementById(window.kzweb.nodeID)?.remove();
}

/**
 * Makes a request under supervision. Its answer counts once, also where an earlier attempt is answered late.
 *
 * @param ask makes the request, and hands its answer on
 */
export function supervise<Result extends unknown[]>(
  request: string,
  retry: () => void,
  ask: (answer: (...result: Result) => void) => void,
  take: (...result: Result) => void,
): void {
  window.setXSSErrorHandler(request, retry);
  let isAnswered = false;
  try {
    ask((...result) => {
      if (isAnswered) return;
      isAnswered = true;
      window.resetXSSErrorHandler();
      take(...result);
    });
  } catch (error) {
    window.resetXSSErrorHandler();
    window.displayErrorSpan(`${request} has failed. ${error instanceof Error ? error.message : ''}`);
  }
}
