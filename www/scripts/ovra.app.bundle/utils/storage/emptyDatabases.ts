import { delay } from 'es-toolkit';
import { credentials } from '../../libs/device/credentials';
import { Logger } from '../../libs/Logger';

/** Milliseconds. A database that doesn't answer must hold up neither a start nor a reset for ever. */
const PATIENCE = 5000;

// They give false where something may be left.

export const emptyLog = (): Promise<boolean> => isDone(Logger.reset());

/** Removes the passwords and the log. */
export const emptyVaultAndLog = (): Promise<boolean> => isDone(credentials.erase(), Logger.reset());

/** Removes all that is kept beside the web storages: the cached translations as well. */
export const emptyDatabases = (): Promise<boolean> =>
  isDone(credentials.erase(), Logger.reset(), KZ.locales.clearCache());

async function isDone(...work: readonly Promise<unknown>[]): Promise<boolean> {
  const outcomes = await Promise.race([Promise.allSettled(work), delay(PATIENCE)]);
  return outcomes?.every(({ status }) => status === 'fulfilled') ?? false;
}
