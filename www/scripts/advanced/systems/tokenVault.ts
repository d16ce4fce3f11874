import { emptyBrowserCredentials, findBrowserCredentials, Vault } from '@brinmoor/credentials';
import { Logger } from '../core/log';
import type { TokenEntry } from '../core/records';

const logger = Logger.getLogger('Log-in tokens');

/** Its own, since the mobile client may lie at the same origin. */
const DATABASE = 'systemTokens';

type Owner = Pick<TokenEntry, 'serverId' | 'username'>;

/** Whether the database has tokens that nobody may use any more. They go before anything is read. */
let isOutdated = false;

export const tokenVault = new Vault(
  async () => {
    if (isOutdated) await emptyBrowserCredentials(DATABASE);
    isOutdated = false;
    return findBrowserCredentials(DATABASE);
  },
  (error) => logger.warn('The vault has failed.', error),
);

export const keyOf = ({ serverId, username }: Owner) => JSON.stringify([serverId, username]);

/** One that is damaged is as good as none. */
export const findToken = (owner: Owner): string | undefined => tokenVault.get(keyOf(owner)) || undefined;

/** Removes every token, for good. Resolves in any case, since whoever logs out will not be held up by it. */
export function deleteTokens(): Promise<void> {
  isOutdated = true;
  return tokenVault.open();
}
