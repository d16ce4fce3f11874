import type { NodeConfig } from '../core/elements';
import { onFirstSearch } from './onFirstSearch';

/** The cameras and microphones that a search can have, in the left column. */
export class SearchCameraList {
  constructor(config: NodeConfig) {
    onFirstSearch(({ SearchInputs }) => new SearchInputs(config));
  }
}
