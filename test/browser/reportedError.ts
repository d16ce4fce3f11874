import { onTestFinished, vi } from 'vitest';

/** The next error that nobody caught. It is taken away from the test run, which would count it as a failure. */
export function reportedError(): Promise<unknown> {
  const quiet = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => quiet.mockRestore());
  const listening = new AbortController();
  return new Promise((resolve) => {
    const take = (event: ErrorEvent | PromiseRejectionEvent) => {
      event.preventDefault();
      event.stopImmediatePropagation();
      listening.abort();
      resolve(event instanceof ErrorEvent ? event.error : event.reason);
    };
    window.addEventListener('error', take, { capture: true, signal: listening.signal });
    window.addEventListener('unhandledrejection', take, { capture: true, signal: listening.signal });
  });
}
