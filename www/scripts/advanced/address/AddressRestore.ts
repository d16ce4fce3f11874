import { publish, subscribe } from '../core/bus';
import type { SystemRecord } from '../core/records';
import { panelItem } from '../core/types';
import { getSystem } from '../state/queries';
import { isModeAllowed } from '../state/rights';
import { state } from '../state/state';
import { standIn } from '../systems/chooseMode';
import { bringUp, followProgress } from '../systems/connectSystem';
import type { CurrentScreen } from './CurrentScreen';
import { followNumbers } from './followNumbers';
import { LiveRestore } from './LiveRestore';
import { storeLastLive } from './lastLive';
import { readOlderAddress } from './legacyHashes';
import type { Restore } from './Restore';
import { readAddress } from './readAddress';
import { clearReplayWindow } from './replayWindow';
import type { LiveScreen, NoScreen, Screen, SearchScreen } from './Screen';
import { SearchRestore } from './SearchRestore';

/** A screen that is brought back. */
type Brought = {
  /**
   * `awaited`: no system has allowed its mode yet, and the list of systems may stand in. `settled`: one has. What they allow later on
   * is no matter of the address.
   */
  readonly is: 'awaited' | 'settled';
  readonly restore: Restore;
  readonly isQuickReplay: boolean;
  /** The systems that the user had disconnected. */
  readonly left: readonly string[];
};

type Stage =
  /** There is nothing to bring back yet, or any more. */
  | { readonly is: 'idle' }
  /** The user has chosen another mode before the systems were listed. */
  | { readonly is: 'postponed'; readonly screen: Screen }
  | Brought;

/** Brings back what an address names, in whichever mode that is, and waits for it as long as its systems may still come. */
export class AddressRestore {
  readonly #screen: Screen | NoScreen | undefined;
  readonly #info: CurrentScreen['currentHashInfo'];
  readonly #onChange: () => void;
  #stage: Stage = { is: 'idle' };
  /** The systems that were listed while the screen was shown, or that the user has disconnected. */
  readonly #known = new Set<SystemRecord>();

  /**
   * @param hash what stands behind the "#" of the address
   * @param onChange is called when the address may have to say something else
   */
  constructor(hash: string, info: CurrentScreen['currentHashInfo'], onChange: () => void) {
    this.#screen = readAddress(hash) ?? readOlderAddress(hash);
    this.#info = info;
    this.#onChange = onChange;
  }

  get mode(): Screen['mode'] | undefined {
    return this.#screen?.mode;
  }

