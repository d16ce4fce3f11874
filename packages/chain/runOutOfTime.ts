/** The share of a request's time that is left for hearing what has arrived while the page was busy. */
const HEARING_SHARE = 0.1;

/**
 * Calls back when a request's time has run out. A busy page gets round to its timers before it hears the replies that
 * have come in time, so the last part of the time only begins when the page is awake. The returned function ends that.
 */
export function runOutOfTime(timeout: number, giveUp: () => void): () => void {
  let timer = setTimeout(
    () => {
      timer = setTimeout(giveUp, timeout * HEARING_SHARE);
    },
    timeout * (1 - HEARING_SHARE),
  );
  return () => clearTimeout(timer);
}
