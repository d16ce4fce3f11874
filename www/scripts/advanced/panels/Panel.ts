import { formatString } from '@brinmoor/localization/formatString';
import { html, nothing, render } from 'lit-html';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { tellOutside } from '../core/outside';
import type { Dimensions, PanelItem } from '../core/records';
import { _ } from '../core/texts';
import { mode, searchMode } from '../core/types';
import type { Cargo } from '../kit/drag/Cargo';
import { makeDropTarget } from '../kit/drag/dropTargets';
import { glyph } from '../kit/glyph';
import { state } from '../state/state';

/** One panel. It shows the name of its item, or whatever text it is given. */
export class Panel {
  readonly #node: HTMLElement;
  readonly #index: PanelIndex;
  #item: PanelItem | undefined;
  #previous: PanelItem | undefined;
  /** Whether it says only that it is empty, in words that depend on the mode. */
  #isPlain = true;

  constructor({ node, index }: { node: HTMLElement; index: PanelIndex }) {
    this.#node = node;
    this.#index = index;
    node.classList.add('VideoPanel');
    node.dataset.panelId = `${index}`;
    node.tabIndex = 0;
    node.role = 'group';
    node.ariaLabel = formatString(_('Panel {0}'), [Number(index) + 1]);
    subscribe('attachItemPanel', (panel, item, isForced) => {
      if (panel === index) item === -1 ? this.#detach() : this.#attach(item, isForced);
    });
    subscribe('detachItemPanel', (panel) => panel === index && this.#detach());
    subscribe('setTextOsd', (panel, content) => panel === index && this.#tell(content));
    makeDropTarget(node, {
      accepts: (cargo) => this.#accepts(cargo),
      onDrop: (cargo) => this.#take(cargo),
    });
    this.#tell(emptyText());
  }

  get item(): PanelItem | undefined {
    return this.#item;
  }

  /** Shows the panel at a place, or hides it. It keeps its item in any case. */
  place(place: Dimensions | undefined): void {
    this.#node.hidden = !place;
    if (this.#isPlain) this.#tell(emptyText());
    if (!place) return;
    const { height, width, top, left } = place;
    // The last pixel is the gap to the next panel.
    Object.assign(this.#node.style, {
      height: `${height - 1}px`,
      width: `${width - 1}px`,
      top: `${top}px`,
      left: `${left}px`,
    });
  }

  /** Takes back the text that the panel was given. */
  clearText(): void {
    this.#tell('');
  }

  #attach(item: PanelItem, isForced = false): void {
    if (item === this.#item && !isForced) return;
    this.#detach();
    this.#item = item;
    publish('setTextOsd', this.#index, '');
    publish('panelAttachedItem', this.#index, item, this.#previous ?? null);
    tellOutside(({ Actions }) => Actions.PanelActions.itemAttached({ panelId: this.#index, item }));
  }

  #detach(): void {
    const item = this.#item;
    this.#item = undefined;
    this.#previous = item ?? this.#previous;
    publish('setTextOsd', this.#index, emptyText());
    publish('panelDetachedItem', this.#index, item ?? null);
    tellOutside(({ Actions }) => Actions.PanelActions.itemDetached(this.#index));
  }

  #accepts(cargo: Cargo): boolean {
    return (
      cargo.kind === 'camera' ||
      cargo.kind === 'map' ||
      (cargo.kind === 'panel' && cargo.from !== this.#index)
    );
  }

  #take(cargo: Cargo): void {
    if (cargo.kind === 'camera') publish('attachItemPanel', this.#index, cargo.camera);
    else if (cargo.kind === 'map') publish('attachItemPanel', this.#index, cargo.map);
    else if (cargo.kind === 'panel')
      publish('swapPanelItems', this.#index, this.#item, cargo.from, cargo.item);
  }

  /** Without a text the panel says what it shows, or that it is empty. */
  #tell(given: string | HTMLElement): void {
    const text = given || (this.#item ? '' : emptyText());
    this.#isPlain = text === emptyText();
    const content = text || nameOf(this.#item);
    const picture = typeof content === 'string' ? glyph('videocam') : nothing;
    const look = text ? 'panelText' : 'panelText itemName';
    render(content ? html`<div class=${look}>${picture}<span>${content}</span></div>` : nothing, this.#node);
  }
}

const nameOf = (item: PanelItem | undefined): string => (item && 'name' in item ? `${item.name}` : '');

const emptyText = (): string =>
  state.modes.main === mode.search && state.modes.search === searchMode.timeline
    ? _('No Camera')
    : _('drag camera here');
