import { handOf } from '@brinmoor/presses';
import { render } from 'lit-html';
import { makeDragSource } from '../drag/makeDragSource';
import { type Drawing, drawRows, type RowElement, type TreeMemory } from './drawRows';
import { findByKey } from './findByKey';
import { flatten, isOpen, listSome, type PlacedRow, placeRows, renew, type TreeRow } from './TreeRow';

type TreeOptions = {
  /** Names the tree for those who can't see it. */
  label: string;
  /** Opens what hides a row, whenever the row gets its mark. */
  opensToMarked?: boolean;
  /** A double click on a row shows or hides what is below it. */
  turnsByDoubleClick?: boolean;
  signal?: AbortSignal;
};

/** So many rows are made in one task, which takes some milliseconds. The rest follows in the next ones. */
const ROOM = 150;

/** Neither a finger nor a screen reader clicks twice. */
const opensAtOnce = (click: MouseEvent): boolean => ['finger', undefined].includes(handOf(click));

/**
 * Rows that open and close, and can be chosen, dragged and marked. The whole tree is one stop of the Tab key; arrows and
 * letters lead through it. What is closed stays so when the tree is drawn anew.
 */
export class Tree<Item = unknown> {
  readonly node: HTMLElement;
  readonly #options: TreeOptions;
  readonly #turned = new Set<string>();
  readonly #places: TreeMemory['places'] = new Map();
  #rows: readonly PlacedRow<Item>[] = [];
  /** Those of which it has to be asked yet what is below them now. */
  readonly #unlisted = new Set<PlacedRow<Item>>();
  /** Those that no closed row hides, from the first to the last. */
  #seen: readonly PlacedRow<Item>[] = [];
  #rest: ReturnType<typeof setTimeout> | undefined;
  #marks: ReadonlySet<string> = new Set();
  /** The row that has the focus, or gets it with the Tab key. */
  #current: PlacedRow<Item> | undefined;
  /** The row that was clicked last, and how often in quick succession: the rows may have moved between two clicks. */
  #clicked = { path: '', times: 0 };

  constructor(node: HTMLElement, options: TreeOptions) {
    this.node = node;
    this.#options = options;
    node.classList.add('tree');
    node.role = 'tree';
    node.ariaLabel = options.label;
    node.ariaMultiSelectable = 'true';
    node.hidden = true; // a tree without rows is none
    this.#followUser();
  }

