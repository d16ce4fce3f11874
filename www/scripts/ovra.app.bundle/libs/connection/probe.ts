/**
 * Tells whether something answers at an address, without reading what. Also what is no address gives an answer.
 * @param timeout milliseconds
 */
export async function probe(url: string, timeout: number): Promise<boolean> {
  try {
    return (await fetch(url, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(timeout) })).ok;
  } catch {
    return false; // no reply
  }
}
