import {
  type CredentialStorage,
  emptyBrowserCredentials,
  openBrowserCredentials,
} from '@brinmoor/credentials';
import { Logger } from '../core/log';
import type { TokenEntry } from '../core/records';

const logger = Logger.getLogger('Log-in tokens');

/** Its own, since the mobile client may lie at the same origin. */
const DATABASE = 'systemTokens';
/** Milliseconds. */
const PATIENCE = 2000;

type Owner = Pick<TokenEntry, 'serverId' | 'username'>;

/** Missing until it is open, and on a page over plain HTTP: there, the tokens last as long as the page does. */
let vault: CredentialStorage | undefined;

/** What the vault holds, as far as this page knows, and what it would hold if there were one. */
const tokens = new Map<string, string>();

const keyOf = ({ serverId, username }: Owner) => JSON.stringify([serverId, username]);

let reading: Promise<void> = Promise.resolve();

/** Reads the tokens, also those that another window has put there since. Waits for no more than a moment. */
export async function readTokens(): Promise<void> {
  reading = openVault().catch((error: unknown) => {
    vault = undefined;
    logger.warn('The tokens could not be read:', error instanceof Error ? error.name : typeof error);
  });
  await waitBriefly(reading);
}

/** A browser may never answer, and nobody is to wait for that. */
const waitBriefly = (work: Promise<unknown>): Promise<unknown> =>
  Promise.race([work, new Promise((resolve) => setTimeout(resolve, PATIENCE))]);

async function openVault(): Promise<void> {
  const storage = vault ?? (await openBrowserCredentials(DATABASE));
  const stored = Object.entries((await storage?.readAll()) ?? {});
  for (const [key, token] of stored) if (token) tokens.set(key, token);
  vault = storage;
}

export const findToken = (owner: Owner): string | undefined => tokens.get(keyOf(owner));

/** Puts a token away, unless it came from there. Fails when the vault doesn't take it. */
export async function keepToken({ token, ...owner }: TokenEntry): Promise<void> {
  const key = keyOf(owner);
  if (tokens.get(key) === token) return;
  tokens.set(key, token);
  await reading;
  await vault?.put(key, token);
}

/** Removes the tokens of all others. */
export async function keepOnlyTokensOf(owners: readonly Owner[]): Promise<void> {
  const keys = new Set(owners.map(keyOf));
  const gone = [...tokens.keys()].filter((key) => !keys.has(key));
  for (const key of gone) tokens.delete(key);
  await Promise.all(gone.map((key) => vault?.remove(key)));
}

/** Removes every token, for good. Resolves in any case, since whoever logs out will not be held up by it. */
export async function deleteTokens(): Promise<void> {
  tokens.clear();
  const deleting = emptyBrowserCredentials(DATABASE).catch((error: unknown) => {
    logger.error('The tokens could not be deleted:', error instanceof Error ? error.name : typeof error);
  });
  await waitBriefly(deleting);
}
