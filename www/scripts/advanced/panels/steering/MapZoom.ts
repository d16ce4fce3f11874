import type { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { fitInto, type Rectangle, type Size } from '../letterbox';
import { cutOut, selectPart } from './cutOut';
import { fitMapPart, stepMap } from './mapSteps';

/** The digital PTZ of a map: the part of its picture that the panel shows, and the whole of it. */
type Zoom = { readonly part: DigitalPtzRectangle; readonly whole: DigitalPtzRectangle };

/** The map in a panel, as far as it can be steered. What draws the map keeps the part, and is only asked for another one. */
export class MapZoom {
  readonly #panel: PanelIndex;
  #map: RecorderMap | undefined;
  #zoom: Zoom | undefined;

  /** @param onChange comes when digital PTZ begins, moves or ends */
  constructor(panel: PanelIndex, onChange: () => void, signal?: AbortSignal) {
    this.#panel = panel;
    const set = (map: RecorderMap | undefined, zoom?: Zoom) => {
      this.#map = map;
      this.#zoom = zoom;
      onChange();
    };
    const isMine = (other: PanelIndex) => other === panel;
    subscribe(
      'panelAttachedItem',
      (other, item) => isMine(other) && item instanceof RecorderMap && item !== this.#map && set(item),
      signal,
    );
    subscribe('panelDetachedItem', (other) => isMine(other) && set(undefined), signal);
    subscribe(
      'mapDigitalPtzCreated',
      (other, map, whole) => isMine(other) && set(map, { part: whole, whole }),
      signal,
    );
    subscribe(
      'mapDigitalPtzUpdated',
      (other, map, part) => isMine(other) && this.#zoom && set(map, { ...this.#zoom, part }),
      signal,
    );
    subscribe('mapDigitalPtzDestroyed', (other, map) => isMine(other) && set(map), signal);
  }

  get hasMap(): boolean {
    return this.#map !== undefined;
  }

  /** Whether digital PTZ is on, though it may show the whole picture. */
  get isOn(): boolean {
    return this.#zoom !== undefined;
  }

  /** Whether there is more of the picture than the panel shows. */
  get isPart(): boolean {
    const { part, whole } = this.#zoom ?? {};
    return part !== undefined && whole !== undefined && part.width < whole.width;
  }

  canMove(direction: string): boolean {
    return this.#next(direction) !== undefined;
  }

  move(direction: string): void {
    const next = this.#next(direction);
    if (this.#map && next) publish('updateMapDigitalPtz', this.#panel, this.#map, next);
  }

  /** Begins or ends digital PTZ. */
  toggle(): void {
    if (!this.#map) return;
    if (this.#zoom) publish('destroyMapDigitalPtz', this.#panel, this.#map);
    else publish('createMapDigitalPtz', this.#panel, this.#map);
  }

  /** Shows what has been selected, and begins digital PTZ for it. Before the map's picture is there, it does only that. */
  zoomTo(selection: Rectangle, size: Size): void {
    if (!selectPart(selection, { x: 0, y: 0, ...size })) return;
    const wasOn = this.isOn;
    if (!wasOn) this.toggle();
    if (!this.#map || !this.#zoom) return;
    const { part, whole } = this.#zoom;
    const selected = selectPart(selection, fitInto(part, size));
    if (selected)
      publish('updateMapDigitalPtz', this.#panel, this.#map, fitMapPart(cutOut(selected, part), whole));
    else if (!wasOn) this.toggle();
  }

  #next(direction: string): DigitalPtzRectangle | undefined {
    return this.#zoom && stepMap(this.#zoom.part, this.#zoom.whole, direction);
  }
}
