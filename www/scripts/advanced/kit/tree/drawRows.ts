import { html, noChange, nothing, type TemplateResult } from 'lit-html';
import { Directive, directive, type ElementPart } from 'lit-html/directive.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { _ } from '../../core/texts';
import { glyph } from '../glyph';
import { isOpen, type PlacedRow } from './TreeRow';

/** To move so many rows takes some milliseconds. */
const MOST_REDRAWN = 1000;

/** The element of a row carries its place. */
export type RowElement<Item> = HTMLElement & { placed: PlacedRow<Item> };

/** What a tree remembers from one drawing to the next. */
export type TreeMemory = {
  /** The paths of the rows that are no longer as they started, open or closed. */
  readonly turned: ReadonlySet<string>;
  /**
   * By the path of the row around them, the paths of all rows that have been there. One that is gone keeps its empty place:
   * `repeat` leaves a comment behind for all that it removes, and a page that stays open for weeks would gather them.
   */
  readonly places: Map<string, Set<string>>;
};

/** One drawing of a tree. */
export type Drawing<Item> = TreeMemory & {
  readonly isThere: (placed: PlacedRow<Item>) => boolean;
  /** Those of which nobody knows yet what is below them. */
  readonly unlisted: ReadonlySet<PlacedRow<Item>>;
  /** How many rows may still be made. */
  room: number;
  /** How many rows stand in the long branches that were drawn anew. */
  redrawn: number;
  /** The rows that were drawn. */
  readonly drawn: PlacedRow<Item>[];
  /** The rows around those that had no room, or have to wait. */
  readonly unfinished: Set<PlacedRow<Item> | undefined>;
};

/** Has a row and its element know each other. */
const standFor = directive(
  class extends Directive {
    render(_placed: PlacedRow): unknown {
      return noChange;
    }

    override update({ element }: ElementPart, [placed]: [PlacedRow]): unknown {
      placed.element = Object.assign(element as HTMLElement, { placed });
      return noChange;
    }
  },
);

/** @param parent the row around these */
export function drawRows<Item>(
  rows: readonly PlacedRow<Item>[],
  memory: Drawing<Item>,
  parent?: PlacedRow<Item>,
): unknown {
  const place = parent?.path ?? '';
  const known = memory.places.get(place) ?? new Set();
  memory.places.set(place, known);
  const fits = (placed: PlacedRow<Item>) => !memory.unlisted.has(placed) && memory.room-- > 0;
  const fitting = rows.filter((placed) => memory.isThere(placed) || fits(placed));
  if (fitting.length < rows.length) memory.unfinished.add(parent);
  const present = new Map(fitting.map((placed) => [placed.path, placed]));
  for (const path of present.keys()) known.add(path);
  const gone = [...known].filter((path) => !present.has(path));
  return repeat(
    [...present.keys(), ...gone],
    (path) => path,
    (path) => {
      const placed = present.get(path);
      if (!placed) return nothing;
      if (!memory.isThere(placed)) return drawRow(placed, memory);
      if (!placed.isStale) return noChange;
      if (!mustWait(placed, memory)) return drawRow(placed, memory);
      memory.unfinished.add(parent);
      return noChange;
    },
  );
}

/**
 * Of many long branches that change together, as when all are sorted, some are drawn in each task. The first one never waits, nor does
 * whatever is around others, so that each task gets further.
 */
function mustWait<Item>(placed: PlacedRow<Item>, memory: Drawing<Item>): boolean {
  const { children } = placed;
  if (!isOpen(placed, memory.turned) || children.some(({ row }) => row.children)) return false;
  if (memory.redrawn > MOST_REDRAWN) return true;
  memory.redrawn += children.length;
  return false;
}

function drawRow<Item>(placed: PlacedRow<Item>, memory: Drawing<Item>): TemplateResult {
  const { row, children, path } = placed;
  const showsChildren = isOpen(placed, memory.turned);
  if (!showsChildren) memory.places.delete(path);
  placed.isStale = false;
  memory.drawn.push(placed);
  if (!row.children) return drawLine(placed, showsChildren, row.id, row.look);
  return html`
    <div id=${row.id ?? nothing} class=${`branch ${row.look ?? ''}`}>
      ${drawLine(placed, showsChildren)}
      ${
        showsChildren
          ? html`<div role="group" style=${`--rows: ${children.length}`}>${drawRows(children, memory, placed)}</div>`
          : nothing
      }
    </div>
  `;
}

function drawLine<Item>(
  placed: PlacedRow<Item>,
  isExpanded: boolean,
  id?: string,
  look = '',
): TemplateResult {
  const { row, level, children } = placed;
  const { name, note, picture, description, tick, isDisabled, isTickLocked } = row;
  const canOpen = children.length > 0;
  const marks = [
    tick ? drawBox(tick, isDisabled || isTickLocked) : nothing,
    picture ? glyph(picture) : nothing,
  ];
  // No space around it: that would be two more nodes to make and to move, for each of thousands of rows.
  return html`<div
      role="treeitem"
      id=${id ?? nothing}
      class=${`treeRow ${look}`}
      style=${`--tree-level: ${level}`}
      tabindex="-1"
      title=${description?.trim() || nothing}
      aria-level=${level}
      aria-expanded=${canOpen ? isExpanded : nothing}
      aria-checked=${tick ?? nothing}
      aria-disabled=${isDisabled || nothing}
      aria-label=${name.trim() ? nothing : _('Unnamed')}
      ${standFor(placed)}
    >
      ${canOpen ? html`<span class="listExpand" aria-hidden="true"></span>` : nothing}
      ${row.onTick ? html`<span class="tickArea">${marks}</span>` : marks}
      <span class="label" data-dynamic-tooltips="true">${name}</span>
      ${note ? html`<small data-dynamic-tooltips="true">${note}</small>` : nothing}
    </div>`;
}

/**
 * The row is what is clicked, and says to screen readers how it stands. Without `autocomplete`, browsers store the ticks of thousands
 * of boxes whenever the page's address changes.
 */
const drawBox = (tick: string, isDisabled = false) => html`
  <input
    type="checkbox"
    autocomplete="off"
    inert
    .checked=${tick === 'true'}
    .indeterminate=${tick === 'mixed'}
    ?disabled=${isDisabled}
  />
`;