  /** To be called once the systems are listed. */
  start(): void {
    const screen = this.#screen;
    this.#follow();
    if (screen?.quality !== undefined) publish('setRangeSelector', 'quality', screen.quality);
    if (screen?.size !== undefined) publish('setRangeSelector', 'size', screen.size);
    if (!screen?.mode) {
      publish('hashDataParsed', false);
    } else if ([undefined, screen.mode].includes(this.#info.mode)) {
      this.#restoreScreen(screen);
    } else {
      this.#stage = { is: 'postponed', screen };
      storeLastLive(screen); // the address is about to name the other mode
      publish('hashDataParsed', true);
    }
  }

  /**
   * Connects the systems that what is on the screen waits for, each when it is first listed there. One that comes back may have been
   * disconnected by the user meanwhile, as the address tells of others.
   */
  connect(): void {
    const shown = this.#shown;
    if (!shown) return;
    const listed = state.serversInfo.map(({ instance }) => instance);
    const added = listed.filter((system) => !this.#known.has(system));
    for (const system of added) this.#known.add(system);
    const awaited = new Set(shown.restore.awaited);
    // The latest question for a password is on top, and so the first panel's system is asked about first.
    for (const system of [...awaited].reverse()) {
      if (system && added.includes(system) && !shown.left.includes(system.server.id))
        bringUp(system, 'screen');
    }
  }

  /** Puts what still waits into what is on the screen, so that a reload doesn't lose it. */
  complete(shown: Screen): Screen {
    if (!('restore' in this.#stage)) return shown;
    const { restore, isQuickReplay } = this.#stage;
    // In the tab of a replay, the user may go on to anything else.
    const isReplayed = isQuickReplay && shown.mode === restore.mode;
    return { ...(restore.complete?.(shown) ?? shown), isQuickReplay: isReplayed };
  }

  /** What is on the screen, or has the list of systems stand in for it. In any other mode, the panels belong to somebody else. */
  get #shown(): Brought | undefined {
    const stage = this.#stage;
    if (!('restore' in stage)) return undefined;
    return state.modes.isStandIn || this.#info.mode === stage.restore.mode ? stage : undefined;
  }

  #follow(): void {
    // Whoever comes after us in this delivery has yet to change to the mode.
    subscribe('modeChange', () =>
      queueMicrotask(() => {
        this.connect();
        this.#review();
      }),
    );
    subscribe('serverLoggedOut', (system) => this.#known.add(system));
    // By then, their list knows whether that was all.
    subscribe('serverAudioInputsLoaded', (system) => queueMicrotask(() => this.#review(system)));
    subscribe('serverCamerasUpdated', ({ id }) => this.#review(getSystem(id)));
    subscribe('searchRefused', () => queueMicrotask(() => this.#review()));
    followProgress((system) => this.#review(system));
    subscribe('multipleServersLoaded', () => this.#review());
  }

  #restoreScreen(written: Screen): void {
    const screen = written.mode === 'configuration' ? written : followNumbers(written);
    this.#stage = { is: 'idle' };
    publish('modeChange', screen.mode);
    const restore = createRestore(screen);
    const isQuickReplay = screen.mode !== 'configuration' && isReplay(screen);
    if (restore) this.#stage = { is: 'awaited', restore, isQuickReplay, left: screen.disconnected ?? [] };
    restore?.start();
    this.connect();
    publish('hashDataParsed', true);
    publish('changeSideBar', screen.mode === 'search' ? 'cameras' : screen.sidebar);
    if (isQuickReplay) clearReplayWindow(true);
    this.#review();
  }

  #review(changed?: SystemRecord): void {
    if (this.#stage.is === 'postponed' && this.#stage.screen.mode === this.#info.mode) {
      this.#restoreScreen(this.#stage.screen);
      return;
    }
    const shown = this.#shown;
    if (!shown) return;
    if (!state.modes.isStandIn) shown.restore.review?.(changed);
    this.#onChange();
    if (shown.is === 'awaited') this.#decide(shown);
  }

  /** Has the screen shown, the list of systems stand in for it, or another mode chosen. */
  #decide(shown: Brought): void {
    const { restore, isQuickReplay } = shown;
    const { isStandIn } = state.modes;
    const isAllowed = isModeAllowed(restore.mode);
    if (isAllowed) this.#stage = { ...shown, is: 'settled' };
    if (isAllowed || restore.isWaiting || restore.isGranted) {
      if (!isStandIn) return;
      publish('modeChange', restore.mode);
      if (isQuickReplay) clearReplayWindow(true);
    } else if (state.WSConnecting) {
      return; // the systems have yet to have their chance to allow it
    } else if (!restore.awaited.includes(undefined)) {
      this.#giveUp(shown);
    } else if (!isStandIn) {
      standIn();
      if (isQuickReplay) clearReplayWindow(false);
    }
  }

  #giveUp({ restore, isQuickReplay }: Brought): void {
    this.#stage = { is: 'idle' };
    restore.end();
    if (isQuickReplay) clearReplayWindow(false);
    publish('hashDataParsed', false); // another mode is chosen, as without an address
  }
}

function createRestore(screen: Screen): Restore | undefined {
  if (screen.mode === 'live') return new LiveRestore(screen);
  return screen.mode === 'search' ? new SearchRestore(screen) : undefined;
}

const isReplay = ({ isQuickReplay, items }: LiveScreen | SearchScreen): boolean =>
  isQuickReplay === true && items.some(({ kind }) => kind === panelItem.camera);
