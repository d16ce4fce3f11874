import { delay } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { Logger } from '../../libs/Logger';

/** Milliseconds. A database that doesn't answer must hold up neither a start nor a reset for ever. */
const PATIENCE = 5000;

/**
 * Removes all that is kept beside the web storages: the passwords, the log and the cached translations. Gives false
 * where something may be left.
 */
export async function emptyDatabases(): Promise<boolean> {
  const emptied = Promise.allSettled([credentials.erase(), Logger.reset(), KZ.locales.clearCache()]);
  const outcomes = await Promise.race([emptied, delay(PATIENCE)]);
  return outcomes?.every(({ status }) => status === 'fulfilled') ?? false;
}
