import * as KZWEB2 from '../../../api-v2';

/**
 * Tells whether something answers at an address, without reading what. Also what is no address gives an answer.
 * @param timeout milliseconds
 */
export async function probe(
  url: string,
  timeout: number,
  signal?: AbortSignal,
): Promise<KZWEB2.ResponseStatus> {
  const ending = new AbortController();
  const cancel = () => ending.abort(new Error('cancelled'));
  const timer = setTimeout(() => ending.abort(new Error('timeout')), timeout);
  signal?.addEventListener('abort', cancel);
  try {
    const { ok, status } = await fetch(url, { method: 'HEAD', cache: 'no-store', signal: ending.signal });
    return ok ? new KZWEB2.ResponseStatus(true) : new KZWEB2.ResponseStatus(false, `status ${status}`);
  } catch {
    const { aborted, reason } = ending.signal;
    return new KZWEB2.ResponseStatus(false, aborted ? reason.message : 'no reply'); // the error may quote the address
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', cancel);
  }
}
