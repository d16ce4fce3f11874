import { Camera } from '../../../api-v2/video/Camera';
import type { Layout } from '../../../api-v2/video/Layout';
import { View } from '../../../api-v2/video/View';
import type { ViewSlotItem } from '../../../api-v2/video/viewItems';
import { publish, subscribe } from '../../core/bus';
import type { MessageArguments, PanelIndex } from '../../core/messages';
import { OwnWork } from '../../core/OwnWork';
import { mode } from '../../core/types';
import { viewKeyOf } from '../../core/viewKeyOf';
import { getSystem } from '../../state/queries';
import { type AwaitedItem, state } from '../../state/state';
import { followProgress, progressOf } from '../../systems/connectSystem';
import { hasListed } from '../../systems/sharedLists';
import { showDigitalView } from '../digitalViews';
import { isListed } from '../isListed';
import { watchLive } from '../watchLive';
import { findWanted } from './findWanted';
import { isSameLayout, layoutOf } from './layoutOf';
import { PanelNotices } from './PanelNotices';
import { findListed, findNamed, isSameContent, listPanels, listRemoved } from './storedViews';

const { awaited, currentPanelItems } = state;

/**
 * What the user wants to see of live video: a stored view, or what an address names. It is on the panels at once as far as it is
 * there, and is completed as systems come. Only what the user does in live mode ends it, in each panel by itself.
 */
class LiveWish {
  /** The stored view that the panels have their items from, also after the user has changed some of them. */
  #source: View | undefined;
  /** What was asked for in another mode, where the panels and the sound aren't those of live video. */
  #postponed: (() => void) | undefined;
  /** What the user's last change of a panel has taken the place of. */
  #replaced: { readonly panel: number; readonly item: ViewSlotItem } | undefined;
  readonly #own = new OwnWork();
  readonly #isLive = watchLive();
  readonly #notices = new PanelNotices();

  constructor() {
    followProgress(() => this.#proceed());
    for (const name of [
      'serverListRetrieved',
      'serverCamerasUpdated',
      'serverAudioInputsLoaded',
      'serverMapsLoaded',
      'serversViewsLoaded',
    ] as const) {
      subscribe(name, () => this.#proceed());
    }
    subscribe('modeChange', (changed) => {
      if (changed !== mode.live) return;
      this.#notices.clear(); // a search may have had the panels say something else
      this.#proceed();
    });
    subscribe('viewSet', (view) => {
      this.#source = view;
    });
    subscribe('serverLoggedOut', ({ server }) => this.#leave(server.id));
    this.#followUser();
  }

  /**
   * Puts a view on the panels. One that isn't listed, such as that of an address, becomes the stored one of its name as soon as
   * that is.
   */
  show(wanted: View | string, zoomedPanel?: number): void {
    if (!this.#isLive()) {
      this.#postponed = () => this.show(wanted, zoomedPanel);
      return;
    }
    const asked = typeof wanted === 'string' ? new View(wanted) : wanted;
    const listed = findListed(asked);
    const layout = listed ? layoutOf(listed) : asked.layoutInfo;
    Object.assign(awaited, { view: listed || !asked.name ? undefined : asked, zoomedPanel });
    this.#own.do(() => {
      if (layout) this.#layOut(layout);
      if (listed) publish('viewSet', listed);
      this.#await(listed ?? asked);
    });
    this.#proceed();
  }

  /** Has one more panel wait, for what it has had before. */
  resume(panel: number, item: AwaitedItem): void {
    awaited.items.set(panel, item);
    this.#proceed();
  }

  /** Gives up all that still waits. */
  end(): void {
    this.#giveUp();
    this.#postponed = undefined;
    Object.assign(awaited, { audioInput: undefined, view: undefined, zoomedPanel: undefined });
  }

  #layOut(layout: Layout): void {
    this.#giveUp();
    this.#source = undefined;
    awaited.audioInput = undefined;
    publish('changePanelLayout', layout);
    for (let panel = 0; panel < layout.length; panel++) publish('detachItemPanel', panel);
    publish('detachAudioInput');
  }

