import { listenTo } from '@brinmoor/chain/listenTo';
import { runOutOfTime } from '@brinmoor/chain/runOutOfTime';

/** Milliseconds after which a web service that says nothing, or nothing more, counts as failed. */
const PATIENCE = 10_000;

/** Fetches a part of the page that the web service keeps. Its path is relative to that of the page. */
export async function fetchMarkup(path: string): Promise<string> {
  const connection = new AbortController();
  let stopClock = () => {};
  const startClock = () => {
    stopClock();
    stopClock = runOutOfTime(PATIENCE, () => connection.abort());
  };
  startClock();
  try {
    const reply = await fetch(path, { signal: connection.signal });
    if (!reply.ok) throw new Error(`${path} answered with ${reply.status}.`);
    return await listenTo(reply, startClock).text();
  } finally {
    stopClock();
  }
}
