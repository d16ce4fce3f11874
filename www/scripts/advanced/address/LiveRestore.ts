import { Repetition } from '@brinmoor/chain';
import type { Camera } from '../../api-v2/video/Camera';
import type { Layout } from '../../api-v2/video/Layout';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import type { SystemRecord } from '../core/records';
import { mode, panelItem } from '../core/types';
import { getSystem } from '../state/queries';
import { state } from '../state/state';
import { connectSystem, progressOf } from '../systems/connectSystem';
import { serviceLinks } from '../systems/serviceLinks';
import { listsOf } from '../systems/systemLists';
import { OwnWork } from './OwnWork';
import { PanelNotices } from './PanelNotices';
import type { Restore } from './Restore';
import type { LiveScreen, PanelEntry, Screen } from './Screen';
import type { ServiceLists } from './ServiceLists';
import { WaitingView } from './WaitingView';

const isLoaded = (system: SystemRecord): boolean => progressOf(system) === 'loaded';

/** Fills the panels of live mode. Whatever the user does there meanwhile wins. */
export class LiveRestore implements Restore {
  readonly mode = mode.live;
  readonly #screen: LiveScreen;
  /** What still waits, by panel. */
  readonly #items: Map<number, PanelEntry>;
  #audioInput: LiveScreen['audioInput'];
  readonly #view: WaitingView;
  readonly #notices = new PanelNotices();
  readonly #own = new OwnWork();
  readonly #ending = new AbortController();
  readonly #connected = new Set<SystemRecord>();
  /** What is gone may come back, and its place is the user's. */
  readonly #lookout = new Repetition({
    owner: '',
    getState: () => (this.#listMissing().length > 0 ? 'missed' : 'known'),
    ask: () => {
      for (const link of new Set(this.#listMissing())) void link?.join();
      this.#lookout.follow();
    },
  });

  /** @param panels how many there are where the screen brings no layout */
  constructor(
    screen: LiveScreen,
    private readonly lists: ServiceLists,
    panels: number,
  ) {
    const { layout, items, audioInput } = screen;
    const isListed = ({ systemId }: { systemId: string }) => getSystem(systemId) !== undefined;
    const isThere = ({ panel }: PanelEntry) => panel < (layout?.length ?? panels);
    this.#screen = screen;
    this.#items = new Map(items.filter(isThere).map((entry) => [entry.panel, entry]));
    this.#audioInput = audioInput && isListed(audioInput) ? audioInput : undefined;
    this.#view = new WaitingView(screen, lists, this.#notices);
  }

  get isWaiting(): boolean {
    const isComing = (entry: PanelEntry) => {
      const system = getSystem(entry.systemId);
      return system && !(this.#find(entry, system) === 'missing' && system.server.isLoggedIn());
    };
    return [...this.#items.values()].some(isComing) || this.#view.isWaiting;
  }

  start(): void {
    const { layout } = this.#screen;
    this.#own.do(() => {
      if (!layout) return;
      publish('changePanelLayout', layout);
      for (let panel = 0; panel < layout.length; panel++) publish('detachItemPanel', panel);
    });
    this.#followUser();
    this.connect();
    this.review();
  }

  connect(): void {
    const { items, audioInput, view } = this.#screen;
    const named = [...items, ...(audioInput ? [audioInput] : [])].map(({ systemId }) => systemId);
    // The latest question for a password is on top, and so the first panel's system is asked about first.
    for (const id of [...new Set([...named, ...(view?.systemIds ?? [])])].reverse()) {
      const system = getSystem(id);
      if (!system || this.#connected.has(system)) continue;
      this.#connected.add(system);
      if (!isLoaded(system)) connectSystem(system);
    }
  }

  review(changed?: SystemRecord): void {
    if (this.#ending.signal.aborted) return;
    this.#own.do(() => {
      for (const entry of [...this.#items.values()]) {
        const system = getSystem(entry.systemId);
        if (system && (!changed || changed === system)) this.#fill(entry, system);
      }
      this.#attachAudioInput();
      this.#view.proceed();
    });
    this.#lookout.follow();
  }

  complete(shown: Screen): Screen {
    if (shown.mode !== 'live') return shown;
    const items = [...shown.items.filter(({ panel }) => !this.#items.has(panel)), ...this.#items.values()];
    return this.#view.complete({
      ...shown,
      items: items.sort((one, other) => one.panel - other.panel),
      audioInput: this.#audioInput ?? shown.audioInput,
    });
  }

  end(): void {
    this.#ending.abort();
    this.#giveUpItems();
    this.#audioInput = undefined;
    this.#view.forget();
    this.#lookout.stop();
  }

  #fill(entry: PanelEntry, system: SystemRecord): void {
    const { panel } = entry;
    const item = this.#find(entry, system);
    if (item === undefined) {
      this.#notices.showProgress(panel, system);
      return;
    }
    if (item === 'missing') {
      this.#notices.showMissing(panel, system);
      return;
    }
    this.#items.delete(panel);
    this.#notices.clear((shown) => shown === panel);
    publish('attachItemPanel', panel, item);
  }

  /** Gives nothing while the item is on its way. */
  #find({ kind, itemId }: PanelEntry, system: SystemRecord): Camera | RecorderMap | 'missing' | undefined {
    if (!isLoaded(system)) return undefined;
    if (kind === panelItem.camera) {
      const camera = system.cameras.find(({ id }) => `${id}` === `${itemId}`);
      return camera ?? (listsOf(system).cameras.isDoubted() ? undefined : 'missing');
    }
    return this.lists.findMap(system, itemId) ?? (this.lists.hasAllMapsOf(system) ? 'missing' : undefined);
  }

