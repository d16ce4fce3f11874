import type { NodeConfig } from '../core/elements';

/** The cameras and microphones that a search can have, in the left column. */
export class SearchCameraList {
  constructor(readonly config: NodeConfig) {}
}
