/*
 * Builds the elements of one panel and lets bus messages that carry its index place it, hide it,
 * fill it and empty it. An attached item goes through chooseItem, whose result draws into the
 * panel's one canvas; the panel then passes position, rest, stop and resume on to it. The private
 * methods share that result, the last place and the last status, so #attach runs #detach before it
 * takes a new item, and the accessible name is written again after both.
 */
import { watchLoss } from '@brinmoor/renderer/watchLoss';
import { StatusCameraItem, StatusMapItem } from '../../api-v2/server/statusRecords';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import type { Search } from '../../api-v2/video/Search';
import { ThumbnailSearchInfo } from '../../api-v2/video/ThumbnailSearchInfo';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { tellOutside } from '../core/outside';
import type { Dimensions, PanelItem } from '../core/records';
import { mode, searchMode } from '../core/types';
import { followNames } from '../items/followNames';
import { state } from '../state/state';
import { chooseItem } from './chooseItem';
import { describePanel } from './describePanel';
import { handlePanel } from './handlePanel';
import { MapVisits } from './MapVisits';
import { createNoVideoNotice } from './noVideoNotice';
import { emptyText } from './osd/emptyText';
import { PanelOsd } from './osd/PanelOsd';
import { PanelFrames } from './PanelFrames';
import type { ShownItem } from './ShownItem';
import { PanelPtz } from './steering/PanelPtz';
import { ThumbnailControlBar } from './ThumbnailControlBar';

export type PanelConfig = {
  node: HTMLElement;
  /**
   * A string makes the panel a preview: it gets no PTZ steering, no thumbnail bar and no
   * handlePanel, and configuration mode doesn't stop it.
   */
  index: PanelIndex;
  /** Names the panel in requests for frames. */
  streamId: string;
  /** Takes the panel away. Those of the layout stay as long as the page. */
  signal?: AbortSignal;
};

/**
 * Holds until a status arrives, and again after each detach, so that the next item doesn't inherit
 * motion or loss from the one before.
 */
const calm = { motion: false, loss: false };

/** One panel: a place for one item at a time. Messages with its index show it, hide it and fill it. */
export class Panel {
  readonly #config: PanelConfig;
  readonly #canvas = document.createElement('canvas');
  readonly #frames: PanelFrames;
  readonly #visits: MapVisits;
  /**
   * Undefined while the panel is empty. Methods called on it with ?.() are ones that some kinds of
   * item lack.
   */
  #shown: ShownItem | undefined;
  /** How the item is, as far as its system has told. */
  #status: { readonly motion: boolean; readonly loss: boolean } = calm;
  /** What the panel held last, however long ago. */
  #previous: PanelItem | null = null;
  /**
   * Kept also while the panel is empty, because #attach needs it to draw a new item in the right
   * size without waiting for another showPanel.
   */
  #place: Dimensions = { height: 0, width: 0, top: 0, left: 0 };
  /** Seconds between two frames of the thumbnail search, while there is one. */
  #interval: number | undefined;

