import { html, type TemplateResult } from 'lit-html';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { endWithEscape } from './escape';
import { type GlyphName, glyph } from './glyph';
import { keepInWindow, makeMovable } from './pointer/makeMovable';
import { makeResizable, type Size } from './pointer/makeResizable';

export type DialogConfig = NodeConfig & {
  /** By this name messages show and hide it. */
  name?: string;
  /** In pixels. Without it, the user can't resize the dialog. */
  leastSize?: Size;
  /** Comes at every step while the user resizes it. */
  onResize?: (size: Size) => void;
  /** Ends the dialog, which otherwise stays as long as the page. */
  signal?: AbortSignal;
};

/** The tool bar and the left column lie on this level, and every page dialog above them. */
const BASE_LEVEL = 25;

/** The page dialogs that are shown, the one in front first. */
const stack: Dialog[] = [];

let count = 0;

/**
 * What every page dialog begins with: a title, by which it is moved, and a control that closes it. An owner draws it into
 * its element before it creates the `Dialog`.
 */
export const dialogTitle = (picture: GlyphName, title: string): TemplateResult => html`
  <header class="dialogTitle">
    ${glyph(picture)}
    <h2 class="dialogTitleContent">${title}</h2>
    <button class="dialogClose" type="button" title=${_('Close')}>${glyph('clear')}</button>
  </header>
`;

/** Makes an element of the page a dialog that stays open beside the video. Messages with its name show and hide it. */
export class Dialog {
  readonly #name: string;
  readonly #node: HTMLElement;
  readonly #title: HTMLElement;
  #isShowing = false;
  #opener: Element | null = null;
  #leaveEscape = () => {};

  constructor({ node, name = '', leastSize, onResize, signal }: DialogConfig) {
    this.#name = name;
    this.#node = elementOf(node);
    this.#title = this.#node.querySelector<HTMLElement>('.dialogTitle') ?? this.#node;
    this.#node.hidden = true;
    this.#describe();

    makeMovable(this.#node, { handle: this.#title });
    if (leastSize) this.#makeResizable(leastSize, onResize);
    // It may have been hidden, or narrower, when the window became smaller.
    const stay = () => this.#isShowing && keepInWindow(this.#node, this.#title);
    const observer = new ResizeObserver(stay);
    observer.observe(this.#node);
    addEventListener('resize', stay, { signal });

    this.#node.addEventListener('click', ({ target }) => {
      if (target instanceof Element && target.closest('.dialogClose')) this.#hide();
    });
    // Screen readers click without a press, and the keyboard moves the focus into what may lie beneath another dialog.
    for (const type of ['pointerdown', 'click', 'focusin']) {
      this.#node.addEventListener(type, () => this.#isShowing && this.#bringToFront());
    }

    subscribe('showDialog', (asked) => asked === name && this.#show(), signal);
    subscribe('hideDialog', (asked) => asked === name && this.#hide(), signal);
    signal?.addEventListener('abort', () => {
      this.#hide();
      observer.disconnect();
    });
  }

  #describe() {
    const text = this.#node.querySelector('.dialogTitleContent');
    this.#node.role = 'dialog';
    this.#node.tabIndex = -1;
    if (!text) return;
    text.id ||= `dialogTitle${++count}`;
    this.#node.setAttribute('aria-labelledby', text.id);
  }

  #makeResizable({ width, height }: Size, onStep?: (size: Size) => void) {
    const place = () => this.#node.getBoundingClientRect();
    makeResizable(this.#node, {
      edges: {
        right: {
          label: _('Width'),
          limits: () => [width, document.documentElement.clientWidth - place().left],
        },
        bottom: {
          label: _('Height'),
          limits: () => [height, document.documentElement.clientHeight - place().top],
        },
      },
      onStep,
    });
  }

  #show() {
    if (this.#isShowing) return;
    this.#isShowing = true;
    this.#opener = document.activeElement;
    this.#node.hidden = false;
    publish('dialogShown', this.#name);
    // Somebody who heard of it may have hidden it already.
    if (!this.#isShowing) return;
    this.#bringToFront();
    this.#node.focus({ preventScroll: true });
  }

  #hide() {
    if (!this.#isShowing) return;
    this.#isShowing = false;
    const hadFocus = this.#node.contains(document.activeElement);
    this.#node.hidden = true;
    this.#leaveEscape();
    removeFromStack(this);
    publish('dialogHidden', this.#name);
    if (hadFocus && !this.#isShowing && this.#opener instanceof HTMLElement)
      this.#opener.focus({ preventScroll: true });
  }

  #bringToFront() {
    if (stack[0] === this) return;
    removeFromStack(this);
    stack.unshift(this);
    for (const [index, dialog] of stack.entries()) {
      dialog.#node.style.zIndex = `${BASE_LEVEL + stack.length - index}`;
    }
    this.#leaveEscape();
    // What is open on another page of the configuration isn't meant.
    const isSeen = () => this.#node.getClientRects().length > 0;
    this.#leaveEscape = endWithEscape('pageDialog', () => this.#hide(), isSeen);
  }
}

function removeFromStack(dialog: Dialog): void {
  const index = stack.indexOf(dialog);
  if (index >= 0) stack.splice(index, 1);
}
