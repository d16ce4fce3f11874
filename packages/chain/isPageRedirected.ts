/** Milliseconds. */
const PATIENCE = 10_000;

/**
 * Whether whoever asks for this page by now is led elsewhere: to the log-in of the web service that serves it, or to that of a proxy
 * before it. Gives nothing where nobody answers, or where there is no page to ask for, as in some phone shells.
 */
export async function isPageRedirected(): Promise<boolean | undefined> {
  const signal = AbortSignal.timeout(PATIENCE);
  const page = await fetch(location.href, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  if (page?.type === 'opaqueredirect') return true;
  return page?.ok ? false : undefined;
}
