import { publish, subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { mode, type Sort, sidebar, sort } from '../core/types';
import { onFirstSearch } from './onFirstSearch';

/** The cameras and microphones that a search can have, in the left column. */
export class SearchCameraList {
  constructor({ node }: NodeConfig) {
    let order: Sort = sort.None;
    // The order of the last visit is restored long before the first search.
    subscribe('sortSidebarSection', (of, section, chosen) => {
      if (of !== mode.search || section !== sidebar.cameras || chosen === undefined) return;
      order = chosen;
      publish('sidebarSectionSorted', of, section, order);
    });
    onFirstSearch(({ SearchInputs }) => new SearchInputs({ node, getOrder: () => order }));
  }
}
