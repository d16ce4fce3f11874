import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { type Mode, mode, type SearchMode, type Sidebar, searchMode } from '../core/types';

/** What the tool bar shows in one mode, section and kind of search. */
export type ItemSet = { mode: Mode; sidebar?: Sidebar; searchMode?: SearchMode; items: readonly Place[] };

type ToolbarConfig = { layouts?: readonly ItemSet[]; initialMode?: Mode; initialSidebar?: Sidebar };

/**
 * Shows those items of the tool bar that belong to what the user is doing. An item may also hide itself: it shows when
 * both agree.
 */
export class Toolbar {
  readonly #sets: readonly ItemSet[];
  #mode: Mode | undefined;
  #section: Sidebar | undefined;
  #searchMode: SearchMode = searchMode.timeline;

  constructor({ layouts = [], initialMode, initialSidebar }: ToolbarConfig) {
    this.#sets = layouts;
    this.#mode = initialMode;
    this.#section = initialSidebar;
    this.#show();
    subscribe('setToolbarLayout', (changed, section) => this.#change(changed, section));
    subscribe('modeChange', (changed) => this.#change(changed, this.#section));
    subscribe('sideBarChange', (section) => this.#change(this.#mode, section));
    subscribe('searchModeChange', (kind) => {
      this.#searchMode = kind;
      if (this.#mode === mode.search) this.#show();
    });
  }

  #change(changed: Mode | undefined, section: Sidebar | undefined): void {
    if (changed === this.#mode && section === this.#section) return;
    this.#mode = changed;
    this.#section = section;
    this.#show();
  }

  #show(): void {
    const shown = new Set(this.#findSet()?.items.map(elementOf));
    for (const item of new Set(this.#sets.flatMap(({ items }) => items.map(elementOf)))) {
      item.classList.toggle('forceHide', !shown.has(item));
    }
    publish('toolbarLayoutChanged', this.#mode, this.#section);
  }

  #findSet(): ItemSet | undefined {
    const sets = this.#sets.filter((set) => set.mode === this.#mode);
    // A search has one section, whichever the user comes from.
    if (this.#mode === mode.search) return sets.find((set) => set.searchMode === this.#searchMode);
    return sets.find(({ sidebar }) => sidebar === undefined || sidebar === this.#section) ?? sets[0];
  }
}
