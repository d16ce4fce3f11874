import { handOf } from '@brinmoor/presses';
import { render } from 'lit-html';
import { makeDragSource } from '../drag/makeDragSource';
import { drawRows, type RowElement, type TreeMemory } from './drawRows';
import { findByKey } from './findByKey';
import { RowMarks } from './RowMarks';
import { isOpen, type PlacedRow, placeRows, type TreeRow } from './TreeRow';

type TreeOptions = {
  /** Names the tree for those who can't see it. */
  label: string;
  /** Opens what hides a row, whenever the row gets its mark. */
  opensToMarked?: boolean;
  /** A double click on a row shows or hides what is below it. */
  turnsByDoubleClick?: boolean;
  signal?: AbortSignal;
};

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
  /** Those that no closed row hides, from the first to the last. */
  #seen: readonly PlacedRow<Item>[] = [];
  #elements: ReadonlyMap<string, RowElement<Item>> = new Map();
  readonly #marks = new RowMarks<Item>();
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
    this.#rows = placeRows(rows);
    this.#marks.setRows(this.#rows);
    this.#render();
  }

  /** Marks the rows that have one of these marks, and no others. It touches only those whose mark changes. */
  mark(marks: ReadonlySet<string>): void {
    const { added, removed } = this.#marks.setMarks(marks);
    for (const placed of [...removed, ...added]) this.#showMark(placed);
    if (this.#options.opensToMarked) this.#openTo(added);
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
    if (next) this.#elements.get(next.path)?.focus();
  }

  #choose(placed: PlacedRow<Item>): void {
    const { onClick, onOpen, isDisabled } = placed.row;
    if (isDisabled) return;
    if (!onClick && !onOpen) this.#toggle(placed);
    onClick?.();
    onOpen?.();
  }

  #toggle({ row, path, children }: PlacedRow<Item>): void {
    if (children.length === 0 || row.isLocked) return;
    this.#turn(path);
    this.#render();
  }

  #turn(path: string): void {
    if (!this.#turned.delete(path)) this.#turned.add(path);
  }

  #openTo(rows: readonly PlacedRow<Item>[]): void {
    let hasOpened = false;
    for (const { parent } of rows) {
      for (let above = parent; above; above = above.parent) {
        if (above.row.isLocked || isOpen(above, this.#turned)) continue;
        this.#turn(above.path);
        hasOpened = true;
      }
    }
    if (hasOpened) this.#render();
  }

  #render(): void {
    const hadFocus = this.node.contains(document.activeElement);
    const seenBefore = this.#seen;
    const listSeen = (rows: readonly PlacedRow<Item>[]): PlacedRow<Item>[] =>
      rows.flatMap((placed) => [placed, ...(isOpen(placed, this.#turned) ? listSeen(placed.children) : [])]);
    this.#seen = listSeen(this.#rows);
    this.node.hidden = this.#rows.length === 0;
    render(drawRows(this.#rows, { turned: this.#turned, places: this.#places }), this.node);
    const elements = this.node.querySelectorAll<RowElement<Item>>('[role=treeitem]');
    this.#elements = new Map(Array.from(elements, (element) => [element.placed.path, element]));
    for (const placed of this.#seen) if (placed.row.marks) this.#showMark(placed);
    this.#keepTabStop(seenBefore);
    if (hadFocus && !this.node.contains(document.activeElement)) {
      this.#elements.get(this.#current?.path ?? '')?.focus();
    }
  }

  /** The mark stands outside of the templates, so that it can change without them. */
  #showMark(placed: PlacedRow<Item>): void {
    const element = this.#elements.get(placed.path);
    if (!element) return;
    const isMarked = this.#marks.isMarked(placed);
    // A row that is drawn with other classes has lost this one.
    if (element.classList.contains('selected') === isMarked && element.ariaSelected !== null) return;
    element.classList.toggle('selected', isMarked);
    element.ariaSelected = `${isMarked}`;
  }

  /** Where the row of the tab stop has gone, its neighbour takes its part, or else the one above it. */
  #keepTabStop(seenBefore: readonly PlacedRow<Item>[]): void {
    const place = seenBefore.findIndex(({ path }) => path === this.#current?.path);
    const parent = this.#current?.parent?.path;
    const neighbours = [this.#seen[place], this.#seen[place - 1]];
    let row = this.#current;
    if (row && !this.#elements.has(row.path))
      row = neighbours.find((near) => near?.parent?.path === parent) ?? row;
    while (row && !this.#elements.has(row.path)) row = row.parent;
    const next = this.#elements.get(row?.path ?? '')?.placed ?? this.#seen[0];
    this.#current = undefined;
    if (next) this.#moveTabStop(next);
  }

  #moveTabStop(placed: PlacedRow<Item>): void {
    const before = this.#elements.get(this.#current?.path ?? '');
    if (before) before.tabIndex = -1;
    this.#current = placed;
    const element = this.#elements.get(placed.path);
    if (element) element.tabIndex = 0;
  }

  #elementAt = (element: Element): RowElement<Item> | null =>
    element.closest<RowElement<Item>>('[role=treeitem]');
}

const isExpander = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.listExpand') !== null;

const isTickArea = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('.tickArea') !== null;
