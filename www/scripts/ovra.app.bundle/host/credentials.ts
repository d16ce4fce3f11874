import { withTimeout } from 'es-toolkit';
import { generateShortId } from '../libs/GeneralUtils';
import { Logger } from '../utils/Logger';
import { openBrowserCredentials } from './browserCredentials';
import { type CredentialBridge, getPhoneShell } from './phoneShell';

const logger = Logger.getLogger('credentials');

/** Milliseconds. A database that does not answer must not keep the application from starting. */
const OPENING_TIMEOUT = 4000;

/**
 * The vault for passwords and tokens. All of them are in memory while the application runs, and changes are
 * written behind its back: to the phone's protected storage or, in a browser, to an encrypted database. Where
 * neither can be had, the user logs in again after a restart.
 */
class CredentialVault {
  /** Set when there may be secrets that this run can't get at. They must not be forgotten for that. */
  isLocked = false;
  #secrets = new Map<string, string>();
  #storage: CredentialBridge | undefined;
  /** Settles with the last thing asked of the storage, so that a removal never overtakes what it removes. */
  #last: Promise<unknown> = Promise.resolve();

  /** Reads every secret. Await this before anything reads a stored document. */
  async open(): Promise<void> {
    const opened = await withTimeout(() => this.#readAll(), OPENING_TIMEOUT).catch((reason) => {
      logger.error('The saved passwords cannot be read.', reason);
    });
    this.isLocked = !opened;
    this.#storage = opened?.storage;
    this.#secrets = new Map(Object.entries(opened?.secrets ?? {}));
  }

  async #readAll() {
    await this.#last;
    const storage = getPhoneShell()?.credentials ?? (await openBrowserCredentials());
    return { storage, secrets: (await storage?.readAll()) ?? {} };
  }

  get(id: string): string | undefined {
    return this.#secrets.get(id);
  }

  /**
   * Keeps a secret, and gives the id to write down in its place: the same one for as long as it is kept. There is
   * none where no secret outlives the run.
   */
  keep(owner: string, secret: string): string | undefined {
    if (!this.#storage) return undefined;
    const known = this.#idsOf(owner).find((id) => this.#secrets.get(id) === secret);
    if (known) return known;
    const id = `${owner}.${generateShortId()}`;
    this.#secrets.set(id, secret);
    this.#write((storage) => storage.put(id, secret));
    return id;
  }

  /** Forgets the secrets of an owner, apart from those that it still needs. */
  removeOthers(owner: string, needed: ReadonlySet<string>): void {
    this.#remove(this.#idsOf(owner).filter((id) => !needed.has(id)));
  }

  /** Forgets everything. What this run could not read goes at the next start, when no document names it. */
  removeAll(): void {
    this.isLocked = false;
    this.#remove([...this.#secrets.keys()]);
  }

  #idsOf(owner: string): string[] {
    return [...this.#secrets.keys()].filter((id) => id.startsWith(`${owner}.`));
  }

  #remove(ids: readonly string[]): void {
    for (const id of ids) {
      this.#secrets.delete(id);
      this.#write((storage) => storage.remove(id));
    }
  }

  #write(change: (storage: CredentialBridge) => Promise<void>): void {
    const storage = this.#storage;
    if (!storage) return;
    this.#last = this.#last
      .then(() => change(storage))
      .catch((reason) => logger.error('A password could not be saved or removed.', reason));
  }
}

export const credentials = new CredentialVault();
