import { getPhoneShell } from '../../host/phoneShell';
import { Logger } from '../Logger';

/** Under this name local storage has the addresses of the files that were shared. A phone doesn't list its cache directory. */
export const SHARED_FILES_KEY = 'sharedFiles';

const logger = Logger.getLogger('sharedFiles');

/** Keeps a file that was shared until the next start: its receiver may read it only after the share sheet has answered. */
export function keepSharedFile(uri: string): void {
  try {
    localStorage.setItem(SHARED_FILES_KEY, JSON.stringify([...new Set([...read(), uri])]));
  } catch (reason) {
    logger.warn('A shared file stays until the phone empties its cache.', reason);
  }
}

/** Removes what was shared before. To be called at each start, and when all data is reset. */
export async function removeSharedFiles(): Promise<void> {
  const files = getPhoneShell()?.files;
  const uris = read();
  if (!files || uris.length === 0) return;
  localStorage.removeItem(SHARED_FILES_KEY);
  await Promise.all(
    uris.map((uri) =>
      files.remove(uri).catch((reason) => logger.warn('A shared file stays in the cache.', reason)),
    ),
  );
}

function read(): string[] {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(SHARED_FILES_KEY) ?? '[]');
    return Array.isArray(stored) ? stored.filter((uri) => typeof uri === 'string') : [];
  } catch {
    return []; // the web view lets nothing be stored, or it was spoilt
  }
}
