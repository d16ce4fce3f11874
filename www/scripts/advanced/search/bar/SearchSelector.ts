import type { NodeConfig } from '../../core/elements';

export type SpanConfig = NodeConfig & { initialStart: Date; initialEnd: Date };

/** Where the user sets the span of a search, and starts it. */
export class SearchSelector {
  constructor(readonly config: SpanConfig) {}
}
