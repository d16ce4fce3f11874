import { formatString } from '@brinmoor/localization/formatString';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { tellOutside } from '../core/outside';
import type { Dimensions, PanelItem } from '../core/records';
import { _ } from '../core/texts';
import type { Cargo } from '../kit/drag/Cargo';
import { makeDropTarget } from '../kit/drag/dropTargets';
import { makeDragSource } from '../kit/drag/makeDragSource';
import { recognizeGestures } from '../kit/pointer/recognizeGestures';
import { chooseItem } from './chooseItem';
import { emptyText } from './osd/emptyText';
import { PanelOsd } from './osd/PanelOsd';
import type { ShownItem } from './ShownItem';
import { PanelPtz } from './steering/PanelPtz';
import { ThumbnailControlBar } from './ThumbnailControlBar';

export type PanelConfig = {
  node: HTMLElement;
  index: PanelIndex;
  /** Names the panel in requests for frames. */
  streamId: string;
  /** Takes the panel away. Those of the layout stay as long as the page. */
  signal?: AbortSignal;
};

/** One panel: a place for one item at a time. Messages with its index show it, hide it and fill it. */
export class Panel {
  readonly #config: PanelConfig;
  readonly #canvas = document.createElement('canvas');
  #shown: ShownItem | undefined;
  /** What the panel held last, however long ago. */
  #previous: PanelItem | null = null;
  #place: Dimensions = { height: 0, width: 0, top: 0, left: 0 };

  constructor(config: PanelConfig) {
    this.#config = config;
    this.#build();
    this.#handleMessages();
    this.#followUser();
  }

  get #item(): PanelItem | undefined {
    return this.#shown?.item();
  }

  #build(): void {
    const { node, index, signal } = this.#config;
    node.classList.add('VideoPanel');
    node.dataset.panelId = `${index}`;
    node.tabIndex = 0;
    node.role = 'group';
    node.ariaLabel = formatString(_('Panel {0}'), [Number(index) + 1]);
    const container = document.createElement('div');
    container.className = 'imgContainer';
    container.append(this.#canvas);
    const overlay = document.createElement('div');
    overlay.className = 'panel-overlay';
    node.append(container, overlay);
    tellOutside(({ Component }) => Component.initializePanelOverlay(overlay, index));
    new PanelOsd({ node, panelIndex: index, signal });
    new PanelPtz({ panelNode: node, panelId: index, signal });
    new ThumbnailControlBar({ panelNode: node, panelId: index, signal });
    publish('panelAdded', { panelId: index }, this.#config);
  }

  #handleMessages(): void {
    const { index, signal } = this.#config;
    subscribe('showPanel', (panel, ...place) => panel === index && this.#show(...place), signal);
    subscribe('hidePanel', (panel) => panel === index && this.#hide(), signal);
    subscribe(
      'attachItemPanel',
      (panel, item, isForced) => {
        if (panel !== index) return;
        if (item === -1) this.#detach();
        else this.#attach(item, isForced);
      },
      signal,
    );
    subscribe('detachItemPanel', (panel) => panel === index && this.#detach(), signal);
  }

  #show(height: number, width: number, top: number, left: number): void {
    const { node, index } = this.#config;
    // The last pixel is the gap to the next panel.
    this.#place = { height: height - 1, width: width - 1, top, left };
    node.hidden = false;
    for (const [side, length] of Object.entries(this.#place)) node.style.setProperty(side, `${length}px`);
    this.#shown?.setPosition(height - 1, width - 1, top, left);
    if (this.#item) publish('panelShown', index, this.#item);
  }

  #hide(): void {
    const { node, index } = this.#config;
    const wasShown = !node.hidden;
    node.hidden = true;
    if (wasShown && this.#item) publish('panelHidden', index, this.#item);
  }

  #attach(item: PanelItem, isForced = false): void {
    const { node, index, streamId } = this.#config;
    const { height, width, top, left } = this.#place;
    if (item !== this.#item || isForced) {
      this.#detach();
      publish('setTextOsd', index, '');
      this.#shown = chooseItem({ node, index, streamId, item, canvas: this.#canvas });
      this.#shown.setPosition(height, width, top, left);
      publish('panelAttachedItem', index, item, this.#previous);
      tellOutside(({ Actions }) => Actions.PanelActions.itemAttached({ panelId: index, item }));
    } else this.#shown?.setPosition(height, width, top, left);
  }

  #detach(): void {
    const { index } = this.#config;
    const item = this.#item ?? null;
    publish('setTextOsd', index, emptyText());
    this.#shown?.uninitialize();
    this.#shown = undefined;
    this.#previous = item ?? this.#previous;
    publish('panelDetachedItem', index, item);
    tellOutside(({ Actions }) => Actions.PanelActions.itemDetached(index));
  }

  #followUser(): void {
    const { node, index, signal } = this.#config;
    const zoom = () => this.#item && publish('zoomPanel', index);
    recognizeGestures(node, signal);
    node.addEventListener('doubletap', zoom, { signal });
    node.addEventListener('keydown', ({ key, target }) => key === 'Enter' && target === node && zoom(), {
      signal,
    });
    makeDragSource(
      node,
      () => this.#item && { element: node, cargo: { kind: 'panel', from: index, item: this.#item } },
      { signal },
    );
    const accepts = (cargo: Cargo) =>
      cargo.kind === 'camera' || cargo.kind === 'map' || (cargo.kind === 'panel' && cargo.from !== index);
    makeDropTarget(node, { accepts, onDrop: (cargo) => this.#take(cargo) }, signal);
  }

  #take(cargo: Cargo): void {
    const { index } = this.#config;
    if (cargo.kind === 'camera') publish('attachItemPanel', index, cargo.camera);
    else if (cargo.kind === 'map') publish('attachItemPanel', index, cargo.map);
    else if (cargo.kind === 'panel') publish('swapPanelItems', index, this.#item, cargo.from, cargo.item);
  }
}
