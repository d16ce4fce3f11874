import type { Camera } from '../../api-v2';
import { generateStreamId } from '../../api-v2/util/streamId';
import { publish } from '../core/bus';
import { makePanel } from '../items/makePanel';

type Size = { height: number; width: number };

/** Shows one camera at a time on an administration page, without steering and without a menu. */
export class PreviewPanel {
  readonly #place: HTMLElement;
  readonly #keyOf: (camera: Camera) => string;
  #shown: { camera: Camera; node: HTMLElement; ending: AbortController } | undefined;

  /** @param keyOf names the panel that shows a camera, like no other panel of the page */
  constructor(place: HTMLElement, keyOf: (camera: Camera) => string) {
    this.#place = place;
    this.#keyOf = keyOf;
  }

  get camera(): Camera | undefined {
    return this.#shown?.camera;
  }

  /** The index of the panel in messages, while there is one. */
  get key(): string | undefined {
    return this.#shown && this.#keyOf(this.#shown.camera);
  }

  show(camera: Camera, size: Size): void {
    if (this.#shown?.camera === camera) {
      this.resize(size);
      return;
    }
    this.end();
    const node = document.createElement('div');
    const ending = new AbortController();
    this.#place.append(node);
    this.#shown = { camera, node, ending };
    const index = this.#keyOf(camera);
    makePanel({ node, index, streamId: generateStreamId(), signal: ending.signal });
    this.resize(size);
    publish('attachItemPanel', index, camera);
  }

  resize({ height, width }: Size): void {
    if (this.key) publish('showPanel', this.key, height, width, 0, 0);
  }

  end(): void {
    if (!this.#shown) return;
    const { node, ending } = this.#shown;
    if (this.key) publish('detachItemPanel', this.key);
    this.#shown = undefined;
    ending.abort();
    node.remove();
  }
}
