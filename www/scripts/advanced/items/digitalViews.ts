import type { Camera } from '../../api-v2/video/Camera';
import type { DigitalPtzRectangle } from '../../api-v2/video/DigitalPtzRectangle';
import type { View } from '../../api-v2/video/View';
import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { state } from '../state/state';

/** A digital-PTZ view that a panel is to show. */
export type ViewWish = {
  readonly panel: PanelIndex;
  /** The camera, or another view of it that the new one replaces. */
  readonly camera: Camera;
  /** One of the camera's `digitalPtzTypes`. */
  readonly kind: string;
  /** What it shows at first, in pixels of the camera. */
  readonly rectangle?: DigitalPtzRectangle;
  /** The place of a stored view whose settings it starts with. */
  readonly origin?: { readonly view: View; readonly slotIndex: number };
};

const rectangles = new WeakMap<Camera, DigitalPtzRectangle>();

/**
 * Has a digital-PTZ view made, and attaches it to its panel, unless another one was asked for there, or the panel, the mode or
 * the search has changed meanwhile.
 * @returns the view that the panel shows now; nothing when it couldn't be made, or isn't wanted any more
 */
export function showDigitalView(wish: ViewWish): Promise<Camera | undefined> {
  const { panel, camera, kind, origin } = wish;
  const search = state.modes.main === 'search' ? state.search : undefined;
  return new Promise((resolve) => {
    camera.sourceCamera.createDigitalPtzCamera(
      ({ success }, view, rectangle) => {
        if (!success || !view) return resolve(undefined);
        if (rectangle) noteRectangle(view, rectangle);
        publish('attachItemPanel', panel, view, true, search);
        resolve(view);
      },
      kind,
      search?.searchId,
      origin?.view,
      origin?.slotIndex,
    );
  });
}

/** What a digital-PTZ view shows, as far as the web service has told; in pixels of its camera. */
export const rectangleOf = (view: Camera): DigitalPtzRectangle | undefined => rectangles.get(view);

export const noteRectangle = (view: Camera, rectangle: DigitalPtzRectangle): void =>
  void rectangles.set(view, rectangle);
