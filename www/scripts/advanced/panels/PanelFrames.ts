import { subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import type { FrameLayer } from '../core/types';

/** The coloured frames around what a panel shows: one tells how the item is, the other that the drawer steers it. */
export class PanelFrames {
  readonly #canvas: HTMLElement;
  readonly #frames = new Map<FrameLayer, HTMLElement>();

  constructor(canvas: HTMLElement, index: PanelIndex, signal?: AbortSignal) {
    this.#canvas = canvas;
    subscribe(
      'setFrameBorderPanel',
      (panel, color, layer = 'status') => panel === index && this.#show(layer, color),
      signal,
    );
    subscribe(
      'removeFrameBorderPanel',
      (panel, layer = 'status') => panel === index && this.#remove(layer),
      signal,
    );
  }

  /** What was framed has gone. */
  clear(): void {
    for (const layer of this.#frames.keys()) this.#remove(layer);
  }

  #show(layer: FrameLayer, color: string): void {
    let frame = this.#frames.get(layer);
    if (!frame) {
      frame = document.createElement('div');
      frame.className = `frameBorder ${layer}`;
      this.#canvas.after(frame);
      this.#frames.set(layer, frame);
    }
    frame.style.borderColor = color;
  }

  #remove(layer: FrameLayer): void {
    this.#frames.get(layer)?.remove();
    this.#frames.delete(layer);
  }
}