  draw(rows: readonly TreeRow<Item>[]): void {
    const before = this.#rows;
    this.#rows = placeRows(rows, before, this.#unlisted);
    const isSame = this.#rows === before && !before.some(({ isStale }) => isStale);
    if (!isSame || this.#unlisted.size > 0) this.#drawSome();
  }

  /** Marks the rows that have one of these marks, and no others. It touches only those whose mark changes. */
  mark(marks: ReadonlySet<string>): void {
    const { opensToMarked } = this.#options;
    while (opensToMarked && this.#unlisted.size > 0) listSome(this.#unlisted); // the marked row may be among them
    const before = this.#marks;
    this.#marks = marks;
    const changed = flatten(this.#rows).filter(({ row }) =>
      row.marks?.some((mark) => marks.has(mark) !== before.has(mark)),
    );
    for (const placed of changed) this.#showMark(placed);
    if (opensToMarked) this.#openTo(changed.filter((placed) => this.#isMarked(placed)));
  }

  /** What the row of an element stands for. */
  itemAt(element: Element): Item | undefined {
    return this.#elementAt(element)?.placed.row.item;
  }

  #followUser(): void {
    const { signal } = this.#options;
    const node = this.node;
    const listen = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      handler: (event: HTMLElementEventMap[Name], placed: PlacedRow<Item>) => void,
    ) =>
      node.addEventListener(
        name,
        (event) => {
          const placed = event.target instanceof Element && this.#elementAt(event.target)?.placed;
          if (placed) handler(event, placed);
        },
        { signal },
      );
    listen('click', (event, placed) => this.#onClick(event, placed));
    listen('dblclick', (event, placed) => {
      const { onOpen, isDisabled } = placed.row;
      if (opensAtOnce(event) || isDisabled || isExpander(event.target) || this.#clicked.times < 2) return;
      onOpen?.();
      if (this.#options.turnsByDoubleClick) this.#toggle(placed);
    });
    listen('keydown', (event, placed) => this.#onKey(event, placed));
    listen('focusin', (_event, placed) => this.#moveTabStop(placed));
    const load = (pressed: Element) => {
      const element = this.#elementAt(pressed);
      const cargo = element?.placed.row.cargo;
      return element && cargo ? { element, cargo } : undefined;
    };
    makeDragSource(node, load, { isInList: true, signal });
  }

  #onClick(click: MouseEvent, placed: PlacedRow<Item>): void {
    const { target, detail } = click;
    const { row, path } = placed;
    const isAgain = detail > 1 && path === this.#clicked.path;
    this.#clicked = { path, times: isAgain ? this.#clicked.times + 1 : 1 };
    if (isExpander(target)) this.#toggle(placed);
    else if (row.onTick && !row.isTickLocked && isTickArea(target)) row.onTick();
    else if (isAgain || row.isDisabled) return;
    else if (!row.onClick && !row.onOpen) this.#toggle(placed);
    else {
      row.onClick?.();
      if (opensAtOnce(click)) row.onOpen?.();
    }
  }

  #onKey(event: KeyboardEvent, placed: PlacedRow<Item>): void {
    const { key, ctrlKey, altKey, metaKey } = event;
    if (ctrlKey || altKey || metaKey) return;
    const { row, parent, children } = placed;
    const showsChildren = isOpen(placed, this.#turned);
    let next: PlacedRow<Item> | undefined;
    if (key === ' ' && row.onTick) {
      if (!row.isTickLocked) row.onTick();
    } else if (key === 'Enter' || (key === ' ' && !row.cargo)) this.#choose(placed);
    else if (key === ' ')
      return; // it picks the row up
    else if (key === 'ArrowRight' && !showsChildren) this.#toggle(placed);
    else if (key === 'ArrowRight') next = children[0];
    else if (key === 'ArrowLeft' && showsChildren) this.#toggle(placed);
    else if (key === 'ArrowLeft') next = parent;
    else {
      next = findByKey(key, placed, this.#seen);
      if (!next && !key.startsWith('Arrow')) return;
    }
    event.preventDefault();
    if (next && !this.#elementOf(next)) this.#render(Number.POSITIVE_INFINITY);
    this.#elementOf(next)?.focus();
  }

  #choose(placed: PlacedRow<Item>): void {
    const { onClick, onOpen, isDisabled } = placed.row;
    if (isDisabled) return;
    if (!onClick && !onOpen) this.#toggle(placed);
    onClick?.();
    onOpen?.();
  }

  #toggle(placed: PlacedRow<Item>): void {
    if (placed.children.length === 0 || placed.row.isLocked) return;
    this.#turn(placed);
    this.#render();
  }

  #turn(placed: PlacedRow<Item>): void {
    if (!this.#turned.delete(placed.path)) this.#turned.add(placed.path);
    renew(placed);
  }

  #openTo(rows: readonly PlacedRow<Item>[]): void {
    let hasOpened = false;
    for (const { parent } of rows) {
      for (let above = parent; above; above = above.parent) {
        if (above.row.isLocked || isOpen(above, this.#turned)) continue;
        this.#turn(above);
        hasOpened = true;
      }
    }
    if (hasOpened) this.#render();
  }

  #drawSome(): void {
    listSome(this.#unlisted);
    this.#render();
  }

  /** @param room how many rows may be made */
  #render(room = ROOM): void {
    clearTimeout(this.#rest);
    const hadFocus = this.node.contains(document.activeElement);
    const seenBefore = this.#seen;
    this.#seen = flatten(this.#rows, (placed) => isOpen(placed, this.#turned));
    this.node.hidden = this.#rows.length === 0;
    const drawing: Drawing<Item> = {
      turned: this.#turned,
      places: this.#places,
      isThere: (placed) => this.#elementOf(placed) !== undefined,
      unlisted: this.#unlisted,
      room,
      redrawn: 0,
      drawn: [],
      unfinished: new Set(),
    };
    render(drawRows(this.#rows, drawing), this.node);
    for (const placed of drawing.drawn) if (placed.row.marks) this.#showMark(placed);
    this.#keepTabStop(seenBefore);
    if (hadFocus && !this.node.contains(document.activeElement)) this.#elementOf(this.#current)?.focus();
    for (const parent of drawing.unfinished) renew(parent);
    if (drawing.unfinished.size + this.#unlisted.size > 0) {
      this.#rest = setTimeout(() => this.#drawSome());
    }
  }

  /** The element of a row, unless that is hidden or yet to be drawn. */
  #elementOf(placed: PlacedRow<Item> | undefined): HTMLElement | undefined {
    return placed?.element && this.node.contains(placed.element) ? placed.element : undefined;
  }

  #isMarked({ row }: PlacedRow<Item>): boolean {
    return row.marks?.some((mark) => this.#marks.has(mark)) ?? false;
  }

  /** The mark stands outside of the templates, so that it can change without them. */
  #showMark(placed: PlacedRow<Item>): void {
    const element = this.#elementOf(placed);
    if (!element) return;
    const isMarked = this.#isMarked(placed);
    // A row that is drawn with other classes has lost this one.
    if (element.classList.contains('selected') === isMarked && element.ariaSelected !== null) return;
    element.classList.toggle('selected', isMarked);
    element.ariaSelected = `${isMarked}`;
  }

  /** Where the row of the tab stop has gone, its neighbour takes its part, or else the one above it. */
  #keepTabStop(seenBefore: readonly PlacedRow<Item>[]): void {
    let row = this.#current;
    if (row && !this.#elementOf(row)) {
      const place = seenBefore.indexOf(row);
      const { parent } = row;
      const neighbours = [this.#seen[place], this.#seen[place - 1]];
      row = neighbours.find((near) => near && near.parent === parent && this.#elementOf(near)) ?? row;
    }
    while (row && !this.#elementOf(row)) row = row.parent;
    const next = row ?? this.#seen[0];
    this.#current = undefined;
    if (next) this.#moveTabStop(next);
  }

  #moveTabStop(placed: PlacedRow<Item>): void {
    const before = this.#elementOf(this.#current);
    if (before) before.tabIndex = -1;
    this.#current = placed;
    const element = this.#elementOf(placed);
    if (element) element.tabIndex = 0;
  }

  #elementAt = (element: Element): RowElement<Item> | null =>
    element.closest<RowElement<Item>>('[role=treeitem]');
}

const isExpander = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.listExpand') !== null;

const isTickArea = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.tickArea') !== null;
