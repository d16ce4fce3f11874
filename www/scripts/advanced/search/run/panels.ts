import { Camera } from '../../../api-v2/video/Camera';
import { publish } from '../../core/bus';
import { layouts } from '../../core/layouts';
import { mode, searchMode } from '../../core/types';
import { state } from '../../state/state';
import { isSame } from '../sourceOf';

/** Whether the panels and the sound are those of a search that is played. At any other time, no search may touch them. */
export const isPlayerShown = (): boolean =>
  state.modes.main === mode.search && state.modes.search === searchMode.timeline;

export const areThumbnailsShown = (): boolean =>
  state.modes.main === mode.search && state.modes.search === searchMode.thumbnail;

/** The panels that show a camera, be it through a digital-PTZ view. */
export function listCameraPanels(): { panel: number; camera: Camera }[] {
  if (!isPlayerShown()) return [];
  return [...state.currentPanelItems.items.entries()].flatMap(([panel, item]) =>
    item instanceof Camera ? [{ panel, camera: item }] : [],
  );
}

export const findPanel = (wanted: Camera): number | undefined =>
  listCameraPanels().find(({ camera }) => isSame(camera, wanted))?.panel;

/** Shows these cameras, one in each panel, in the first layout that has room for them. */
export function showCameras(cameras: readonly Camera[]): void {
  const layout = layouts.find(({ length }) => length >= cameras.length) ?? state.currentPanelItems.layout;
  if (layout !== state.currentPanelItems.layout) publish('changePanelLayout', layout);
  for (let panel = 0; panel < layout.length; panel++) {
    const camera = cameras[panel];
    if (camera) publish('attachItemPanel', panel, camera);
    else publish('detachItemPanel', panel);
  }
}
