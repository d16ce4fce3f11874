import type { Place } from '../core/elements';

/** Changes between the timeline and the thumbnails of a search, from the tool bar. */
export class SearchModeToggle {
  constructor(readonly config: { timeline: Place; thumbnail: Place }) {}
}
