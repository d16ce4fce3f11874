import type { NodeConfig } from '../../core/elements';

export type TimelineConfig = NodeConfig & { initialStart: Date; initialEnd: Date };

/** The ruler above the rows of a search. */
export class SearchTimeline {
  constructor(readonly config: TimelineConfig) {}
}
