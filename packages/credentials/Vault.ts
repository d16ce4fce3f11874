/** A place that keeps secrets from one run to the next. */
export type CredentialStorage = {
  /** Fails only for a while. What can never be read again, since the key is lost, is empty or left out. */
  readAll(): Promise<Record<string, string>>;
  put(id: string, secret: string): Promise<void>;
  remove(id: string): Promise<void>;
};

/**
 * `waiting`: there may be secrets that this run can't get at yet, and nobody may take them for gone.
 * `none`: there is no such place here, or nobody has opened it, and every secret ends with the page.
 */
export type VaultState = 'waiting' | 'open' | 'none';

/** Milliseconds for which a start waits. It goes on without the secrets then, and they come later. */
const PATIENCE = 2000;
/** Milliseconds after which nobody waits for an answer any more. It counts all the same when it comes. */
const SILENCE = 5000;
/** Milliseconds between the first two attempts to open it. The pauses double from there to the longest one. */
const FIRST_PAUSE = 500;
const LONGEST_PAUSE = 10_000;

const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

/**
 * Passwords and tokens. All of them are in memory while the page runs, and changes are written behind its back. What is put in
 * while the vault is closed is written as soon as it opens.
 */
export class Vault {
  state: VaultState = 'none';
  /** Is called when it opens, before anybody else knows of that. */
  onOpen: (() => void) | undefined;
  protected readonly secrets = new Map<string, string>();
  /** The ids for which the storage may have something else than `secrets`: not yet, or since it has failed. */
  readonly #unsaved = new Set<string>();
  #storage: CredentialStorage | undefined;
  /** Counts up when it opens or closes: what was asked before is answered too late. */
  #run = 0;
  /** By id, what settles with the last thing that was written there. */
  readonly #writes = new Map<string, Promise<void>>();

  /**
   * @param findStorage gives nothing where there is none, and fails only for a while
   * @param report hears of the first failure to open it, and of each to write
   */
  constructor(
    readonly findStorage: () => Promise<CredentialStorage | undefined>,
    readonly report: (reason: unknown) => void,
  ) {}

  /** Begins anew with what is stored, and goes on trying until that is read. Resolves when it is, or after a moment. */
  open(): Promise<void> {
    this.close('waiting');
    return Promise.race([this.#tryToOpen(this.#run), pause(PATIENCE)]);
  }

  /** Forgets what this run knows, but not what is stored. */
  protected close(state: VaultState): void {
    this.state = state;
    this.#run += 1;
    this.#storage = undefined;
    this.secrets.clear();
    this.#unsaved.clear();
  }

  async #tryToOpen(run: number): Promise<void> {
    for (let time = FIRST_PAUSE; run === this.#run; time = Math.min(2 * time, LONGEST_PAUSE)) {
      const reading = this.learn().catch((reason) => time === FIRST_PAUSE && this.report(reason));
      await Promise.race([reading, pause(SILENCE)]);
      if (run === this.#run) await pause(time);
    }
  }

  /** Reads what is stored, also what another window of the browser has put there since. */
  async learn(): Promise<void> {
    const run = this.#run;
    const storage = this.#storage ?? (await this.findStorage());
    const stored = Object.entries((await storage?.readAll()) ?? {});
    if (run !== this.#run) return;
    for (const [id, secret] of stored) if (!this.#unsaved.has(id)) this.secrets.set(id, secret);
    if (this.state !== 'waiting') return;
    this.#run += 1;
    this.#storage = storage;
    this.state = storage ? 'open' : 'none';
    for (const id of this.#unsaved) this.#write(id);
    this.onOpen?.();
  }

  get(id: string): string | undefined {
    return this.secrets.get(id);
  }

  /** Whether a secret would be there after a restart. */
  isSaved(id: string): boolean {
    return this.secrets.has(id) && !this.#unsaved.has(id);
  }

  put(id: string, secret: string): void {
    if (this.get(id) === secret && this.isSaved(id)) return;
    this.secrets.set(id, secret);
    this.#write(id);
  }

  remove(id: string): void {
    if (this.secrets.delete(id)) this.#write(id);
  }

  removeUnless(isNeeded: (id: string) => boolean): void {
    for (const id of this.secrets.keys()) if (!isNeeded(id)) this.remove(id);
  }

  /** Waits for all that was written so far. Never fails: `isSaved` tells what has come of it. */
  async settled(): Promise<void> {
    await Promise.all(this.#writes.values());
  }

  /**
   * All side by side, since the page may be left at any moment, but for those of one id: a removal never overtakes what it removes.
   * One that hangs lets the next one go on after a while.
   */
  #write(id: string): void {
    this.#unsaved.add(id);
    const storage = this.#storage;
    if (!storage) return;
    const last = this.#writes.get(id) ?? Promise.resolve();
    this.#writes.set(
      id,
      last.then(() => Promise.race([this.#save(storage, id), pause(SILENCE)])),
    );
  }

  async #save(storage: CredentialStorage, id: string): Promise<void> {
    if (!this.#unsaved.has(id)) return;
    const secret = this.get(id);
    try {
      await (secret === undefined ? storage.remove(id) : storage.put(id, secret));
      if (this.get(id) === secret) this.#unsaved.delete(id);
      else this.#write(id); // what has changed meanwhile may have been written sooner than this
    } catch (reason) {
      this.report(reason);
    }
  }
}
