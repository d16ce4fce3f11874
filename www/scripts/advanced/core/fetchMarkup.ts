/** Milliseconds after which a web service that says nothing counts as failed. */
const PATIENCE = 10_000;

/** Fetches a part of the page that the web service keeps. Its path is relative to that of the page. */
export async function fetchMarkup(path: string): Promise<string> {
  const reply = await fetch(path, { signal: AbortSignal.timeout(PATIENCE) });
  if (!reply.ok) throw new Error(`${path} answered with ${reply.status}.`);
  return reply.text();
}
