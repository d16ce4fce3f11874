import { handOf } from '@brinmoor/presses';
import { html, nothing, render } from 'lit-html';
import { ifDefined } from 'lit-html/directives/if-defined.js';
import { endWithEscape } from '../escape';
import { glyph } from '../glyph';
import { tellClickBeside } from './clicksBeside';
import type { MenuEntries, MenuEntry, MenuOptions, MenuPlace } from './entries';
import { findByKey } from './findByKey';
import { placeBeside, placeMenu } from './placeMenu';

/**
 * How long the pointer rests on an entry before the menu beside it opens, or that of another entry closes, in milliseconds.
 * On the way there the pointer crosses other entries.
 */
const REST_TIME = 150;

/** How far outside the mouse may be before it has left the menu, in pixels. */
const LEAVE_REACH = 16;

/** One list of entries. All but the first one stand beside an entry of the one before. */
type Level = { readonly element: HTMLElement; readonly opener?: HTMLElement; readonly entry?: MenuEntry };

/** An open menu, with those beside its entries. It lies on a layer that takes every click beside it. */
export class Menu {
  readonly #options: MenuOptions;
  readonly #layer = document.createElement('div');
  readonly #levels: Level[] = [];
  readonly #over = new AbortController();
  readonly #focused = document.activeElement;
  readonly #leaveEscape: () => void;
  #pointed: readonly MenuEntry[] = [];
  #wasEntered = false;
  #underPointer: HTMLElement | undefined;
  #rest: ReturnType<typeof setTimeout> | undefined;

