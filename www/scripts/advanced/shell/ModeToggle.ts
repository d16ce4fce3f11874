/*
 * Keeps one current mode and turns each change of it into a fixed series of messages. A button and
 * a `modeChange` from elsewhere both end in `#change`, which marks the buttons, publishes
 * `modeChange` and sets the play state around it. The buttons for live video and search are hidden
 * or shown anew when news of the servers arrives.
 */
import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { tellOutside } from '../core/outside';
import { type Mode, mode, playState } from '../core/types';
import { isModeAllowed } from '../state/rights';
import { state } from '../state/state';

/**
 * Changes between live video, search and configuration, and offers what the loaded systems allow. Whoever else changes the
 * mode publishes `modeChange`, which then goes out once more from here.
 */
export class ModeToggle {
  readonly #buttons: Record<Mode, HTMLElement>;
  #mode: Mode | undefined;
  #panels = 0;

  constructor({
    live = 'live',
    search = 'search',
    configuration = 'configuration',
  }: Partial<Record<Mode, Place>> = {}) {
    this.#buttons = {
      live: elementOf(live),
      search: elementOf(search),
      configuration: elementOf(configuration),
    };
    for (const offered of Object.values(mode)) {
      this.#buttons[offered].addEventListener('click', () => {
        if (state.modes.isStandIn) publish('modeChange', offered);
        else this.#change(offered);
      });
    }
    subscribe('modeChange', (changed) => {
      tellOutside(({ Actions }) => Actions.ApplicationActions.modeChanged(changed));
      this.#change(changed);
    });
    subscribe('panelLayoutChanged', ({ length }) => {
      this.#panels = length;
    });
    for (const name of ['serverLoaded', 'serverLoggedOut', 'serverListRetrieved'] as const) {
      subscribe(name, () => this.#offer());
    }
    this.#offer();
  }

  #change(changed: Mode): void {
    if (changed === this.#mode) return;
    // Set before publishing: the message also reaches the subscription above, whose call must find
    // the mode unchanged and stop, or it would go round endlessly.
    this.#mode = changed;
    document.body.dataset.mode = changed; // for the style sheets
    for (const offered of Object.values(mode)) {
      this.#buttons[offered].ariaPressed = `${offered === changed}`;
    }
    if (changed === mode.live) publish('changePlayState', playState.pause);
    publish('modeChange', changed);
    if (changed === mode.search) publish('changePlayState', playState.pause);
    if (changed !== mode.live) return;
    publish('changePlayState', playState.play);
    // With four panels, this goes out for 0 to 3.
    for (let panel = 0; panel < this.#panels; panel++) publish('showOsd', panel);
  }

  #offer(): void {
    for (const offered of [mode.live, mode.search]) {
      this.#buttons[offered].classList.toggle('hide', !isModeAllowed(offered));
    }
  }
}
