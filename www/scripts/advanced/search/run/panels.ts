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

/**
 * Shows these cameras, one in each panel, in the first layout that has room for them. Where the panels have just these already,
 * they keep what the user has made of them.
 */
export function showCameras(cameras: readonly Camera[]): void {
  const { items, layout: present, zoomedPanel } = state.currentPanelItems;
  const shown = items.filter((item) => item !== -1);
  if (shown.length === cameras.length && cameras.every((camera) => shown.includes(camera))) return;
  if (zoomedPanel !== undefined) publish('zoomPanel', zoomedPanel);
  const layout = layouts.find(({ length }) => length >= cameras.length) ?? present;
  if (layout !== present) publish('changePanelLayout', layout);
  for (let panel = 0; panel < layout.length; panel++) {
    const camera = cameras[panel];
    if (camera) publish('attachItemPanel', panel, camera);
    else publish('detachItemPanel', panel);
  }
}
