import { readSystemFileUri } from './FileUtils';

/** In milliseconds. After this nobody expects the question any more that follows the loading. */
const TIMEOUT = 30_000;

/** Reads a backup from wherever it was opened: a file of the phone, or an address of the web. */
export async function readRestoreFile(address: string): Promise<string> {
  if (/^(file|content):/i.test(address)) return readSystemFileUri(address);
  const response = await fetch(address, { signal: AbortSignal.timeout(TIMEOUT) });
  // Some web views answer 0 for what is part of the application itself.
  if (response.status !== 200 && response.status !== 0) throw new Error(`Status ${response.status}`);
  return response.text();
}
