import { StreamFailure } from './StreamFailure';

type RequestOptions = {
  timeout: number;
  signal?: AbortSignal;
  keepalive?: boolean;
};

const SERVICE_UNAVAILABLE = 503;

/** What a web service answers whose log-in has ended: there will be another one. */
const LOGGED_OUT = [401, 403];

/** Asks a web service and reads its reply, both within the time-out. A failed status rejects. */
export async function request<Reply>(
  address: string,
  { timeout, signal, keepalive }: RequestOptions,
  read: (response: Response) => Promise<Reply>,
): Promise<Reply> {
  signal?.throwIfAborted();
  const own = new AbortController();
  const giveUp = () => own.abort();
  const timer = setTimeout(() => own.abort(new StreamFailure('timeout')), timeout);
  signal?.addEventListener('abort', giveUp);
  try {
    const response = await fetch(address, {
      cache: 'no-store',
      credentials: 'same-origin', // a page from there may be known by a cookie, also to a proxy on the way
      keepalive,
      signal: own.signal,
    });
    if (response.status === SERVICE_UNAVAILABLE) throw new StreamFailure('noVideoAvailable');
    if (LOGGED_OUT.includes(response.status)) throw new StreamFailure('retrievalError', 'broken');
    if (!response.ok) throw new StreamFailure('retrievalError');
    return await read(response);
  } catch (error) {
    own.abort(error); // frees the connection of a reply that nobody reads
    throw own.signal.reason; // the first reason: not every browser hands on the time-out
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', giveUp);
  }
}
