/*
 * Asks for the left column to be hidden or shown, and labels the button by the width that comes
 * back: a click leaves `#isShown` alone until `leftNavSizeChange` reports the outcome.
 */
import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { _ } from '../core/texts';

/** Hides and shows the left column, from the tool bar. */
export class HideShowNav {
  readonly #button: HTMLButtonElement;
  #isShown = true;

  constructor({ hideShowNav = 'hideShowNav' }: { hideShowNav?: Place } = {}) {
    this.#button = elementOf(hideShowNav) as HTMLButtonElement;
    this.#draw();
    this.#button.addEventListener('click', ({ detail }) => {
      // From the keyboard `detail` is 0, so that passes.
      if (detail !== 2) publish('toggleLeftNav', !this.#isShown); // a double click wants one change
    });
    subscribe('leftNavSizeChange', (width) => {
      this.#isShown = width > 0;
      this.#draw();
    });
  }

  #draw(): void {
    const name = this.#isShown ? _('Hide navigation') : _('Show navigation');
    this.#button.title = name;
    this.#button.ariaLabel = name;
  }
}
