import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { _ } from '../../core/texts';
import { glyph } from '../glyph';
import { isOpen, type PlacedRow } from './TreeRow';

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

/** @param parent the path of the row around these */
export function drawRows<Item>(rows: readonly PlacedRow<Item>[], memory: TreeMemory, parent = ''): unknown {
  const known = memory.places.get(parent) ?? new Set();
  memory.places.set(parent, known);
  const present = new Map(rows.map((placed) => [placed.path, placed]));
  for (const path of present.keys()) known.add(path);
  const gone = [...known].filter((path) => !present.has(path));
  return repeat(
    [...present.keys(), ...gone],
    (path) => path,
    (path) => {
      const placed = present.get(path);
      return placed ? drawRow(placed, memory) : nothing;
    },
  );
}

function drawRow<Item>(placed: PlacedRow<Item>, memory: TreeMemory): TemplateResult {
  const { row, children, path } = placed;
  const showsChildren = isOpen(placed, memory.turned);
  if (!showsChildren) memory.places.delete(path);
  if (!row.children) return drawLine(placed, showsChildren, row.id, row.look);
  return html`
    <div id=${row.id ?? nothing} class=${`branch ${row.look ?? ''}`}>
      ${drawLine(placed, showsChildren)}
      ${showsChildren ? html`<div role="group">${drawRows(children, memory, path)}</div>` : nothing}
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
  return html`
    <div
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
      .placed=${placed}
    >
      ${canOpen ? html`<span class="listExpand" aria-hidden="true"></span>` : nothing}
      ${row.onTick ? html`<span class="tickArea">${marks}</span>` : marks}
      <span class="label" data-dynamic-tooltips="true">${name}</span>
      ${note ? html`<small>${note}</small>` : nothing}
    </div>
  `;
}

/** The row is what is clicked, and says to screen readers how it stands. */
const drawBox = (tick: string, isDisabled = false) => html`
  <input
    type="checkbox"
    inert
    .checked=${tick === 'true'}
    .indeterminate=${tick === 'mixed'}
    ?disabled=${isDisabled}
  />
`;