  constructor(config: PanelConfig) {
    this.#config = config;
    const { node, index, signal } = config;
    // Puts the canvas into the node before PanelFrames can hear a message: frames are inserted
    // after the canvas, which works only once it has a parent.
    this.#build();
    this.#frames = new PanelFrames(this.#canvas, index, signal);
    this.#visits = new MapVisits(index, signal);
    this.#handleMessages();
    this.#followPage();
    // A function and not the value, as #shown is replaced with each attach and detach.
    const getShown = () => this.#shown;
    if (!this.#isPreview)
      handlePanel({ node, index, signal, canvas: this.#canvas, visits: this.#visits, getShown });
    signal?.addEventListener('abort', () => this.#shown?.uninitialize());
    // Comes last, so that a listener that answers at once with showPanel or attachItemPanel finds
    // the panel subscribed.
    publish('panelAdded', { panelId: index }, config);
  }

  get #item(): PanelItem | undefined {
    return this.#shown?.item();
  }

  /** A preview on an administration page only shows its camera. */
  get #isPreview(): boolean {
    return typeof this.#config.index === 'string';
  }

  #build(): void {
    const { node, index, signal } = this.#config;
    node.classList.add('VideoPanel');
    node.dataset.panelId = `${index}`;
    node.tabIndex = 0;
    node.role = 'group';
    this.#name();
    const container = document.createElement('div');
    container.className = 'imgContainer';
    container.append(this.#canvas);
    const overlay = document.createElement('div');
    overlay.className = 'panel-overlay';
    node.append(container, overlay);
    tellOutside(({ Component }) => Component.initializePanelOverlay(overlay, index));
    new PanelOsd({ node, panelIndex: index, signal });
    if (this.#isPreview) return;
    const findPicture = () => this.#shown?.picture?.();
    new PanelPtz({ panelNode: node, panelId: index, findPicture, signal });
    new ThumbnailControlBar({ panelNode: node, panelId: index, signal });
  }

  /**
   * Has to run after each change of item, status or name, since nothing else updates the label.
   * Panel 0 with a camera called Reception that has lost its video reads "Panel 1, Reception,
   * Video Loss".
   */
  #name(): void {
    const { node, index } = this.#config;
    node.ariaLabel = describePanel(index, this.#item, this.#status);
  }

  /**
   * Each panel hears these messages for all panels; the comparison with its own index picks out
   * those that are meant for it.
   */
  #handleMessages(): void {
    const { index, signal } = this.#config;
    subscribe('showPanel', (panel, ...place) => panel === index && this.#show(...place), signal);
    subscribe('hidePanel', (panel) => panel === index && this.#hide(), signal);
    subscribe(
      'attachItemPanel',
      (panel, item, isForced, search) => {
        if (panel !== index) return;
        // The value -1 stands for an empty panel.
        if (item === -1) this.#detach();
        else this.#attach(item, isForced, search);
      },
      signal,
    );
    subscribe('detachItemPanel', (panel) => panel === index && this.#detach(), signal);
    subscribe(
      'attachGroupItemPanel',
      (panel, camera, group) => {
        if (panel !== index) return;
        const previous = this.#previous;
        this.#attach(camera);
        publish('panelAttachedGroupItem', index, camera, previous, group);
      },
      signal,
    );
    subscribe('displayNoVideo', (panel) => panel === index && this.#showNoVideo(), signal);
    subscribe(
      'panelItemStatusUpdate',
      (status, panel) => {
        // The instance must be the very object that the panel holds, so a late status of an item
        // that has just been replaced changes nothing.
        const isKind = status instanceof StatusCameraItem || status instanceof StatusMapItem;
        if (panel !== index || !isKind || status.instance !== this.#item) return;
        this.#status = status;
        this.#name();
      },
      signal,
    );
    followNames(() => this.#name(), signal);
  }

  /** Nothing is asked for while nobody can see it. */
  #followPage(): void {
    const { signal } = this.#config;
    // Remembering the last state makes stop and resume alternate. In an ordinary panel, hiding the
    // page and then entering configuration mode calls stop once, and resume waits until both are
    // over.
    let wasSeen = this.#isSeen;
    const follow = () => {
      if (this.#isSeen === wasSeen) return;
      wasSeen = !wasSeen;
      if (wasSeen) this.#shown?.resume?.();
      else this.#shown?.stop?.();
    };
    document.addEventListener('visibilitychange', follow, { signal });
    // Placing the item where it already is makes it draw again. As watchLoss isn't given the
    // signal, its stop function has to be called on abort.
    const stopWatching = watchLoss(this.#canvas, () => this.#placeItem());
    signal?.addEventListener('abort', stopWatching);
    // The handler reads state.modes and not the message, so the state must have the new mode by
    // the time it runs.
    subscribe('modeChange', follow, signal);
    subscribe(
      'thumbnailSearchCreated',
      (_search, _start, _end, interval) => {
        this.#interval = interval;
      },
      signal,
    );
    subscribe(
      'destroyThumbnailSearch',
      () => {
        this.#interval = undefined;
      },
      signal,
    );
  }

  /** The previews of administration pages play in the configuration, where the layout is hidden. */
  get #isSeen(): boolean {
    const isOnPage = this.#isPreview || state.modes.main !== mode.configuration;
    return isOnPage && !document.hidden;
  }

  #show(height: number, width: number, top: number, left: number): void {
    const { node, index } = this.#config;
    // The last pixel is the gap to the next panel.
    this.#place = { height: height - 1, width: width - 1, top, left };
    node.hidden = false;
    // The keys of #place serve as CSS property names. A height of 300 in the message becomes
    // "height: 299px".
    for (const [side, length] of Object.entries(this.#place)) node.style.setProperty(side, `${length}px`);
    // Undoes the rest(true) of #hide, or of an attach to a hidden panel.
    this.#shown?.rest?.(false);
    this.#placeItem();
    if (this.#item) publish('panelShown', index, this.#item);
    else if (state.modes.main === mode.search) this.#explainEmptiness();
  }

  /** Has the item draw what it holds, also where the panel hasn't changed. */
  #placeItem(): void {
    const { height, width, top, left } = this.#place;
    this.#shown?.setPosition(height, width, top, left);
  }

  #explainEmptiness(): void {
    const { index } = this.#config;
    if (state.modes.search === searchMode.timeline) publish('setTextOsd', index, emptyText());
    // Until there are thumbnails, whoever searches them says why the panel is empty.
    else if (this.#interval !== undefined)
      publish('setTextOsd', index, createNoVideoNotice(), 'middle-center');
  }

  #hide(): void {
    const { node, index } = this.#config;
    // Read before the node is hidden, so that a second hidePanel doesn't publish panelHidden
    // again. The item stays attached all the while.
    const wasShown = !node.hidden;
    node.hidden = true;
    this.#shown?.rest?.(true);
    if (wasShown && this.#item) publish('panelHidden', index, this.#item);
  }

  #attach(item: PanelItem, isForced = false, search?: Search): void {
    const isKnown =
      item instanceof Camera || item instanceof RecorderMap || item instanceof ThumbnailSearchInfo;
    if (!isKnown) return;
    const { node, index, streamId } = this.#config;
    // An item that is already here is only drawn again, and listeners hear of neither a detach nor
    // an attach.
    if (item === this.#item && !isForced && !this.#shown?.isOutdated?.()) {
      this.#placeItem();
      return;
    }
    this.#detach();
    // Replaces the text for an empty panel, which #detach has just written.
    publish('setTextOsd', index, '');
    const thumbnailArgs = { searchCreated: this.#interval !== undefined, interval: this.#interval ?? 0 };
    const config = { node, index, streamId, item, canvas: this.#canvas, search, thumbnailArgs };
    this.#shown = chooseItem(config, this.#place);
    // Page and hidePanel handlers act only when something changes, so an item that arrives out of
    // sight has to be stopped or put to rest here. Otherwise it would run until the next change.
    if (!this.#isSeen) this.#shown.stop?.();
    if (node.hidden) this.#shown.rest?.(true);
    this.#placeItem();
    this.#name();
    publish('panelAttachedItem', index, item, this.#previous);
    tellOutside(({ Actions }) => Actions.PanelActions.itemAttached({ panelId: index, item }));
  }

  #detach(): void {
    const { index } = this.#config;
    // Read first, because #item is gone once #shown is cleared. It is null where the panel was
    // empty already.
    const item = this.#item ?? null;
    this.#frames.clear();
    publish('setTextOsd', index, emptyText());
    this.#shown?.uninitialize();
    this.#shown = undefined;
    this.#status = calm;
    this.#visits.forgetPart();
    this.#name();
    // A second detach in a row has no item and keeps the older one: after A is detached twice,
    // #previous is still A.
    this.#previous = item ?? this.#previous;
    publish('panelDetachedItem', index, item);
    tellOutside(({ Actions }) => Actions.PanelActions.itemDetached(index));
  }

  #showNoVideo(): void {
    if (this.#shown?.showNothing) this.#shown.showNothing();
    else publish('setTextOsd', this.#config.index, createNoVideoNotice(), 'middle-center');
  }
}
