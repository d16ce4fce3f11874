import { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { mode } from '../core/types';
import { findReloaded } from '../items/findReloaded';
import { state } from '../state/state';

/** From where the user has opened a camera. */
type Origin = {
  readonly map: RecorderMap;
  /** The part of the map's picture that was shown. */
  readonly part: DigitalPtzRectangle | undefined;
  readonly wasZoomed: boolean;
};

/** Opens the cameras of a map in the map's own panel, and finds the way back to the same part of it. */
export class MapVisits {
  readonly #panel: PanelIndex;
  #part: DigitalPtzRectangle | undefined;
  /** Outlasts whatever else the panel shows meanwhile. */
  #origin: Origin | undefined;

  constructor(panel: PanelIndex, signal?: AbortSignal) {
    this.#panel = panel;
    const learn = (shown: PanelIndex, _map: RecorderMap, part?: DigitalPtzRectangle) => {
      if (shown === panel) this.#part = part;
    };
    subscribe('mapDigitalPtzCreated', learn, signal);
    subscribe('mapDigitalPtzUpdated', learn, signal);
    subscribe('mapDigitalPtzDestroyed', (shown, map) => learn(shown, map), signal);
  }

  /** The part belonged to a map that the panel doesn't show any more. */
  forgetPart(): void {
    this.#part = undefined;
  }

  open(camera: Camera, map: RecorderMap): void {
    this.#origin = { map, part: this.#part, wasZoomed: this.#isZoomed };
    if (!this.#isZoomed) publish('zoomPanel', this.#panel);
    publish('attachItemPanel', this.#panel, camera);
  }

  /** Shows the map again from which the camera was opened. Says whether there was one. Recordings belong to no map. */
  goBack(shown: unknown): boolean {
    if (!this.#origin || state.modes.main !== mode.live || !(shown instanceof Camera)) return false;
    const { map: left, part, wasZoomed } = this.#origin;
    this.#origin = undefined;
    const panel = this.#panel;
    const map = findReloaded(left, state.maps);
    if (map) {
      publish('attachItemPanel', panel, map);
      if (part) {
        publish('createMapDigitalPtz', panel, map);
        publish('updateMapDigitalPtz', panel, map, part);
      }
    }
    if (!wasZoomed && this.#isZoomed) publish('zoomPanel', panel);
    return true;
  }

  get #isZoomed(): boolean {
    return state.currentPanelItems.zoomedPanel === this.#panel;
  }
}
