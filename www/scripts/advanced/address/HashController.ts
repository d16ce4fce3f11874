import { publish, subscribe } from '../core/bus';
import { AddressRestore } from './AddressRestore';
import { CurrentScreen } from './CurrentScreen';
import { openQuickReplay } from './openQuickReplay';
import type { Screen } from './Screen';
import { withSystems } from './withSystems';
import { writeAddress } from './writeAddress';

/** Keeps what the user is looking at in the page's address, and has it brought back from there. Published as `hash`. */
export class HashController {
  readonly #screen = new CurrentScreen(() => this.#writeSoon());
  /** What stands in the address, as far as we know: anything else there is the user's. */
  #hash = location.hash;
  /** What was last written there of each mode. */
  readonly #written = new Map<Screen['mode'], Screen>();
  /** Brings back what the page was opened with, if its address names anything. */
  readonly #restore: AddressRestore | undefined;
  /** Nothing is written before the address is brought back, as far as it can be. */
  #isBroughtBack = false;
  #timer: number | undefined;

  constructor() {
    const { currentHashInfo } = this.#screen;
    if (this.#hash.length > 1)
      this.#restore = new AddressRestore(this.#hash.slice(1), currentHashInfo, () => this.#writeSoon());
    subscribe('parseUrlHash', () => this.#onParseUrlHash());
    subscribe('quickReplayHash', (...wanted) => openQuickReplay(currentHashInfo.sidebar, ...wanted));
    addEventListener('hashchange', () => {
      this.#hash = location.hash; // whoever stays, since something is unsaved, goes on here
      location.reload();
    });
  }

  #onParseUrlHash(): void {
    if (this.#isBroughtBack) {
      this.#restore?.connect();
      return;
    }
    this.#isBroughtBack = true;
    if (this.#restore) this.#restore.start();
    else publish('hashDataParsed', false);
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
    if (!this.#isBroughtBack || !shown || location.hash !== this.#hash) return;
    const screen = withSystems(this.#restore?.complete(shown) ?? shown, this.#written.get(shown.mode));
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
