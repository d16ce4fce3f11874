/*
 * Loads the one picture of a search result and draws it, centred, into the room that the bar
 * leaves. `setPosition` drives it: it redraws what is there, derives an address from the size and
 * the selectors, and starts a load only when that address is new. A selector's value is merely
 * stored, and counts from the next `setPosition` on. Loading and drawing meet in the picture held
 * here, which is drawn again when it arrives, when the size is set and when the bar gets its text.
 */
import { PATIENCE, pauseAfter, readPicture, request, sleep } from '@brinmoor/renderer/parts';
import type { ThumbnailSearchInfo } from '../../../api-v2/video/ThumbnailSearchInfo';
import { publish, subscribe } from '../../core/bus';
import { followSelectors } from '../../core/followSelectors';
import type { SelectorName } from '../../core/messages';
import { fitInto, type Size, trueShape } from '../letterbox';
import type { ShownItem, ShownItemConfig } from '../ShownItem';
import { frameSizeFor } from './frameSizeFor';

/** Shows one frame of a thumbnail search, above the bar with its time and its buttons. */
export class ThumbnailItem implements ShownItem {
  readonly #config: ShownItemConfig<ThumbnailSearchInfo>;
  readonly #context: CanvasRenderingContext2D | null;
  /** What the selectors of the tool bar say; 0 until they have answered. */
  readonly #wish: Record<SelectorName, number> = { quality: 0, size: 0 };
  /** Ends with the item. */
  readonly #life = new AbortController();
  #size: Size = { width: 0, height: 0 };
  /**
   * Owned by this item, which closes it when another replaces it or the item ends.
   */
  #picture: ImageBitmap | undefined;
  /** The address of the picture that is shown or on its way. */
  #address = '';
  /**
   * Ends one load; `#life` doesn't reach it, so `uninitialize` has to abort both.
   */
  #loading: AbortController | undefined;

  constructor(config: ShownItemConfig<ThumbnailSearchInfo>) {
    this.#config = config;
    const { node, index, canvas, thumbnailArgs } = config;
    const { signal } = this.#life;
    this.#context = canvas.getContext('2d', { alpha: false });
    followSelectors((name, value) => {
      this.#wish[name] = value;
    }, signal);
    // The bar comes with its text, perhaps later than the picture.
    subscribe('setThumbnailTimestampOsd', (panel) => panel === index && this.#draw(), signal);
    publish('setTextOsd', index, '');
    const enter = () =>
      thumbnailArgs?.searchCreated && publish('changeTimelineBackground', index, thumbnailArgs.interval);
    node.addEventListener('pointerenter', enter, { signal });
    node.addEventListener('pointerleave', () => publish('removeTimelineBackground'), { signal });
  }

  item(): ThumbnailSearchInfo {
    return this.#config.item;
  }

  setPosition(height: number, width: number, _top: number, _left: number): void {
    this.#size = { width, height };
    this.#draw();
    // A panel without room gets the empty address: that ends a running load and starts none, and
    // any later size loads afresh.
    const address = width > 0 && height > 0 ? this.#findAddress() : '';
    if (address === this.#address) return;
    this.#address = address;
    this.#loading?.abort();
    this.#loading = new AbortController();
    if (address) void this.#load(address, this.#loading.signal);
  }

  uninitialize(): void {
    this.#life.abort();
    this.#loading?.abort();
    this.#picture?.close();
    this.#picture = undefined;
    const { canvas } = this.#config;
    this.#context?.clearRect(0, 0, canvas.width, canvas.height);
  }

  /** The empty text where the camera offers no pictures. */
  #findAddress(): string {
    const { item } = this.#config;
    if (!item.camera) return '';
    const { width, height } = frameSizeFor(item.camera, this.#size, this.#wish.size);
    return item.getThumbnailImageUrl(width, height, this.#wish.quality);
  }

  async #load(address: string, signal: AbortSignal): Promise<void> {
    // Goes on without limit until a picture comes or the signal aborts; the count of failures so
    // far sets the length of the next pause.
    for (let pauses = 0; !signal.aborted; pauses++) {
      const options = { timeout: PATIENCE.silence, signal };
      const picture = await request(address, options, readPicture).catch(() => undefined);
      // Another address may have taken over during the request, and a late picture must not
      // replace the newer one.
      if (signal.aborted) {
        picture?.close();
        return;
      }
      if (picture) {
        // The old picture stays until now, so a new size shows it rescaled in the meantime.
        this.#picture?.close();
        this.#picture = picture;
        this.#draw();
        return;
      }
      publish('stillFailed');
      await sleep(pauseAfter(pauses), signal).catch(() => {}); // the loop sees that nobody waits any more
    }
  }

  #draw(): void {
    const { node, canvas, item } = this.#config;
    const { width, height } = this.#size;
    // Setting the size empties a canvas and resets its scale, even when the numbers stay the same.
    // Thus the scale below never adds up over several draws.
    Object.assign(canvas, { width: width * devicePixelRatio, height: height * devicePixelRatio });
    const bar = node.querySelector<HTMLElement>('.thumbnailOsdContainer');
    if (!this.#picture || !bar) return;
    // A panel of 400 by 300 with a bar of 20 leaves 400 by 280; a 16:9 picture then takes 400 by
    // 225, beginning at 27.5.
    const room = { width, height: height - bar.offsetHeight };
    const place = fitInto(trueShape(this.#picture, item.camera?.resolution), room);
    this.#context?.scale(devicePixelRatio, devicePixelRatio);
    this.#context?.drawImage(this.#picture, place.x, place.y, place.width, place.height);
  }
}
