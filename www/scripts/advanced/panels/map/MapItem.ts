import { Trigger } from '../../../api-v2/events/Trigger';
import { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import type { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { _ } from '../../core/texts';
import { findReloaded } from '../../items/findReloaded';
import { markedBy } from '../../items/markers';
import { fitInto, type Rectangle, type Size } from '../letterbox';
import type { ShownItem, ShownItemConfig } from '../ShownItem';
import { fetchPicture } from './fetchPicture';
import { Markers } from './Markers';

const nowhere: Size = { width: 0, height: 0 };

/**
 * Shows a map in a panel, with the cameras, soft triggers and further maps on it, and keeps the part of its picture that
 * digital PTZ has chosen.
 */
export class MapItem implements ShownItem {
  readonly #config: ShownItemConfig<RecorderMap>;
  readonly #leaving = new AbortController();
  readonly #markers: Markers;
  #map: RecorderMap;
  #picture: ImageBitmap | undefined;
  #room = nowhere;
  /** What is shown of the picture, in its pixels. Without it, all is, and digital PTZ is off. */
  #part: DigitalPtzRectangle | undefined;
  /** Digital PTZ that was asked for before the picture was there, with the part that it is to show, if one was named. */
  #wish: { readonly map: RecorderMap; readonly part?: DigitalPtzRectangle } | undefined;

  constructor(config: ShownItemConfig<RecorderMap>) {
    this.#config = config;
    this.#map = config.item;
    const { index, node } = config;
    const { signal } = this.#leaving;
    this.#markers = new Markers({ node, index, getMap: () => this.#map, signal });
    publish('setTextOsd', index, '');
    this.#followMessages();
    void this.#load();
  }

  #followMessages(): void {
    const { signal } = this.#leaving;
    const isMine = (panel: PanelIndex) => panel === this.#config.index;
    subscribe('createMapDigitalPtz', (panel, map) => isMine(panel) && this.#startPtz(map), signal);
    subscribe(
      'updateMapDigitalPtz',
      (panel, map, part) => isMine(panel) && this.#showPart(map, part),
      signal,
    );
    subscribe('destroyMapDigitalPtz', (panel) => isMine(panel) && this.#endPtz(), signal);
    subscribe(
      'serverMapsLoaded',
      (_loaded, maps) => {
        this.#map = findReloaded(this.#map, maps) ?? this.#map;
        this.#markers.refresh();
      },
      signal,
    );
  }

  async #load(): Promise<void> {
    const { index } = this.#config;
    let hasFailed = false;
    const picture = await fetchPicture({
      getAddress: () => this.#map.getImageUrl(),
      onFailure: () => {
        hasFailed = true;
        publish('setTextOsd', index, _('The map could not be loaded.'), 'middle-center');
      },
      signal: this.#leaving.signal,
    });
    if (!picture || this.#leaving.signal.aborted) {
      picture?.close();
      return;
    }
    if (hasFailed) publish('setTextOsd', index, '');
    this.#picture = picture;
    this.#config.node.classList.add('hasVideo');
    this.#markers.start(picture);
    this.#draw();
    const wish = this.#wish;
    if (!wish) return;
    this.#startPtz(wish.map);
    if (wish.part) this.#showPart(wish.map, wish.part);
  }

  item(): RecorderMap {
    return this.#map;
  }

  itemAt(element: Element): PanelItem | 'trigger' | undefined {
    const item = markedBy(element);
    return item instanceof Trigger ? 'trigger' : item;
  }

  setPosition(height: number, width: number): void {
    this.#room = { height, width };
    this.#draw();
  }

  #draw(): void {
    const picture = this.#picture;
    if (!picture) return;
    const box = fitInto(picture, this.#room);
    const part = this.#part ?? { x: 0, y: 0, width: picture.width, height: picture.height };
    this.#drawPicture(picture, part, box);
    this.#markers.place(box, part);
  }

  #drawPicture(picture: ImageBitmap, part: Rectangle, box: Rectangle): void {
    const { canvas } = this.#config;
    const scale = devicePixelRatio;
    const width = Math.round(this.#room.width * scale);
    const height = Math.round(this.#room.height * scale);
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    const context = canvas.getContext('2d', { alpha: false });
    if (!context || box.width === 0 || box.height === 0) return;
    // The better ways cost half of a zoom step, and show only where many pixels become one.
    context.imageSmoothingQuality = (box.width * scale) / part.width < 0.5 ? 'high' : 'low';
    context.clearRect(0, 0, width, height);
    context.drawImage(
      picture,
      part.x,
      part.y,
      part.width,
      part.height,
      box.x * scale,
      box.y * scale,
      box.width * scale,
      box.height * scale,
    );
  }

  #startPtz(map: RecorderMap): void {
    const picture = this.#picture;
    if (!picture) {
      this.#wish = { map };
      return;
    }
    this.#part = new DigitalPtzRectangle(0, 0, picture.width, picture.height);
    this.#draw();
    publish('mapDigitalPtzCreated', this.#config.index, map, this.#part);
  }

  #showPart(map: RecorderMap, { x, y, width, height }: DigitalPtzRectangle): void {
    if (!(width > 0 && height > 0)) return;
    const part = new DigitalPtzRectangle(x, y, width, height);
    if (this.#part) {
      this.#part = part;
      this.#draw();
      publish('mapDigitalPtzUpdated', this.#config.index, map, part);
    } else if (this.#wish) this.#wish = { map, part };
  }

  #endPtz(): void {
    this.#wish = undefined;
    if (!this.#part) return;
    this.#part = undefined;
    this.#draw();
    publish('mapDigitalPtzDestroyed', this.#config.index, this.#map);
  }

  uninitialize(): void {
    const { canvas, node } = this.#config;
    this.#endPtz();
    this.#leaving.abort();
    this.#picture?.close();
    this.#picture = undefined;
    node.classList.remove('hasVideo');
    canvas.getContext('2d', { alpha: false })?.clearRect(0, 0, canvas.width, canvas.height);
  }
}
