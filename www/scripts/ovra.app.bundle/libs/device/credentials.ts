import { emptyBrowserCredentials, openBrowserCredentials } from '@brinmoor/credentials';
import { noop, withTimeout } from 'es-toolkit';
import { type CredentialBridge, getPhoneShell } from '../../host/phoneShell';
import { generateShortId } from '../GeneralUtils';
import { Logger } from '../Logger';

const logger = Logger.getLogger('credentials');

/** Milliseconds. A database that does not answer must not keep the application from starting. */
const OPENING_TIMEOUT = 4000;
/** Milliseconds. Nor must it keep the user waiting for ever. */
const WRITING_TIMEOUT = 10_000;

/**
 * The vault for passwords and tokens. All of them are in memory while the application runs, and changes are
 * written behind its back: to the phone's protected storage or, in a browser, to an encrypted database. Where
 * neither can be had, the user logs in again after a restart.
 */
class CredentialVault {
  /** Set when there may be secrets that this run can't get at. They must not be forgotten for that. */
  isLocked = false;
  #secrets = new Map<string, string>();
  /** The ids of the secrets that the storage does not have: not yet, or since it has failed. */
  #unsaved = new Set<string>();
  /** While set, nothing is removed. */
  #isPreserving = false;
  #storage: CredentialBridge | undefined;
  /** Settles with the last thing asked of the storage, so that a removal never overtakes what it removes. */
  #last: Promise<unknown> = Promise.resolve();

  /**
   * Reads every secret. Await this before anything reads a stored document.
   *
   * @param onOpen is called before anybody else knows that it has worked
   */
  async open(onOpen: () => void = noop): Promise<void> {
    const opened = await withTimeout(() => this.#readAll(), OPENING_TIMEOUT).catch((reason) => {
      logger.error('The saved passwords cannot be read.', reason);
    });
    this.isLocked = !opened;
    this.#storage = opened?.storage;
    this.#secrets = new Map(Object.entries(opened?.secrets ?? {}));
    this.#unsaved.clear();
    if (opened) onOpen();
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
    if (known && !this.#unsaved.has(known)) return known;
    const id = known ?? `${owner}.${generateShortId()}`;
    this.#secrets.set(id, secret);
    this.#unsaved.add(id);
    this.#write(async (storage) => {
      if (this.#unsaved.has(id)) await storage.put(id, secret);
      this.#unsaved.delete(id);
    });
    return id;
  }

  /** Reads what another window of the browser has kept since. */
  async learn(ids: readonly string[]): Promise<void> {
    if (ids.every((id) => this.#secrets.has(id))) return;
    const secrets = await this.#storage?.readAll().catch(noop);
    for (const id of ids) {
      const secret = secrets?.[id];
      if (secret !== undefined && !this.#secrets.has(id)) this.#secrets.set(id, secret);
    }
  }

  /** Waits for all that was asked of the storage so far. Never fails: `isSaved` tells what has come of it. */
  async settled(): Promise<void> {
    await withTimeout(() => this.#last, WRITING_TIMEOUT).catch(() =>
      logger.error('The vault does not answer.'),
    );
  }

  /** Whether a secret would be there after a restart. */
  isSaved(id: string): boolean {
    return this.#secrets.has(id) && !this.#unsaved.has(id);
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

  /** Forgets the secrets of an owner, apart from those that it still needs. */
  removeOthers(owner: string, needed: ReadonlySet<string>): void {
    this.#remove(this.#idsOf(owner).filter((id) => !needed.has(id)));
  }

  /** Forgets everything. What this run could not read goes at the next start, when no document names it. */
  removeAll(): void {
    if (this.#isPreserving) return;
    this.isLocked = false;
    this.#remove([...this.#secrets.keys()]);
  }

  /** Forgets all secrets but the needed ones. The storage has them until a start finds that no document names them. */
  abandonOthers(needed: ReadonlySet<string>): void {
    this.isLocked = false;
    this.#secrets = new Map([...this.#secrets].filter(([id]) => needed.has(id)));
  }

  /**
   * Empties the storage itself, which may hold more than this run knows: what it could not read, and what a restore has
   * left for the next start. Keeps nothing any more until it is opened again. Fails where something may be left.
   */
  async erase(): Promise<void> {
    this.#storage = undefined;
    this.#secrets.clear();
    await this.#last;
    const bridge = getPhoneShell()?.credentials;
    const ids = Object.keys((await bridge?.readAll()) ?? {});
    await Promise.all(ids.map((id) => bridge?.remove(id)));
    // Also on a phone, which may have got a vault of its own only with a later version of its shell.
    await emptyBrowserCredentials();
  }

  #idsOf(owner: string): string[] {
    return [...this.#secrets.keys()].filter((id) => id.startsWith(`${owner}.`));
  }

  #remove(ids: readonly string[]): void {
    if (this.#isPreserving) return;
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
