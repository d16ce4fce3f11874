import { foldLetters } from '@brinmoor/localization/foldLetters';
import { html, render } from 'lit-html';
import { ifDefined } from 'lit-html/directives/if-defined.js';
import { type Column, canSort, type Order } from './Column';
import { chooseRows } from './chooseRows';
import { compare, orderAfterClick, type SortValues, sortValuesOf } from './ordering';
import { placeInOrder } from './placeInOrder';
import { TablePointer } from './TablePointer';

export type TableOptions<Row> = {
  columns: readonly Column<Row>[];
  /** Tells rows apart: a row with a known key takes the place of the former one. */
  keyOf: (row: Row) => string;
  order?: Order;
  /** The names of the columns that are hidden at first. */
  hidden?: Iterable<string>;
  /** Gives the element of a row its id, classes or tool tip, each time that the row is drawn. */
  decorate?: (element: HTMLTableRowElement, row: Row) => void;
  /** The user wants a row, by a click or the keyboard. The page answers with `select`, or doesn't. */
  onChoose?: (row: Row) => void;
  /** The rows have another order. */
  onSort?: () => void;
};

/** The element is inert when the row is gone, and only keeps its place. It is empty, and nowhere, until the row is first seen. */
type Entry<Row> = {
  row: Row;
  readonly element: HTMLTableRowElement;
  sortValues: SortValues;
  isEmpty: boolean;
};

/** So many rows appear in one frame, which takes some milliseconds. The rest follows in the next ones. */
const ROOM = 100;

/** Milliseconds of a frame: several tasks in one would have it lay out the rows of all of them. */
const FRAME = 16;

/**
 * A table that is sorted by its head and filtered by words. Its element stands in one that scrolls, where the head stays in
 * sight. Drawing a row anew touches that row alone: all others keep their focus, their ticks and their place.
 *
 * What the user aims at stays where it is. Once the pointer has been at the table, a row that changes is neither moved nor
 * hidden, until the user sorts, filters or comes back to the table. While the pointer is on the rows, new ones stand at the end,
 * and one that is gone leaves its place empty.
 */
export class Table<Row> {
  readonly #body: HTMLTableSectionElement;
  readonly #hidden: Set<string>;
  #order: Order;
  #words: readonly string[] = [];
  #selected: string | undefined;
  readonly #entries = new Map<string, Entry<Row>>();
  /** The same entries in their order, also those that the filter hides. */
  #sorted: Entry<Row>[] = [];
  readonly #pointer: TablePointer;
  /** How many rows may still appear in the running frame. */
  #room = ROOM;
  /** Those that are to be seen, and have yet to appear. */
  readonly #late = new Set<Entry<Row>>();
  /** Whether rows wait for their places. */
  #isMoving = false;
  /** Whether the rows are arranged anew as soon as the pointer leaves them. */
  #isRenewalDue = false;

