import { emptyBrowserCredentials, findBrowserCredentials, Vault } from '@brinmoor/credentials';
import { noop, withTimeout } from 'es-toolkit';
import { getPhoneShell } from '../../host/phoneShell';
import { generateShortId } from '../GeneralUtils';
import { Logger } from '../Logger';
import { phoneVault } from './phoneVault';

const logger = Logger.getLogger('credentials');

/** Milliseconds. */
const PATIENCE = 5000;

/**
 * The vault for passwords and tokens: the phone's protected storage or, in a browser, an encrypted database. Where neither can
 * be had, the user logs in again after a restart.
 */
class CredentialVault extends Vault {
  /** Gives the ids of the secrets that this run needs. */
  #listNeeded: () => readonly string[] = () => [];
  /** While set, nothing is removed. */
  #isPreserving = false;

  constructor() {
    super(
      async () => {
        const bridge = getPhoneShell()?.credentials;
        return bridge ? phoneVault(bridge, () => this.#listNeeded()) : findBrowserCredentials();
      },
      (reason) => logger.error('The vault for passwords has failed.', reason),
    );
  }

  /** What was asked of it so far comes first. */
  override async open(listNeeded: () => readonly string[] = () => []): Promise<void> {
    this.#listNeeded = listNeeded;
    await this.settled();
    await super.open();
  }

  /**
   * Keeps a secret, and gives the id to write down in its place: the same one for as long as it is kept. There is
   * none where no secret outlives the run.
   */
  keep(owner: string, secret: string): string | undefined {
    if (this.state === 'none') return undefined;
    const known = this.#idsOf(owner).find((id) => this.get(id) === secret);
    const id = known ?? `${owner}.${generateShortId()}`;
    this.put(id, secret);
    return id;
  }

  /** Reads what another window of the browser has kept since. */
  async learnAbout(ids: readonly string[]): Promise<void> {
    if (this.state !== 'open' || ids.every((id) => this.get(id) !== undefined)) return;
    await withTimeout(() => this.learn(), PATIENCE).catch(noop);
  }

  /** Removes nothing until `work` is done, not even when all data is reset. */
  async preserveDuring(work: () => Promise<void>): Promise<void> {
    this.#isPreserving = true;
    try {
      await work();
    } finally {
      this.#isPreserving = false;
    }
  }

  override remove(id: string): void {
    if (!this.#isPreserving) super.remove(id);
  }

  /** Forgets the secrets of an owner, apart from those that it still needs. Nobody knows that before the vault is open. */
  removeOthers(owner: string, needed: ReadonlySet<string>): void {
    if (this.state === 'waiting') return;
    for (const id of this.#idsOf(owner)) if (!needed.has(id)) this.remove(id);
  }

  /** Forgets everything. What this run could not read goes at the next start, when no document names it. */
  removeAll(): void {
    this.removeUnless(() => false);
  }

  /** Forgets all secrets but the needed ones. The storage has them until a start finds that no document names them. */
  abandonOthers(needed: ReadonlySet<string>): void {
    for (const id of this.secrets.keys()) if (!needed.has(id)) this.secrets.delete(id);
  }

  /**
   * Empties the storage itself, which may hold more than this run knows: what it could not read, and what a restore has
   * left for the next start. Keeps nothing any more until it is opened again. Fails where something may be left.
   */
  async erase(): Promise<void> {
    this.close('none');
    await this.settled();
    const bridge = getPhoneShell()?.credentials;
    const ids = Object.keys((await bridge?.readAll()) ?? {});
    await Promise.all(ids.map((id) => bridge?.remove(id)));
    // Also on a phone, which may have got a vault of its own only with a later version of its shell.
    await emptyBrowserCredentials();
  }

  #idsOf(owner: string): string[] {
    return [...this.secrets.keys()].filter((id) => id.startsWith(`${owner}.`));
  }
}

export const credentials = new CredentialVault();
