import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { panelItem } from '../core/types';
import { loadPersistently } from '../kit/loadLate';
import { getSystem } from '../state/queries';
import { isModeAllowed } from '../state/rights';
import { state } from '../state/state';
import { standIn } from '../systems/chooseMode';
import { followProgress } from '../systems/connectSystem';
import type { CurrentScreen } from './CurrentScreen';
import type { Restore } from './Restore';
import { type ReadScreen, readScreen } from './readScreen';
import type { LiveScreen, Screen, SearchScreen } from './Screen';

/** Brings back what an address names, in whichever mode that is, and waits for it as long as its systems may still come. */
export class AddressRestore {
  /** It is read while the systems are listed. */
  readonly #read: Promise<ReadScreen>;
  readonly #info: CurrentScreen['currentHashInfo'];
  readonly #onChange: () => void;
  #createRestore: ReadScreen['createRestore'];
  #isQuickReplay = false;
  /** What the address has named, while the user has chosen another mode before it could be read. */
  #postponed: Screen | undefined;
  #restore: Restore | undefined;
  /** Whether the systems have had their chance to allow the mode that the address has named. */
  #isStartOver = false;
  /** Whether one of them has allowed it. What they allow later on is no matter of the address. */
  #isModeAllowed = false;

  /** @param onChange is called when the address may have to say something else */
  constructor(hash: string, info: CurrentScreen['currentHashInfo'], onChange: () => void) {
    this.#read = readScreen(hash);
    this.#info = info;
    this.#onChange = onChange;
  }

  async start(): Promise<void> {
    const { screen, createRestore } = await this.#read;
    this.#createRestore = createRestore;
    this.#isStartOver = !state.WSConnecting;
    this.#follow();
    if (screen?.quality !== undefined) publish('setRangeSelector', 'quality', screen.quality);
    if (screen?.size !== undefined) publish('setRangeSelector', 'size', screen.size);
    if (!screen?.mode) {
      publish('hashDataParsed', false);
    } else if ([undefined, screen.mode].includes(this.#info.mode)) {
      this.#restoreScreen(screen);
    } else {
      this.#postponed = screen;
      publish('hashDataParsed', true);
    }
  }

  /** Connects the systems that are listed only now. */
  connect(): void {
    this.#restore?.connect();
  }

  /** Puts what still waits into what is on the screen, so that a reload doesn't lose it. */
  complete(shown: Screen): Screen {
    return { ...(this.#restore?.complete?.(shown) ?? shown), isQuickReplay: this.#isQuickReplay };
  }

  #follow(): void {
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
  }

  #restoreScreen(screen: Screen): void {
    publish('modeChange', screen.mode);
    this.#restore = this.#createRestore?.();
    this.#restore?.start();
    publish('hashDataParsed', true);
    publish('changeSideBar', screen.mode === 'search' ? 'cameras' : screen.sidebar);
    this.#isQuickReplay = screen.mode !== 'configuration' && isReplay(screen);
    this.#clearWindow(true);
    this.#review();
  }

  #review(changed?: SystemRecord): void {
    const { mode } = this.#info;
    const postponed = this.#postponed;
    if (postponed && postponed.mode === mode) {
      this.#postponed = undefined;
      this.#restoreScreen(postponed);
      return;
    }
    const restore = this.#restore;
    const { isStandIn } = state.modes;
    if (!restore || (mode !== restore.mode && !isStandIn)) return;
    if (!isStandIn) restore.review?.(changed);
    this.#onChange();
    this.#isModeAllowed ||= isModeAllowed(restore.mode);
    if (this.#isModeAllowed || !this.#isStartOver || restore.isWaiting || restore.isGranted) {
      if (isStandIn) this.#comeBack(restore);
    } else if (!restore.lacksSystem) {
      this.#giveUp(restore);
    } else if (!isStandIn) {
      standIn();
      this.#clearWindow(false);
    }
  }

  /** The list of systems has stood in for what the address names, and now that may be had. */
  #comeBack({ mode }: Restore): void {
    publish('modeChange', mode);
    this.#clearWindow(true);
  }

  #giveUp(restore: Restore): void {
    this.#restore = undefined;
    restore.end();
    this.#clearWindow(false);
    this.#isQuickReplay = false;
    publish('hashDataParsed', false); // another mode is chosen, as without an address
  }

  /** A window that was opened for a replay has nothing but the video, unless there is none. */
  async #clearWindow(isCleared: boolean): Promise<void> {
    if (!this.#isQuickReplay) return;
    const late = await loadPersistently(() => import('./replayWindow'));
    late?.clearReplayWindow(isCleared);
  }
}

const isReplay = ({ isQuickReplay, items }: LiveScreen | SearchScreen): boolean =>
  isQuickReplay === true && items.some(({ kind }) => kind === panelItem.camera);
