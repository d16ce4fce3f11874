import { digitalPtzTypes } from '../../../api-v2/head/mediaTypes';
import { Camera } from '../../../api-v2/video/Camera';
import { subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { mode } from '../../core/types';
import { isView } from '../../items/isView';
import { state } from '../../state/state';
import type { Rectangle } from '../letterbox';
import { isSteerable } from './isSteerable';
import { MapZoom } from './MapZoom';

/** What a panel shows, as far as it can be steered: a camera, a map, or neither. */
export class PanelContent {
  readonly panel: PanelIndex;
  readonly map: MapZoom;
  /** Where the panel shows the picture of its camera, in pixels; nothing while there is none. */
  readonly findPicture: () => Rectangle | undefined;
  /** Is called when something else can be done with it: it is another one, has moved, or is in another mode. */
  onChange = () => {};
  #camera: Camera | undefined;

  constructor(panel: PanelIndex, findPicture: () => Rectangle | undefined, signal?: AbortSignal) {
    this.panel = panel;
    this.findPicture = findPicture;
    const onChange = () => this.onChange();
    this.map = new MapZoom(panel, onChange, signal);
    const take = (other: PanelIndex, camera: Camera | undefined) => {
      if (other !== panel) return;
      this.#camera = camera;
      onChange();
    };
    subscribe(
      'panelAttachedItem',
      (other, item) => take(other, item instanceof Camera ? item : undefined),
      signal,
    );
    subscribe('panelDetachedItem', (other) => take(other, undefined), signal);
    subscribe('modeChange', onChange, signal);
    subscribe('panelDigitalPtzCreated', onChange, signal);
  }

  get camera(): Camera | undefined {
    return this.#camera;
  }

  /** Whether the user may move it now, however little room there is. */
  get isSteerable(): boolean {
    return this.#camera ? isSteerable(this.#camera) : this.map.isOn;
  }

  /**
   * Whether a selection can show a part of it larger. A dewarped picture has no parts, and no other view of a fisheye camera shows
   * what was selected in the round one.
   */
  get isSelectable(): boolean {
    if (state.modes.main === mode.search && !state.search) return false;
    if (!this.#camera) return this.map.hasMap;
    const { digitalPtzTypes: kinds, digitalPtzType } = this.#camera;
    if (isView(this.#camera)) return digitalPtzType !== digitalPtzTypes.dewarp;
    return kinds.length === 0 || kinds.includes(digitalPtzTypes.normal);
  }
}
