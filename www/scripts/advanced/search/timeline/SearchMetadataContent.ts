import type { NodeConfig } from '../../core/elements';

/** The rows of a search: one for each input, with all that was recorded of it. */
export class SearchMetadataContent {
  constructor(readonly config: NodeConfig) {}
}
