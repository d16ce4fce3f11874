import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { panelItem } from '../core/types';
import { loadLate } from '../kit/loadLate';
import { getSystem } from '../state/queries';
import { isModeAllowed } from '../state/rights';
import { state } from '../state/state';
import { followProgress } from '../systems/connectSystem';
import { CurrentScreen } from './CurrentScreen';
import type { Restore } from './Restore';
import { type ReadScreen, readScreen } from './readScreen';
import type { LiveScreen, Screen, SearchScreen } from './Screen';
import { writeAddress } from './writeAddress';

/** Keeps what the user is looking at in the page's address, and brings it back from there. Published as `hash`. */
export class HashController {
  readonly #screen = new CurrentScreen(() => this.#writeSoon());
  /** What stands in the address, as far as we know: anything else there is the user's. */
  #hash = location.hash;
  /** Nothing is written before the address has been read. */
  #urlHashParsed = false;
  #isReading = false;
  /** It is read while the systems are listed. */
  readonly #read = this.#hash.length > 1 ? readScreen(this.#hash.slice(1)) : undefined;
  #createRestore: ReadScreen['createRestore'];
  #isQuickReplay = false;
  #timer: number | undefined;
  /** What the address has named, while the user has chosen another mode before it could be read. */
  #postponed: Screen | undefined;
  #restore: Restore | undefined;
  /** Whether the systems have had their chance to allow the mode that the address has named. */
  #isStartOver = false;
  /** Whether one of them has allowed it. What they allow later on is no matter of the address. */
  #isModeAllowed = false;

  constructor() {
    const { currentHashInfo } = this.#screen;
    subscribe('parseUrlHash', () => this.#onParseUrlHash());
    subscribe('quickReplayHash', async (...wanted) => {
      const late = await loadLate(() => import('./openQuickReplay'));
      late?.openQuickReplay(currentHashInfo.sidebar, ...wanted);
    });
    // Whoever comes after us in this delivery has yet to change to the mode.
    subscribe('modeChange', () => queueMicrotask(() => this.#review()));
    // By then, their list knows whether that was all.
    subscribe('serverAudioInputsLoaded', (system) => queueMicrotask(() => this.#review(system)));
    subscribe('serverCamerasUpdated', ({ id }) => this.#review(getSystem(id)));
    subscribe('searchRefused', () => queueMicrotask(() => this.#review()));
    followProgress((system) => this.#review(system));
    subscribe('multipleServersLoaded', () => {
      this.#isStartOver = true;
      this.#review();
    });
    addEventListener('hashchange', () => location.reload());
  }

  async #onParseUrlHash(): Promise<void> {
    if (this.#isReading) return this.#restore?.connect();
    this.#isReading = true;
    const { screen, createRestore } = (await this.#read) ?? {};
    this.#createRestore = createRestore;
    this.#urlHashParsed = true;
    if (screen?.quality !== undefined) publish('setRangeSelector', 'quality', screen.quality);
    if (screen?.size !== undefined) publish('setRangeSelector', 'size', screen.size);
    if (!screen?.mode) {
      publish('hashDataParsed', false);
    } else if ([undefined, screen.mode].includes(this.#screen.currentHashInfo.mode)) {
      this.#restoreScreen(screen);
    } else {
      this.#postponed = screen;
      publish('hashDataParsed', true);
    }
    this.#writeSoon(); // the user may have chosen a mode before
  }

  #restoreScreen(screen: Screen): void {
    publish('modeChange', screen.mode);
    this.#restore = this.#createRestore?.();
    this.#restore?.start();
    publish('hashDataParsed', true);
    publish('changeSideBar', screen.mode === 'search' ? 'cameras' : screen.sidebar);
    this.#isQuickReplay = screen.mode !== 'configuration' && isReplay(screen);
    if (this.#isQuickReplay && state.localStorageInfo.settings.quickReplay.newWindow) clearReplayWindow();
    this.#review();
  }

  #review(changed?: SystemRecord): void {
    const { mode } = this.#screen.currentHashInfo;
    const postponed = this.#postponed;
    if (postponed && postponed.mode === mode) {
      this.#postponed = undefined;
      this.#restoreScreen(postponed);
      return;
    }
    const restore = this.#restore;
    if (!restore || mode !== restore.mode) return;
    restore.review?.(changed);
    this.#writeSoon();
    this.#isModeAllowed ||= isModeAllowed(restore.mode);
    if (this.#isModeAllowed || !this.#isStartOver || restore.isWaiting || restore.isGranted) return;
    this.#restore = undefined;
    restore.end();
    showWholeWindow();
    this.#isQuickReplay = false;
    publish('hashDataParsed', false); // another mode is chosen, as without an address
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
    const screen = this.#restore?.complete?.(shown) ?? shown;
    const hash = `#${writeAddress({ ...screen, isQuickReplay: this.#isQuickReplay })}`;
    if (hash === this.#hash) return;
    try {
      history.replaceState(history.state, '', hash);
    } catch {
      // Browsers refuse addresses that are too long or change too often: the one before stays.
    }
    this.#hash = location.hash;
  }
}

const isReplay = ({ isQuickReplay, items }: LiveScreen | SearchScreen): boolean =>
  isQuickReplay === true &&
  items.some(({ kind, systemId }) => kind === panelItem.camera && getSystem(systemId) !== undefined);

/** Leaves nothing but the video in a window that was opened for a replay. */
function clearReplayWindow(): void {
  publish('toggleLeftNav', false, false);
  publish('quickReplayHashParsed');
  document.getElementById('Toolbar')?.classList.add('quickReplay');
}

/** Takes that back, since the user needs the tool bar where there is nothing to replay. A tab has everything as it was left. */
function showWholeWindow(): void {
  const toolbar = document.querySelector('#Toolbar.quickReplay');
  if (!toolbar) return;
  toolbar.classList.remove('quickReplay');
  publish('toggleLeftNav', true, false);
}
