import { publish, subscribe } from '../core/bus';
import { loadLate, loadPersistently } from '../kit/loadLate';
import type { AddressRestore } from './AddressRestore';
import { CurrentScreen } from './CurrentScreen';
import type { Screen } from './Screen';
import { withSerials } from './withSerials';
import { writeAddress } from './writeAddress';

/** Keeps what the user is looking at in the page's address, and has it brought back from there. Published as `hash`. */
export class HashController {
  readonly #screen = new CurrentScreen(() => this.#writeSoon());
  /** What stands in the address, as far as we know: anything else there is the user's. */
  #hash = location.hash;
  /** What was last written there of each mode. */
  readonly #written = new Map<Screen['mode'], Screen>();
  /** Nothing is written before the address has been read. */
  #urlHashParsed = false;
  #isReading = false;
  /** What that takes loads while the systems are listed, and only where there is an address. */
  readonly #loading = this.#hash.length > 1 ? this.#loadRestore() : undefined;
  #restore: AddressRestore | undefined;
  #timer: number | undefined;

  constructor() {
    const { currentHashInfo } = this.#screen;
    subscribe('parseUrlHash', () => this.#onParseUrlHash());
    subscribe('quickReplayHash', async (...wanted) => {
      const late = await loadLate(() => import('./openQuickReplay'));
      late?.openQuickReplay(currentHashInfo.sidebar, ...wanted);
    });
    addEventListener('hashchange', () => {
      this.#hash = location.hash; // whoever stays, since something is unsaved, goes on here
      location.reload();
    });
  }

  async #loadRestore(): Promise<AddressRestore | undefined> {
    const late = await loadPersistently(() => import('./AddressRestore'));
    const { currentHashInfo } = this.#screen;
    return late && new late.AddressRestore(this.#hash.slice(1), currentHashInfo, () => this.#writeSoon());
  }

  async #onParseUrlHash(): Promise<void> {
    if (this.#isReading) return this.#restore?.connect();
    this.#isReading = true;
    this.#restore = await this.#loading;
    if (this.#restore) await this.#restore.start();
    else publish('hashDataParsed', false);
    this.#urlHashParsed = true;
    this.#writeSoon(); // the user may have chosen a mode before
  }

  /** Writes once for all that one task changes: a view alone fills a dozen panels. */
  #writeSoon(): void {
    this.#timer ??= window.setTimeout(() => {
      this.#timer = undefined;
      this.#updateHash();
    });
  }

  #updateHash(): void {
    const shown = this.#screen.describe();
    if (!this.#urlHashParsed || !shown || location.hash !== this.#hash) return;
    const screen = withSerials(this.#restore?.complete(shown) ?? shown, this.#written.get(shown.mode));
    this.#written.set(screen.mode, screen);
    const hash = `#${writeAddress(screen)}`;
    if (hash === this.#hash) return;
    try {
      history.replaceState(history.state, '', hash);
    } catch {
      // Browsers refuse addresses that are too long or change too often: the one before stays.
    }
    this.#hash = location.hash;
  }
}
