import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import { Camera } from '../../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import { RecorderMap } from '../../../api-v2/video/RecorderMap';
import { subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import type { PanelItem } from '../../core/records';
import { mode } from '../../core/types';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import type { Rectangle } from '../letterbox';
import { isSteerable } from './isSteerable';

/** A map in a panel. What draws it keeps the part that is shown, and is only asked for another one. */
export type ShownMap = {
  readonly map: RecorderMap;
  /** There while digital PTZ is on: the part of the picture that the panel shows, and the whole of it. */
  readonly zoom?: { readonly part: DigitalPtzRectangle; readonly whole: DigitalPtzRectangle };
};

/** What a panel shows, as far as it can be steered: a camera, a map, or neither. */
export class PanelContent {
  readonly panel: PanelIndex;
  /** Where the panel shows the picture of its camera, in pixels; nothing while there is none. */
  readonly findPicture: () => Rectangle | undefined;
  /** Is called when something else can be done with it: it is another one, has moved, or is in another mode. */
  onChange = () => {};
  #camera: Camera | undefined;
  #map: ShownMap | undefined;

  constructor(panel: PanelIndex, findPicture: () => Rectangle | undefined, signal?: AbortSignal) {
    this.panel = panel;
    this.findPicture = findPicture;
    const onChange = () => this.onChange();
    const isMine = (other: PanelIndex) => other === panel;
    const take = (camera: Camera | undefined, map: ShownMap | undefined) => {
      this.#camera = camera;
      this.#map = map;
      onChange();
    };
    const takeMap = (other: PanelIndex, map: RecorderMap, zoom?: ShownMap['zoom']) =>
      isMine(other) && take(this.#camera, { map, zoom });
    const onAttached = (other: PanelIndex, item: PanelItem) => {
      if (!isMine(other)) return;
      const isNewMap = item instanceof RecorderMap && item !== this.#map?.map;
      take(item instanceof Camera ? item : undefined, isNewMap ? { map: item } : this.#map);
    };
    subscribe('panelAttachedItem', onAttached, signal);
    subscribe('panelDetachedItem', (other) => isMine(other) && take(undefined, undefined), signal);
    subscribe(
      'mapDigitalPtzCreated',
      (other, map, whole) => takeMap(other, map, { part: whole, whole }),
      signal,
    );
    subscribe(
      'mapDigitalPtzUpdated',
      (other, map, part) => this.#map?.zoom && takeMap(other, map, { ...this.#map.zoom, part }),
      signal,
    );
    subscribe('mapDigitalPtzDestroyed', takeMap, signal);
    subscribe('modeChange', onChange, signal);
    subscribe('panelDigitalPtzCreated', onChange, signal);
  }

  get camera(): Camera | undefined {
    return this.#camera;
  }

  get map(): ShownMap | undefined {
    return this.#map;
  }

  /** Whether the user may move it now, however little room there is. */
  get isSteerable(): boolean {
    return this.#camera ? isSteerable(this.#camera) : this.#map?.zoom !== undefined;
  }

  /**
   * Whether a selection can show a part of it larger. A dewarped picture has no parts, and no other view of a fisheye camera shows
   * what was selected in the round one.
   */
  get isSelectable(): boolean {
    if (state.modes.main === mode.search && !state.search) return false;
    if (!this.#camera) return this.#map !== undefined;
    const { digitalPtzTypes: kinds, digitalPtzType } = this.#camera;
    if (isView(this.#camera)) return digitalPtzType !== digitalPtzTypes.dewarp;
    return kinds.length === 0 || kinds.includes(digitalPtzTypes.normal);
  }
}
