import { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import type { RecorderMap } from '../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { mode } from '../core/types';
import { findReloaded } from '../items/findReloaded';
import { state } from '../state/state';

/** A camera that the user has opened from a map. */
type Visit = {
  readonly camera: Camera;
  readonly map: RecorderMap;
  /** The part of the map's picture that was shown. */
  readonly part: DigitalPtzRectangle | undefined;
  readonly wasZoomed: boolean;
};

/** Opens the cameras of a map in the map's own panel, and finds the way back to the same part of it. */
export class MapVisits {
  readonly #panel: PanelIndex;
  #part: DigitalPtzRectangle | undefined;
  /** Lasts until the user goes back, or has put something else into the panel. */
  #visit: Visit | undefined;

  constructor(panel: PanelIndex, signal?: AbortSignal) {
    this.#panel = panel;
    const learn = (shown: PanelIndex, _map: RecorderMap, part?: DigitalPtzRectangle) => {
      if (shown === panel) this.#part = part;
    };
    subscribe('mapDigitalPtzCreated', learn, signal);
    subscribe('mapDigitalPtzUpdated', learn, signal);
    subscribe('mapDigitalPtzDestroyed', (shown, map) => learn(shown, map), signal);
    subscribe(
      'panelAttachedItem',
      (shown, item) => {
        const isOwn = item instanceof Camera && item.sourceCamera === this.#visit?.camera;
        if (shown === panel && state.modes.main === mode.live && !isOwn) this.#visit = undefined;
      },
      signal,
    );
  }

  /** The part belonged to a map that the panel doesn't show any more. */
  forgetPart(): void {
    this.#part = undefined;
  }

  open(camera: Camera, map: RecorderMap): void {
    this.#visit = { camera, map, part: this.#part, wasZoomed: this.#isZoomed };
    if (!this.#isZoomed) publish('zoomPanel', this.#panel);
    publish('attachItemPanel', this.#panel, camera);
  }

  /**
   * Shows the map again from which the camera was opened. Says whether it can: recordings belong to no map, and a system that is
   * away has none.
   */
  goBack(shown: unknown): boolean {
    const visit = this.#visit;
    const map = visit && findReloaded(visit.map, state.maps);
    if (!map || state.modes.main !== mode.live || !(shown instanceof Camera)) return false;
    const panel = this.#panel;
    publish('attachItemPanel', panel, map);
    if (visit.part) {
      publish('createMapDigitalPtz', panel, map);
      publish('updateMapDigitalPtz', panel, map, visit.part);
    }
    if (!visit.wasZoomed && this.#isZoomed) publish('zoomPanel', panel);
    return true;
  }

  get #isZoomed(): boolean {
    return state.currentPanelItems.zoomedPanel === this.#panel;
  }
}
