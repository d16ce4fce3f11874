import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { _ } from '../core/texts';
import { type Mode, mode } from '../core/types';

/** Hides and shows the left column, from the tool bar. The configuration can't do without the column. */
export class HideShowNav {
  readonly #button: HTMLButtonElement;
  #mode: Mode = mode.configuration;
  #isShown = true;

  constructor({ hideShowNav }: { hideShowNav: Place }) {
    this.#button = elementOf(hideShowNav) as HTMLButtonElement;
    this.#draw();
    this.#button.addEventListener('click', () => publish('toggleLeftNav', !this.#isShown));
    subscribe('leftNavSizeChange', (width) => {
      this.#isShown = width > 0;
      this.#draw();
    });
    subscribe('modeChange', (changed) => {
      this.#mode = changed;
      this.#draw();
    });
  }

  #draw(): void {
    const name = this.#isShown ? _('Hide navigation') : _('Show navigation');
    this.#button.title = name;
    this.#button.ariaLabel = name;
    this.#button.disabled = this.#mode === mode.configuration;
  }
}
