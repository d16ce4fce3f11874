/** Under this name local storage has the cause of a reload, until the log has it. */
export const RELOAD_KEY = 'reload';

/** Tells when the phone is about to reload the web view, and why, until the returned function is called. */
export function listenToReload(onReload: (cause: number) => void): () => void {
  const listener = (event: Event) => event instanceof CustomEvent && onReload(event.detail?.cause);
  document.addEventListener('reload', listener);
  return () => document.removeEventListener('reload', listener);
}
