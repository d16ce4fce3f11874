import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { type Mode, mode, type Sidebar, sidebar } from '../core/types';
import { isSectionAllowed } from '../state/rights';

/** In which order a section is looked for when the one before can't be had. The ids of the buttons count them. */
const ORDER = [sidebar.cameras, sidebar.groups, sidebar.maps, sidebar.views] as const;

/** Chooses the section of the left column. Each mode comes back with the section that it was left with. */
export class SidebarButton {
  readonly #buttons: ReadonlyMap<Sidebar, HTMLElement>;
  #mode: Mode = mode.configuration;
  #section: Sidebar | undefined;
  /** The section of the mode before. */
  #previous: Sidebar | undefined;

  constructor(config: Partial<Record<Sidebar, Place>> = {}) {
    const placeOf = (section: Sidebar, index: number) => config[section] ?? `sideBar${index + 1}`;
    this.#buttons = new Map(ORDER.map((section, index) => [section, elementOf(placeOf(section, index))]));
    for (const [section, button] of this.#buttons) {
      button.addEventListener('click', () => this.#select(section));
    }
    this.#select(sidebar.cameras);
    this.#offer();
    subscribe('changeSideBar', (section) => this.#select(section));
    subscribe('modeChange', (changed) => this.#onModeChange(changed));
    for (const name of ['serverLoaded', 'serverLoggedOut'] as const) subscribe(name, () => this.#offer());
  }

  #select(section: Sidebar): void {
    if (section === this.#section) return;
    this.#section = section;
    for (const [offered, button] of this.#buttons) {
      button.classList.toggle('selected', offered === section);
      button.ariaPressed = `${offered === section}`;
    }
    publish('sideBarChange', section);
  }

  #onModeChange(changed: Mode): void {
    if (changed === this.#mode) return;
    this.#mode = changed;
    this.#offer();
    const offered = ORDER.filter((section) => !this.#buttons.get(section)?.classList.contains('hide'));
    const candidate = offered.find((section) => section === this.#previous) ?? offered[0] ?? this.#previous;
    this.#previous = this.#section;
    if (candidate) this.#select(candidate);
  }

  /** A section that is shown stays, also where its system isn't loaded yet: whoever has opened it waits for that. */
  #offer(): void {
    for (const [section, button] of this.#buttons)
      button.classList.toggle('hide', !isSectionAllowed(this.#mode, section));
  }
}
