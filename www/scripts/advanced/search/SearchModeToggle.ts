import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { mode, playState, type SearchMode, searchMode } from '../core/types';
import { state } from '../state/state';

/** Changes between the timeline and the thumbnails of a search, from the tool bar. */
export class SearchModeToggle {
  readonly #buttons: ReadonlyMap<SearchMode, HTMLElement>;
  #kind: SearchMode = searchMode.timeline;

  constructor(config: Record<SearchMode, Place>) {
    this.#buttons = new Map(Object.values(searchMode).map((kind) => [kind, elementOf(config[kind])]));
    for (const [kind, button] of this.#buttons) {
      // The buttons of the tool bar move with each change, so the second click of two may meet the other one.
      button.addEventListener('click', ({ detail }) => {
        if (detail < 2 && kind !== this.#kind) this.#change(kind);
      });
    }
    subscribe('searchModeChange', (kind) => kind !== this.#kind && this.#change(kind));
    subscribe('modeChange', () => this.#change(this.#kind));
    this.#mark();
  }

  /** Outside of a search the kind is only remembered, so that live panels stay as they are. */
  #change(kind: SearchMode): void {
    this.#kind = kind;
    this.#mark();
    if (state.modes.main !== mode.search) return;
    publish('changePlayState', playState.pause);
    publish('searchModeChange', kind);
    const { layout } = state.currentPanelItems;
    publish('changePanelLayout', layout);
    for (let panel = 0; panel < layout.length; panel++) publish('showOsd', panel);
    publish('searchModeUpdated', kind);
  }

  #mark(): void {
    for (const [kind, button] of this.#buttons) {
      button.classList.toggle('selectedModeDisplay', kind === this.#kind);
      button.ariaPressed = `${kind === this.#kind}`;
    }
  }
}
