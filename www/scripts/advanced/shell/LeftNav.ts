import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig, type Place } from '../core/elements';
import type { MessageArguments } from '../core/messages';
import { narrowWindow } from '../core/narrowWindow';
import { _ } from '../core/texts';
import { type Mode, mode } from '../core/types';
import { DynamicToolTips } from '../kit/DynamicToolTips';
import { makeResizable } from '../kit/pointer/makeResizable';
import { state } from '../state/state';
import { LeftNavTitle } from './LeftNavTitle';

/** Pixels, as in the style sheet. Narrower, the section buttons would lie over each other. */
const MIN_WIDTH = 160;
/** Milliseconds until a change of the column is announced: by then the page beside it has its new size. */
const LAYOUT_TIME = 2;

/**
 * The left column: its width, and whether it shows at all. The configuration begins with it, since its pages are found there. In a
 * narrow window, it lies over the page and only shows when the user asks for it.
 */
export class LeftNav {
  readonly #root: HTMLElement;
  #mode: Mode | undefined;
  #isShown = true;
  /** How it is in each mode that has room for it. */
  #wish: MessageArguments<'toggleLeftNav'> = [true];

  constructor({ node, title }: NodeConfig & { title?: Place }) {
    this.#root = elementOf(node);
    new LeftNavTitle({ node: title });
    new DynamicToolTips({ rootNode: this.#root });
    makeResizable(this.#root, {
      edges: { right: { label: _('Width of the column'), limits: () => [MIN_WIDTH, window.innerWidth / 2] } },
      outline: 'leftResizeHelper',
      onEnd: ({ width }) => publish('leftNavSizeChange', width),
    });
    subscribe('toggleLeftNav', (...wish) => {
      const isOverPage = this.#mode === mode.configuration && narrowWindow.matches;
      if (!isOverPage) this.#wish = wish;
      this.#toggle(wish[0], isOverPage ? false : wish[1]);
    });
    subscribe('changeLeftNavSize', (width) => this.#restore(width));
    subscribe('modeChange', (changed) => {
      if (changed === this.#mode) return;
      this.#mode = changed;
      // Nobody has asked for a list that stands in, so it leaves the column as the user has it.
      const isOpened = changed === mode.configuration && !state.modes.isStandIn;
      if (isOpened && !narrowWindow.matches) {
        this.#wish = [true];
        this.#toggle(true);
      }
      this.#giveRoom();
    });
    narrowWindow.addEventListener('change', () => this.#giveRoom()); // as when a tablet is turned
  }

  #toggle(isShown: boolean, isStored?: false): void {
    if (isShown === this.#isShown) return;
    this.#isShown = isShown;
    this.#root.hidden = !isShown;
    setTimeout(() => publish('leftNavSizeChange', this.#isShown ? this.#width : 0, isStored), LAYOUT_TIME);
  }

  /** As the user has chosen it: that is stored for all windows, and this one may have no room for it. */
  get #width(): number {
    return Number.parseFloat(this.#root.style.width) || this.#root.offsetWidth;
  }

  #restore(width: number): void {
    this.#wish = [width > 0];
    if (width === 0 && this.#mode === undefined) return; // the page may start into the configuration
    if (width > 0) this.#root.style.width = `${width}px`;
    this.#toggle(width > 0);
    publish('leftNavSizeChange', width, false);
  }

  #giveRoom(): void {
    if (this.#mode === mode.configuration) this.#toggle(!narrowWindow.matches, false);
    else this.#toggle(...this.#wish);
  }
}
