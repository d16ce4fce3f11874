import { html, nothing, render } from 'lit-html';
import { subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { glyph } from '../../kit/glyph';
import { emptyText } from './emptyText';

export type PanelOsdConfig = { node: HTMLElement; panelIndex: PanelIndex; signal?: AbortSignal };

/** The texts of one panel. */
export class PanelOsd {
  readonly #bar = document.createElement('div');
  #item: PanelItem | undefined;

  constructor({ node, panelIndex, signal }: PanelOsdConfig) {
    this.#bar.className = 'panelBar';
    node.append(this.#bar);
    const isMine = (panel: PanelIndex) => panel === panelIndex;
    subscribe('setTextOsd', (panel, content) => isMine(panel) && this.#tell(content), signal);
    subscribe(
      'panelAttachedItem',
      (panel, item) => {
        if (!isMine(panel)) return;
        this.#item = item;
        this.#tell('');
      },
      signal,
    );
    subscribe(
      'panelDetachedItem',
      (panel) => {
        if (isMine(panel)) this.#item = undefined;
      },
      signal,
    );
    this.#tell(emptyText());
  }

  /** Without a text the panel says what it shows. */
  #tell(given: string | HTMLElement): void {
    const content = given || nameOf(this.#item);
    const picture = typeof content === 'string' ? glyph('videocam') : nothing;
    const look = given ? 'panelText' : 'panelText itemName';
    render(content ? html`<div class=${look}>${picture}<span>${content}</span></div>` : nothing, this.#bar);
  }
}

const nameOf = (item: PanelItem | undefined): string => (item && 'name' in item ? `${item.name}` : '');