  constructor(entries: MenuEntries, place: MenuPlace, options: MenuOptions, host: HTMLElement) {
    this.#options = options;
    this.#layer.className = 'menuLayer';
    this.#listen(host);
    host.append(this.#layer);
    const { element } = this.#addLevel(entries, { label: options.label, className: options.className });
    placeMenu(element, place);
    this.#leaveEscape = endWithEscape('menu', () => this.close());
    if (options.isByKeyboard) focusFirst(element);
    else element.focus({ preventScroll: true });
  }

  /** Does nothing when it is closed already. */
  close(): void {
    if (this.#over.signal.aborted) return;
    this.#over.abort();
    clearTimeout(this.#rest);
    this.#leaveEscape();
    this.#layer.remove();
    if (this.#focused instanceof HTMLElement) this.#focused.focus({ preventScroll: true });
    this.#tellPointed([]);
    this.#options.onHidden?.();
  }

  #listen(host: HTMLElement) {
    const { signal } = this.#over;
    const layer = this.#layer;
    const isBeside = ({ target }: Event) => target === layer;
    // A press would take the focus out of the menu before its click closes it.
    layer.addEventListener('mousedown', (event) => event.preventDefault());
    layer.addEventListener('click', (event) => {
      if (!isBeside(event)) return;
      tellClickBeside(event);
      this.close();
    });
    layer.addEventListener('contextmenu', (event) => {
      event.preventDefault();
      event.stopPropagation();
      if (isBeside(event)) this.close();
    });
    layer.addEventListener('pointermove', (event) => this.#onMove(event));
    layer.addEventListener('keydown', (event) => this.#onKeyDown(event));
    addEventListener('resize', () => this.close(), { signal });
    host.addEventListener('close', () => this.close(), { signal }); // the dialog in which it lies
  }

  #onMove(move: PointerEvent) {
    const { clientX: x, clientY: y } = move;
    if (handOf(move) !== 'mouse' || !this.#options.hidesOnLeave) return;
    const isNear = (reach: number) =>
      this.#levels.some(({ element }) => {
        const { left, right, top, bottom } = element.getBoundingClientRect();
        return x >= left - reach && x <= right + reach && y >= top - reach && y <= bottom + reach;
      });
    this.#wasEntered ||= isNear(0);
    if (this.#wasEntered && !isNear(LEAVE_REACH)) this.close();
  }

  #onKeyDown(event: KeyboardEvent) {
    const depth = this.#levels.findIndex(({ element }) => element.contains(document.activeElement));
    const level = this.#levels[depth];
    if (!level) return;
    if (event.key === 'Tab') return this.close(); // the focus goes on from where it was
    if (event.key === 'ArrowLeft' && level.opener) {
      level.opener.focus();
      this.#closeFrom(depth);
    } else if (event.key === 'ArrowRight') {
      const entry = document.activeElement;
      if (!entry?.matches('[aria-haspopup]')) return;
      if (entry instanceof HTMLElement) entry.click();
    } else {
      const next = findByKey(event, [...level.element.querySelectorAll<HTMLElement>('button')]);
      if (!next) return;
      next.focus();
    }
    event.preventDefault();
  }

  #addLevel(
    entries: MenuEntries,
    {
      opener,
      entry,
      label,
      className = '',
    }: { opener?: HTMLElement; entry?: MenuEntry; label?: string; className?: string },
  ): Level {
    const depth = this.#levels.length;
    const element = document.createElement('div');
    element.className = `menu ${className}`;
    element.role = 'menu';
    element.tabIndex = -1;
    if (label) element.ariaLabel = label;
    render(
      entries.map((item) => (item === 'separator' ? html`<hr>` : this.#draw(item, depth))),
      element,
    );
    this.#layer.append(element);
    const level = { element, opener, entry };
    this.#levels.push(level);
    return level;
  }

  #draw(entry: MenuEntry, depth: number) {
    const { text, checked, disabled, entries } = entry;
    const buttonOf = (event: Event) => event.currentTarget as HTMLElement;
    return html`
      <button
        type="button"
        role=${checked === undefined ? 'menuitem' : 'menuitemcheckbox'}
        tabindex="-1"
        aria-checked=${ifDefined(checked)}
        aria-disabled=${disabled ? 'true' : nothing}
        aria-haspopup=${entries ? 'menu' : nothing}
        aria-expanded=${entries ? 'false' : nothing}
        @pointermove=${(event: Event) => this.#onPointer(buttonOf(event), entry, depth)}
        @focus=${() => this.#tellPointed([...this.#openersTo(depth), entry])}
        @click=${(event: MouseEvent) => this.#onClick(event, buttonOf(event), entry, depth)}
      >${checked ? glyph('check') : nothing}<span>${text}</span></button>
    `;
  }

  /** Only a pointer that moves chooses: a list that the keys scroll beneath it would bring other entries there. */
  #onPointer(button: HTMLElement, entry: MenuEntry, depth: number) {
    if (this.#underPointer === button) return;
    this.#underPointer = button;
    button.focus({ preventScroll: true });
    clearTimeout(this.#rest);
    this.#rest = setTimeout(() => this.#expand(button, entry, depth), REST_TIME);
  }

  #onClick(click: MouseEvent, button: HTMLElement, entry: MenuEntry, depth: number) {
    if (entry.disabled) return;
    if (!entry.entries) {
      this.close();
      entry.onChoose?.();
      return;
    }
    button.focus({ preventScroll: true }); // a finger brings no focus
    this.#expand(button, entry, depth);
    if (!handOf(click)) focusFirst(this.#levels[depth + 1]?.element);
  }

  /** Opens the menu beside an entry, where it has one, in place of what another entry of its list has opened. */
  #expand(opener: HTMLElement, entry: MenuEntry, depth: number) {
    clearTimeout(this.#rest);
    if (this.#levels[depth + 1]?.opener === opener) return this.#closeFrom(depth + 2);
    this.#closeFrom(depth + 1);
    if (!entry.entries || entry.disabled) return;
    const { element } = this.#addLevel(entry.entries, { opener, entry, label: entry.text });
    opener.ariaExpanded = 'true';
    placeBeside(element, opener);
  }

  #closeFrom(depth: number) {
    for (const { element, opener } of this.#levels.splice(depth)) {
      element.remove();
      if (opener) opener.ariaExpanded = 'false';
    }
  }

  /** The entries beside which the lists down to this one stand. */
  #openersTo = (depth: number) => this.#levels.slice(1, depth + 1).flatMap(({ entry }) => entry ?? []);

  #tellPointed(pointed: readonly MenuEntry[]) {
    const before = this.#pointed;
    this.#pointed = pointed;
    for (const entry of before) if (!pointed.includes(entry)) entry.onPoint?.(false);
    for (const entry of pointed) if (!before.includes(entry)) entry.onPoint?.(true);
  }
}

const focusFirst = (menu: HTMLElement | undefined) =>
  menu?.querySelector('button')?.focus({ preventScroll: true });
