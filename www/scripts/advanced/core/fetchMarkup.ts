/** Fetches a part of the page that the web service keeps. Its path is relative to that of the page. */
export async function fetchMarkup(path: string): Promise<string> {
  const reply = await fetch(path);
  if (!reply.ok) throw new Error(`${path} answered with ${reply.status}.`);
  return reply.text();
}
