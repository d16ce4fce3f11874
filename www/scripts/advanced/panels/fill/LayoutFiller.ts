import { publish, subscribe } from '../../core/bus';
import { mode, type Sidebar, type Sort, sidebar, sort } from '../../core/types';
import { listFillable } from '../../items/fill';
import { listMapsInTree } from '../../items/mapTree';
import { state } from '../../state/state';
import { byName } from '../../systems/order';
import type { Filling, Held } from './Filling';
import { fillWithCameras } from './fillWithCameras';
import { fillWithGroups, listFrom } from './fillWithGroups';
import { fillWithMap } from './fillWithMap';

/** Puts items into the panels by itself: after a layout was chosen, or when a whole system or group is to be shown. */
export class LayoutFiller {
  /** The section of the left column, which says what the user is working with. */
  #section: Sidebar = sidebar.cameras;
  #order: Sort = sort.None;

  constructor() {
    subscribe('sideBarChange', (section) => {
      this.#section = section;
    });
    subscribe('sortSidebarSection', (of, section, order = sort.None) => {
      if (of === mode.live && section === sidebar.cameras) this.#order = order;
    });
    subscribe('populatePanelsFromServer', (system) => {
      const { length } = state.currentPanelItems.layout;
      attachAll(listFillable(this.#order, [system]).slice(0, length));
    });
    subscribe('attachGroupsPanels', (groups, group, item, firstPanel = 0) => {
      const first = Number(firstPanel);
      const room = state.currentPanelItems.layout.length - first;
      const members = listFrom(groups, group, item).slice(0, Math.max(0, room));
      for (const [index, { camera, group }] of members.entries()) {
        publish('attachGroupItemPanel', first + index, camera, group);
      }
    });
  }

  /** @param before what the panels held before the layout was chosen */
  fill(before: Held): void {
    if (state.modes.main === mode.live) attachAll(this.#choose(before, [...state.currentPanelItems.items]));
  }

  #choose(before: Held, held: Held): Filling {
    switch (this.#section) {
      case sidebar.cameras:
        return fillWithCameras(before, held, listFillable(this.#order));
      case sidebar.maps:
        return fillWithMap(before, held, listMapsInTree());
      case sidebar.groups:
        return fillWithGroups(before, held, state.groups.toSorted(byName));
      case sidebar.views:
        return []; // a view brings its own items
    }
  }
}

function attachAll(items: Filling): void {
  for (const [panel, item] of items.entries()) if (item) publish('attachItemPanel', panel, item);
}
