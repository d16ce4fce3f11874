import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { type SearchMode, searchMode } from '../core/types';

/** Changes between the timeline and the thumbnails of a search, from the tool bar. */
export class SearchModeToggle {
  constructor(config: Record<SearchMode, Place>) {
    const kinds = Object.values(searchMode).map((kind) => ({ kind, button: elementOf(config[kind]) }));
    const show = (chosen: SearchMode) => {
      for (const { kind, button } of kinds) button.ariaPressed = `${kind === chosen}`;
    };
    for (const { kind, button } of kinds) {
      button.addEventListener('click', () => publish('searchModeChange', kind));
    }
    subscribe('searchModeChange', show);
    show(searchMode.timeline);
  }
}
