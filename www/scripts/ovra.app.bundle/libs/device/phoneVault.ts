import {
  type CredentialStorage,
  emptyBrowserCredentials,
  findBrowserCredentials,
} from '@brinmoor/credentials';
import { noop, withTimeout } from 'es-toolkit';

/** Milliseconds for which the browser's database may be silent, and how often it may fail, before nothing is expected of it. */
const PATIENCE = 2000;
const ATTEMPTS = 3;

let failures = 0;

/**
 * The phone's protected storage. Some shells get one only with an update, and it is empty then: until that day, the secrets were in
 * the browser's database, from which those that are needed are taken over.
 *
 * @param listNeeded gives the ids of what is needed
 */
export const phoneVault = (
  bridge: CredentialStorage,
  listNeeded: () => readonly string[],
): CredentialStorage => ({
  async readAll() {
    const secrets = await bridge.readAll();
    const missing = listNeeded().filter((id) => !(id in secrets));
    return missing.length > 0 ? { ...(await takeOver(bridge, missing)), ...secrets } : secrets;
  },
  put: (id, secret) => bridge.put(id, secret),
  remove: (id) => bridge.remove(id),
});

async function takeOver(bridge: CredentialStorage, ids: readonly string[]): Promise<Record<string, string>> {
  const earlier = await withTimeout(readEarlier, PATIENCE).catch((reason) => {
    failures += 1;
    if (failures < ATTEMPTS) throw reason;
    return {};
  });
  const found = Object.entries(earlier).filter(([id, secret]) => secret && ids.includes(id));
  if (found.length > 0) void move(found, bridge).catch(noop); // the next start misses them again
  return Object.fromEntries(found);
}

async function move(
  secrets: readonly [id: string, secret: string][],
  bridge: CredentialStorage,
): Promise<void> {
  for (const [id, secret] of secrets) await bridge.put(id, secret);
  await emptyBrowserCredentials();
}

const readEarlier = async (): Promise<Record<string, string>> =>
  (await findBrowserCredentials()?.readAll()) ?? {};
