import { PRODUCT_NAME } from '../core/brand';
import { publish, subscribe } from '../core/bus';
import { _ } from '../core/texts';
import { type Mode, mode, type Sidebar, sidebar } from '../core/types';

/** Milliseconds of quiet after which a change of the window's size is announced. */
const QUIET = 10;
/** How often an announcement may be put off: a long drag of the window's edge must show on the way, too. */
const MAX_DELAYS = 10;

/** Titles the document, and announces changes of the window's size. Published as `window`. */
export class WindowWidget {
  #mode: Mode = mode.live;
  #section: Sidebar = sidebar.cameras;
  #timer: number | undefined;
  #delays = 0;

  constructor() {
    this.#writeTitle();
    subscribe('modeChange', (changed) => {
      if (changed === this.#mode) return;
      this.#mode = changed;
      this.#writeTitle();
    });
    subscribe('sideBarChange', (section) => {
      if (section === this.#section) return;
      this.#section = section;
      this.#writeTitle();
    });
    subscribe('quickReplayHashParsed', () => {
      document.title = _('brinmoorReplay');
    });
    window.addEventListener('resize', () => this.#onResize());
  }

  #writeTitle(): void {
    document.title = _(PRODUCT_NAME) + _(' Advanced Interface - ') + describe(this.#mode, this.#section);
  }

  #onResize(): void {
    if (this.#timer !== undefined) this.#delays++;
    clearTimeout(this.#timer);
    if (this.#delays > MAX_DELAYS) this.#announce();
    else this.#timer = window.setTimeout(() => this.#announce(), QUIET);
  }

  #announce(): void {
    this.#delays = 0;
    this.#timer = undefined;
    publish('windowResized', window.innerWidth, window.innerHeight);
  }
}

/** What follows the name of the client; nothing for what has no name of its own. */
function describe(current: Mode, section: Sidebar): string {
  if (current === mode.search) return _('Search');
  if (current !== mode.live) return '';
  if (section === sidebar.cameras) return _('Live Cameras');
  return section === sidebar.views ? _('Live Views') : '';
}
