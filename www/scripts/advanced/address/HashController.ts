import { publish, subscribe } from '../core/bus';
import { state } from '../state/state';
import { AddressRestore } from './AddressRestore';
import { CurrentScreen } from './CurrentScreen';
import { isRearranged, isReplaced } from './compareScreens';
import { awaitLastLive, storeLastLive } from './lastLive';
import { openQuickReplay } from './openQuickReplay';
import { readAddress } from './readAddress';
import type { Screen } from './Screen';
import { withSystems } from './withSystems';
import { writeAddress } from './writeAddress';

/**
 * Keeps what the user is looking at in the page's address, and has it brought back from there. What one stroke of theirs has replaced
 * has an entry of its own in the history, and so "Back" undoes that. Published as `hash`.
 */
export class HashController {
  readonly #screen = new CurrentScreen(() => this.#writeSoon());
  /** What stands in the address, as far as we know: anything else there is the user's. */
  #hash = location.hash;
  /** The screen that it names. */
  #addressed: Screen | undefined;
  /** What was last written there of each mode. */
  readonly #written = new Map<Screen['mode'], Screen>();
  /** Whether the user has changed something since, and not the start or a system. */
  #isByUser = false;
  /** Brings back what the page was opened with, if its address names anything. */
  readonly #restore: AddressRestore | undefined;
  /**
   * Only a page that is `followed` is written there. It is `awaited` until the address is brought back, as far as it can be, and `left`
   * once the user logs out, which empties the panels. While it is `reloading` for another address, it still shows the old screen.
   */
  #page: 'awaited' | 'followed' | 'reloading' | 'left' = 'awaited';
  #timer: number | undefined;

  constructor() {
    const { currentHashInfo } = this.#screen;
    if (this.#hash.length > 1)
      this.#restore = new AddressRestore(this.#hash.slice(1), currentHashInfo, () => this.#writeSoon());
    subscribe('parseUrlHash', () => this.#onParseUrlHash());
    subscribe('quickReplayHash', (...wanted) => openQuickReplay(currentHashInfo.sidebar, ...wanted));
    subscribe('clearLocalStorage', () => {
      this.#page = 'left';
    });
    addEventListener('hashchange', () => {
      this.#hash = location.hash;
      const screen = readAddress(this.#hash.slice(1));
      // An address that was typed or sent has no state yet (`loadTexts`). With any other, the user goes back to what they have had, but
      // for the systems that they have disconnected since. They may still stay, so nothing is stored before the next start.
      if (history.state && screen?.mode) this.#write(withSystems(screen));
      this.#reload();
    });
  }

  /** Whoever has something unsaved is asked first. If they stay, they go on here. */
  #reload(): void {
    const before = this.#page;
    this.#page = 'reloading';
    const goOn = () => {
      this.#page = before;
    };
    addEventListener('beforeunload', ({ defaultPrevented }) => defaultPrevented && setTimeout(goOn), {
      once: true,
    });
    location.reload();
  }

  #onParseUrlHash(): void {
    if (this.#page !== 'awaited') {
      this.#restore?.connect();
      return;
    }
    this.#page = 'followed';
    const lastLive = this.#restore?.mode === 'live' ? undefined : awaitLastLive();
    if (lastLive) this.#written.set('live', lastLive);
    if (this.#restore) this.#restore.start();
    else publish('hashDataParsed', false);
    this.#writeSoon(); // the user may have chosen a mode before
  }

  /** Writes once for all that one task changes: a view alone fills a dozen panels. */
  #writeSoon(): void {
    // Systems may change the screen within the seconds for which a press counts as activation, but never while it is handled.
    this.#isByUser ||= window.event instanceof UIEvent;
    this.#timer ??= window.setTimeout(() => {
      this.#timer = undefined;
      this.#updateHash();
    });
  }

  #updateHash(): void {
    const replaced = this.#isByUser ? this.#addressed : undefined;
    this.#isByUser = false;
    const shown = this.#screen.describe();
    if (this.#page !== 'followed' || !shown || location.hash !== this.#hash) return;
    const screen = withSystems(this.#restore?.complete(shown) ?? shown, this.#written.get(shown.mode));
    this.#addressed = screen;
    this.#written.set(screen.mode, screen);
    // Each entry notes whether its live video is the user's own, for whoever comes back to it.
    const isOwn = storeLastLive(screen, isRearranged(replaced, screen), history.state?.isOwn);
    const isNewEntry = isReplaced(replaced, screen);
    // A search may have played until it was left.
    if (isNewEntry && replaced?.mode === 'search')
      this.#write({ ...replaced, moment: state.moment?.getTime() });
    this.#write(screen, isOwn, isNewEntry);
  }

  #write(screen: Screen, isOwn = history.state?.isOwn, isNewEntry = false): void {
    const hash = `#${writeAddress(screen)}`;
    if (hash === this.#hash && isOwn === history.state?.isOwn) return;
    try {
      history[isNewEntry ? 'pushState' : 'replaceState']({ ...history.state, isOwn }, '', hash);
    } catch {
      // Browsers refuse addresses that are too long or change too often: the one before stays.
    }
    this.#hash = location.hash;
  }
}