  constructor(
    readonly element: HTMLTableElement,
    readonly options: TableOptions<Row>,
  ) {
    this.#order = options.order ?? [];
    this.#hidden = new Set(options.hidden);
    element.classList.add('table');
    this.#drawHead();
    this.#body = element.tBodies[0] ?? element.createTBody();
    this.#pointer = new TablePointer(element, this.#body, {
      onLeave: () => {
        this.#settle();
        if (this.#isRenewalDue) this.renew();
      },
      onPressed: (pressed) => {
        const row = this.rowAt(pressed);
        if (row) this.#draw(row);
      },
    });
    const { onChoose } = options;
    if (onChoose) {
      chooseRows(element, (chosen) => {
        const row = this.rowAt(chosen);
        if (row) onChoose(row);
      });
    }
  }

  /** All rows, also those that the filter hides, in their order. */
  get rows(): Row[] {
    return this.#present.map(({ row }) => row);
  }

  /** The rows that the filter leaves, in their order. */
  get shownRows(): Row[] {
    return this.#present
      .filter((entry) => !entry.element.hidden || this.#late.has(entry))
      .map(({ row }) => row);
  }

  /** The row that an element of the table belongs to, such as that over which a menu opens. */
  rowAt(element: Element): Row | undefined {
    const asked = element.closest('tr');
    return this.#present.find(({ element }) => element === asked)?.row;
  }

  get hiddenColumns(): string[] {
    return [...this.#hidden];
  }

  /**
   * Shows these rows and no others.
   * @param isChanged which of those that are there already have to be drawn anew; all of them unless told otherwise
   */
  setRows(rows: Iterable<Row>, isChanged: (row: Row) => boolean = () => true): void {
    const gone = new Map(this.#entries);
    for (const row of rows) {
      const key = this.options.keyOf(row);
      const known = gone.get(key);
      gone.delete(key);
      if (known?.row !== row || known.element.inert || isChanged(row)) this.#draw(row);
    }
    for (const { element } of gone.values()) element.inert = true;
    this.#settle();
  }

  /** Draws one row anew, or adds it. It finds its place at the end of the running task, with all others of that. */
  setRow(row: Row): void {
    if (this.#draw(row)) this.#settleSoon();
  }

  /** Marks one row and no other. Without a key, or with that of no row, none is marked. */
  select(key: string | undefined): void {
    if (this.#selected !== undefined) this.#markSelected(this.#selected, false);
    this.#selected = key;
    if (key !== undefined) this.#markSelected(key, true);
  }

  /** Leaves the rows whose texts hold every word, in whatever case. Columns that are hidden don't count. */
  filter(text: string): void {
    this.#words = foldLetters(text).split(/\s+/).filter(Boolean);
    for (const entry of this.#sorted) this.#hideOrShow(entry);
  }

  sort(order: Order): void {
    this.#order = order;
    this.#drawHead();
    this.#sortAnew();
    this.options.onSort?.();
  }

  /** Sorts and filters by what the rows say by now, for a user who did so before that was known. Waits for the pointer to leave them. */
  renew(): void {
    this.#isRenewalDue = this.#pointer.place === 'on rows';
    if (this.#isRenewalDue) return;
    for (const entry of this.#sorted) this.#hideOrShow(entry);
    this.#sortAnew();
  }

  /** Whether it depends on a column which rows are seen: they are sorted by it, or a word of the filter stands in one of its texts. */
  isDecidedBy(name: string, texts: readonly string[]): boolean {
    const isNamed = (word: string) => texts.some((text) => foldLetters(text).includes(word));
    return this.#order.some(([column]) => column === name) || this.#words.some(isNamed);
  }

  showColumn(name: string, isShown: boolean): void {
    if (isShown) this.#hidden.delete(name);
    else this.#hidden.add(name);
    this.#drawHead();
    for (const entry of this.#present) {
      this.#draw(entry.row);
      this.#hideOrShow(entry);
    }
  }

  get #present(): Entry<Row>[] {
    return this.#sorted.filter(({ element }) => !element.inert);
  }

  /** @returns whether the row may now belong elsewhere */
  #draw(row: Row): boolean {
    const { columns, keyOf } = this.options;
    const key = keyOf(row);
    const known = this.#entries.get(key);
    const element = known?.element ?? this.#createRow(key);
    if (element.inert) element.inert = false; // what stays as it is isn't touched
    // A press means what it has begun on, such as a box that was ticked then.
    if (known && !known.isEmpty && element !== this.#pointer.pressed) this.#fill(element, row);
    if (known && this.#pointer.place !== 'away') {
      known.row = row;
      return false;
    }
    const sortValues = sortValuesOf(row, columns, this.#order);
    const isMoved = !known || compare(known.sortValues, sortValues, this.#order) !== 0;
    const entry = Object.assign(known ?? { element, isEmpty: true }, { row, sortValues });
    this.#hideOrShow(entry);
    if (!known) {
      this.#entries.set(key, entry);
      this.#sorted.push(entry);
    }
    return isMoved;
  }

  #fill(element: HTMLTableRowElement, row: Row): void {
    const { columns, decorate } = this.options;
    const cells = columns.map((column) => {
      const content = column.cell ? column.cell(row) : column.text?.(row);
      return html`<td class=${classOf(column)} ?hidden=${this.#hidden.has(column.name)}>${content}</td>`;
    });
    render(cells, element);
    decorate?.(element, row);
  }

  #hideOrShow(entry: Entry<Row>): void {
    const { row, element } = entry;
    const isHidden = !this.#passes(row);
    this.#late.delete(entry);
    if (element.hidden === isHidden) return;
    if (!isHidden && (entry.isEmpty || !this.#takeRoom())) {
      this.#late.add(entry);
      if (entry.isEmpty) this.#settleSoon();
      return;
    }
    element.hidden = isHidden;
  }

  #takeRoom(): boolean {
    if (this.#room === ROOM) {
      setTimeout(() => {
        this.#room = ROOM;
        if (this.#late.size > 0) this.#place();
      }, FRAME);
    }
    this.#room = Math.max(0, this.#room - 1);
    return this.#room > 0;
  }

  /** From the first to the last, so that those the user sees already stay where they are. */
  #showLate(): void {
    for (const entry of this.#present) {
      if (!this.#late.has(entry)) continue;
      if (!this.#takeRoom()) return;
      this.#late.delete(entry);
      if (entry.isEmpty) this.#fill(entry.element, entry.row);
      entry.isEmpty = false;
      entry.element.hidden = false;
    }
  }

  #createRow(key: string): HTMLTableRowElement {
    const element = document.createElement('tr');
    element.hidden = true;
    if (this.options.onChoose) {
      element.tabIndex = -1;
      element.ariaSelected = `${key === this.#selected}`;
    }
    return element;
  }

  #settleSoon(): void {
    if (this.#isMoving) return;
    this.#isMoving = true;
    queueMicrotask(() => this.#isMoving && this.#settle());
  }

  /** Lets rows come and go, as far as the pointer allows it. */
  #settle(): void {
    this.#isMoving = false;
    if (this.#pointer.place === 'on rows') {
      this.#place();
      return;
    }
    for (const [key, entry] of this.#entries) {
      if (!entry.element.inert) continue;
      entry.element.remove();
      this.#entries.delete(key);
      this.#late.delete(entry);
    }
    this.#sorted = this.#present;
    this.#arrange();
  }

  #sortAnew(): void {
    for (const entry of this.#sorted) {
      entry.sortValues = sortValuesOf(entry.row, this.options.columns, this.#order);
    }
    this.#arrange();
  }

  #arrange(): void {
    this.#sorted.sort((one, other) => compare(one.sortValues, other.sortValues, this.#order));
    this.#place();
  }

  #place(): void {
    this.#showLate();
    placeInOrder(
      this.#body,
      this.#sorted.flatMap(({ element, isEmpty }) => (isEmpty ? [] : element)),
    );
  }

  #passes(row: Row): boolean {
    if (this.#words.length === 0) return true;
    const shown = this.options.columns.filter(({ name }) => !this.#hidden.has(name));
    const text = foldLetters(shown.map(({ text }) => text?.(row) ?? '').join('\n'));
    return this.#words.every((word) => text.includes(word));
  }

  #drawHead(): void {
    const [first] = this.#order;
    const heads = this.options.columns.map((column) => {
      const { name, title } = column;
      const onClick = () => this.sort(orderAfterClick(this.#order, name));
      return html`<th
        class=${classOf(column)}
        scope="col"
        aria-sort=${ifDefined(first?.[0] === name ? first[1] : undefined)}
        ?hidden=${this.#hidden.has(name)}
      >
        ${canSort(column) ? html`<button type="button" @click=${onClick}>${title}</button>` : title}
      </th>`;
    });
    render(html`<tr>${heads}</tr>`, this.element.tHead ?? this.element.createTHead());
  }

  #markSelected(key: string, isSelected: boolean): void {
    const element = this.#entries.get(key)?.element;
    if (element) element.ariaSelected = `${isSelected}`;
  }
}

const classOf = <Row>({ name, isPosition }: Column<Row>): string =>
  isPosition ? `${name} rowPosition` : name;