  /** The links that may bring what is gone. */
  #listMissing() {
    const ofItems = [...this.#items.values()].flatMap((entry) => {
      const system = getSystem(entry.systemId);
      if (!system) return [serviceLinks.systems];
      if (this.#find(entry, system) !== 'missing') return [];
      return [entry.kind === panelItem.camera ? listsOf(system).cameras : serviceLinks.maps];
    });
    return this.#view.isMissing ? [...ofItems, serviceLinks.views] : ofItems;
  }

  /** Microphones come some time after the cameras, if at all. */
  #attachAudioInput(): void {
    const wanted = this.#audioInput;
    const inputs = wanted && getSystem(wanted.systemId)?.audio;
    if (!inputs?.length) return;
    this.#audioInput = undefined;
    const input = inputs.find(({ id }) => `${id}` === `${wanted?.itemId}`);
    if (input) publish('attachAudioInput', input);
  }

  #followUser(): void {
    const { signal } = this.#ending;
    /** In other modes, the panels tell of what is shown there. */
    const byUser = <Args extends readonly unknown[]>(handler: (...args: Args) => void) =>
      this.#own.byOthers((...args: Args) => {
        if (state.modes.main === this.mode) handler(...args);
      });
    const onAttached = byUser((panel: PanelIndex) => {
      if (typeof panel !== 'number') return;
      this.#items.delete(panel);
      this.#view.forget();
    });
    const onLayout = byUser((layout: Layout) => {
      if (layout !== this.#screen.layout) this.#view.forget();
      const isGone = (panel: number) => panel >= layout.length;
      for (const panel of [...this.#items.keys()].filter(isGone)) this.#items.delete(panel);
      this.#notices.clear(isGone);
    });
    const onZoomed = byUser(() => this.#view.forget());
    const onSound = byUser(() => {
      this.#audioInput = undefined;
    });
    subscribe('panelAttachedItem', onAttached, signal);
    subscribe('panelLayoutChanged', onLayout, signal);
    subscribe('panelZoomed', onZoomed, signal);
    subscribe('viewSet', () => this.#onView(), signal);
    subscribe('attachAudioInput', onSound, signal);
    subscribe('detachAudioInput', onSound, signal);
  }

  /** A view decides on all panels, whoever has chosen it. */
  #onView(): void {
    this.#giveUpItems();
    this.#view.onSet();
  }

  #giveUpItems(): void {
    this.#notices.clear();
    this.#items.clear();
  }
}