  /** @param isMeant whether a panel is to show what the view has there; all of them unless told otherwise */
  #await(view: View, isMeant: (panel: number) => boolean = () => true): void {
    for (const item of listPanels(view)) if (isMeant(item.slotIndex)) awaited.items.set(item.slotIndex, item);
    if (view.audioInput?.server && !state.audioInput) awaited.audioInput = view.audioInput;
  }

  #giveUp(isMeant: (panel: number) => boolean = () => true): void {
    for (const panel of [...awaited.items.keys()].filter(isMeant)) awaited.items.delete(panel);
    this.#notices.clear((panel) => !awaited.items.has(panel));
  }

  /** Brings what has come meanwhile. */
  #proceed(): void {
    if (!this.#isLive()) return;
    const postponed = this.#postponed;
    this.#postponed = undefined;
    postponed?.();
    this.#followList();
    this.#own.do(() => {
      this.#replaceGone();
      for (const [panel, item] of [...awaited.items]) this.#fill(panel, item);
      this.#attachSound();
      this.#zoom();
    });
    this.#explainName();
  }

  /** A view may be listed only now, or with more of its systems than before, or as somebody has changed it. */
  #followList(): void {
    const { view: named } = awaited;
    const before = named ?? state.shownView;
    const listed = before && (named ? findNamed : findListed)(before);
    if (!listed || listed === 'several') return;
    if (!named && isSameContent(before, listed) && viewKeyOf(before) === viewKeyOf(listed)) return;
    const { layout, zoomedPanel, items } = currentPanelItems;
    if (named && !(named.layoutInfo && isSameLayout(layout, layoutOf(listed)))) {
      this.show(listed, awaited.zoomedPanel ?? zoomedPanel);
      return;
    }
    awaited.view = undefined;
    this.#own.do(() => {
      publish('viewSet', listed);
      for (const panel of listRemoved(before, listed)) {
        this.#giveUp((waiting) => waiting === panel);
        if (named) publish('detachItemPanel', panel);
      }
      // What somebody changes elsewhere takes no picture from the user that they are looking at.
      this.#await(listed, (panel) => named !== undefined || items[panel] === -1);
    });
  }

  /** Where a camera is gone, and somebody has put another one into its place in the view, that takes its panel. */
  #replaceGone(): void {
    const { shownView } = state;
    if (!shownView) return;
    for (const item of listPanels(shownView)) {
      const shown = currentPanelItems.items[item.slotIndex];
      const system = getSystem(item.serverId);
      const isGone = shown instanceof Camera && !isListed(shown);
      if (isGone && system && findWanted(item, system) instanceof Camera)
        awaited.items.set(item.slotIndex, item);
    }
  }

  #fill(panel: number, item: AwaitedItem): void {
    const { slotIndex, serverId, digitalPtzType: kind } = item;
    const system = getSystem(serverId);
    const found = system && findWanted(item, system);
    if (!found) {
      this.#notices.showProgress(panel, system);
    } else if (found === 'missing') {
      this.#notices.showMissing(panel, system);
    } else {
      this.#giveUp((waiting) => waiting === panel);
      if (found instanceof Camera && kind && found.digitalPtzTypes.includes(kind)) {
        const start = item.start ?? (this.#source && { view: this.#source, slotIndex });
        void showDigitalView({ panel, camera: found, kind, start });
      } else publish('attachItemPanel', panel, found);
    }
  }

  #attachSound(): void {
    const { id, server } = awaited.audioInput ?? {};
    const input = getSystem(server ?? '')?.audio.find((listed) => `${listed.id}` === `${id}`);
    if (!input) return;
    awaited.audioInput = undefined;
    publish('attachAudioInput', input);
  }

  /** The layout of a view would undo the zoom, so that one comes last. */
  #zoom(): void {
    const { view, zoomedPanel } = awaited;
    if (zoomedPanel === undefined || (view && !view.layoutInfo)) return;
    awaited.zoomedPanel = undefined;
    publish('zoomPanel', zoomedPanel);
  }

  /** Where nobody knows more of a view than its name, the first panel says what it waits for. */
  #explainName(): void {
    const { view } = awaited;
    if (!view || listPanels(view).length > 0) return;
    const systems = view.items.flatMap(({ serverId }) => getSystem(serverId) ?? []);
    const coming = systems.find((system) => progressOf(system) !== 'loaded' || !hasListed('views', system));
    // Whoever has no log-in somewhere may see less than others, and is offered one.
    const missing = systems.find(({ server }) => !server.isLoggedIn()) ?? systems[0];
    if (coming || systems.length === 0) this.#notices.showProgress(0, coming);
    else if (findNamed(view)) this.#notices.showSeveral(0, view.name);
    else if (missing) this.#notices.showMissing(0, missing);
  }

  #followUser(): void {
    /** In other modes, the panels tell of what is shown there. */
    const byUser = <Args extends readonly unknown[]>(handler: (...args: Args) => void) =>
      this.#own.byOthers((...args: Args) => {
        if (this.#isLive()) handler(...args);
      });
    const onPanel = byUser((panel: PanelIndex) => {
      if (typeof panel !== 'number') return; // it is one of an administration page
      const item = awaited.items.get(panel);
      this.#replaced = item && { panel, item };
      this.#onChange((waiting) => waiting === panel);
    });
    // By now the two have changed places, and what one of them has waited for goes along.
    const onSwapped = byUser((...[panel, , other]: MessageArguments<'swapPanelItems'>) => {
      const place = this.#replaced?.panel === panel ? other : panel;
      if (!this.#replaced || typeof place !== 'number') return;
      awaited.items.set(place, this.#replaced.item);
      this.#proceed();
    });
    const onSound = byUser(() => {
      awaited.audioInput = undefined;
      this.#onChange();
    });
    subscribe('panelAttachedItem', onPanel);
    // Panels that are drawn anew tell once more that they are empty.
    subscribe('panelDetachedItem', (panel, item) => item && onPanel(panel));
    subscribe('swapPanelItems', onSwapped);
    subscribe(
      'panelLayoutChanged',
      byUser(({ length }: Layout) => this.#onChange((panel) => panel >= length)),
    );
    subscribe('attachAudioInput', onSound);
    subscribe('detachAudioInput', onSound);
  }

  /** What the user has made is no stored view any more. The panels that they have left alone still get what they wait for. */
  #onChange(isMeant: (panel: number) => boolean = () => false): void {
    Object.assign(awaited, { view: undefined, zoomedPanel: undefined });
    this.#giveUp(isMeant);
    if (state.shownView) publish('viewRemoved');
  }

  /** A log-out empties the panels of its system, also while another mode hides them. What was never there may still come. */
  #leave(systemId: string): void {
    const own = this.#source ? listPanels(this.#source).filter(({ serverId }) => serverId === systemId) : [];
    if (own.every(({ slotIndex }) => awaited.items.has(slotIndex))) return;
    this.#giveUp((panel) => awaited.items.get(panel)?.serverId === systemId);
    if (state.shownView) publish('viewRemoved');
  }
}

let wish: LiveWish | undefined;

/** There is one, as there is one wall of live video. */
export function getLiveWish(): LiveWish {
  wish ??= new LiveWish();
  return wish;
}
