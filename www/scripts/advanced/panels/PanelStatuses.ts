import type { Server } from '../../api-v2/Server';
import { StatusCameraItem, StatusMapItem } from '../../api-v2/server/statusRecords';
import { Camera } from '../../api-v2/video/Camera';
import { RecorderMap } from '../../api-v2/video/RecorderMap';
import { publish, subscribe } from '../core/bus';
import { mode } from '../core/types';
import { isListed } from '../items/isListed';
import { type ItemStatus, StatusWatch } from '../items/StatusWatch';
import { state } from '../state/state';

/** What the panels show as it is now: to recordings it doesn't matter how their cameras are at present. */
const listLive = (): (Camera | RecorderMap)[] =>
  state.modes.main === mode.live
    ? state.currentPanelItems.items.filter((item) => item instanceof Camera || item instanceof RecorderMap)
    : [];

/** Tells the panels of live mode how the cameras and maps are that they show. */
export class PanelStatuses {
  readonly #watch = new StatusWatch({
    // Many a system tells of nothing at all when it is asked for something that it hasn't.
    getItems: () => listLive().filter(isListed),
    onStatus: tellPanels,
    onUnknown,
  });

  constructor() {
    subscribe('panelAttachedItem', (_panel, item) => {
      const shown = listLive().find((live) => live === item);
      const status = shown && this.#watch.statusOf(shown);
      if (status) tellPanels(status);
      this.#watch.refresh();
    });
    subscribe('modeChange', () => this.#watch.refresh());
    subscribe('serverCamerasUpdated', ({ id }) => this.#onListed(id));
    subscribe('serverCamerasLoaded', ({ server }) => this.#onListed(server.id));
  }

  /** Of a camera that has been deleted, nothing is left to be told. */
  #onListed(id: string): void {
    for (const item of new Set(listLive())) {
      const isGone = item instanceof Camera && item.server.id === id && !isListed(item);
      if (isGone) tellPanels(new StatusCameraItem(item));
    }
    this.#watch.refresh();
  }
}

/** An old frame would say that somebody knows. */
function onUnknown(server: Server): void {
  for (const item of new Set(listLive())) {
    if (item.server?.id !== server.id) continue;
    tellPanels(item instanceof Camera ? new StatusCameraItem(item) : new StatusMapItem(item));
  }
}

function tellPanels(status: ItemStatus): void {
  for (const [panel, item] of state.currentPanelItems.items.entries()) {
    if (item === status.instance) publish('panelItemStatusUpdate', status, panel);
  }
}
