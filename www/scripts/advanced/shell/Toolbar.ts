import type { Place } from '../core/elements';
import type { Mode, SearchMode, Sidebar } from '../core/types';

/** What the tool bar shows in one mode, section and kind of search. */
export type ItemSet = { mode: Mode; sidebar?: Sidebar; searchMode?: SearchMode; items: readonly Place[] };

/** Shows those items of the tool bar that belong to what the user is doing. */
export class Toolbar {
  constructor(
    readonly config: { layouts: readonly ItemSet[]; initialMode: Mode; initialSidebar?: Sidebar },
  ) {}
}
