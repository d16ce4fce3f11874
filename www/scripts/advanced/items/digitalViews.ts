import { ptzTypes } from '../../api-v2/head/mediaTypes';
import { Camera } from '../../api-v2/video/Camera';
import { type DigitalPtzStart, DigitalPtzView } from '../../api-v2/video/DigitalPtzView';
import { publish } from '../core/bus';
import type { PanelIndex } from '../core/messages';
import { mode } from '../core/types';
import { state } from '../state/state';
import { KeptView } from './KeptView';

/** A digital-PTZ view that a panel is to show. */
export type ViewWish = {
  readonly panel: PanelIndex;
  /** The camera, or another view of it that the new one replaces. */
  readonly camera: Camera;
  /** One of the camera's `digitalPtzTypes`. */
  readonly kind: string;
  readonly start?: DigitalPtzStart;
};

/** Those that panels hold, in any mode. */
const kept = new Map<Camera, KeptView>();

/**
 * Puts a digital-PTZ view into a panel, at once. It stays there until the user puts something else in its place, whatever fails:
 * `KeptView` has it made, and the panel shows the whole camera until then.
 * @returns the view once it is made; nothing when no panel holds it any more, or its camera has no such views
 */
export async function showDigitalView(wish: ViewWish): Promise<Camera | undefined> {
  const { panel, camera, kind, start } = wish;
  const { sourceCamera } = camera;
  if (!sourceCamera.digitalPtzTypes.includes(kind)) return undefined;
  const view = Object.assign(sourceCamera.cloneCamera(), {
    ptz: false,
    ptzType: ptzTypes.none,
    digitalPtzView: new DigitalPtzView(kind, start),
  });
  keepView(view);
  publish('attachItemPanel', panel, view, true, state.modes.main === mode.search ? state.search : undefined);
  return untilMade(view);
}

/** Resolves as `showDigitalView` does. */
export const untilMade = async (view: Camera): Promise<Camera | undefined> => kept.get(view)?.untilMade();

/** Takes care of a view, whoever has made it, until `releaseViews` finds that nobody holds it. */
export function keepView(view: Camera): void {
  if (!kept.has(view)) kept.set(view, new KeptView(view, state.modes.main === mode.search));
}

/** Gives up every view that nobody holds any more. */
export function releaseViews(isHeld: (view: Camera) => boolean): void {
  for (const [view, keeper] of [...kept]) {
    if (isHeld(view)) continue;
    kept.delete(view);
    keeper.release();
  }
}

/** To be called when there may be another session, another search or another list of cameras. */
export function followViews(): void {
  for (const [view, keeper] of kept) {
    view.name = view.sourceCamera.name;
    keeper.follow();
  }
}

/** Has those among these looked for that the web service may have lost without a word. */
export function checkViews(views: Iterable<unknown>): void {
  for (const view of new Set(views)) if (view instanceof Camera) void kept.get(view)?.check();
}
