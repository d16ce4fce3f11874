import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { _ } from '../../core/texts';
import { glyph } from '../glyph';
import type { PlacedRow } from './TreeRow';

/** The element of a row carries its place. */
export type RowElement<Item> = HTMLElement & { placed: PlacedRow<Item> };

/** @param closed the paths of the rows that hide what is below them */
export const drawRows = <Item>(rows: readonly PlacedRow<Item>[], closed: ReadonlySet<string>): unknown =>
  repeat(
    rows,
    ({ path }) => path,
    (placed) => drawRow(placed, closed),
  );

function drawRow<Item>(placed: PlacedRow<Item>, closed: ReadonlySet<string>): TemplateResult {
  const { row, children, path } = placed;
  const isOpen = children.length > 0 && !closed.has(path);
  if (!row.children) return drawLine(placed, isOpen, row.id, row.look);
  return html`
    <div id=${row.id ?? nothing} class=${`branch ${row.look ?? ''}`}>
      ${drawLine(placed, isOpen)}
      ${isOpen ? html`<div role="group">${drawRows(children, closed)}</div>` : nothing}
    </div>
  `;
}

function drawLine<Item>(placed: PlacedRow<Item>, isOpen: boolean, id?: string, look = ''): TemplateResult {
  const { row, level, children } = placed;
  const { name, note, picture, description } = row;
  const canOpen = children.length > 0;
  return html`
    <div
      role="treeitem"
      id=${id ?? nothing}
      class=${`treeRow ${look}`}
      style=${`--tree-level: ${level}`}
      tabindex="-1"
      title=${description?.trim() || nothing}
      aria-level=${level}
      aria-expanded=${canOpen ? isOpen : nothing}
      aria-label=${name.trim() ? nothing : _('Unnamed')}
      .placed=${placed}
    >
      ${canOpen ? html`<span class="listExpand" aria-hidden="true"></span>` : nothing}
      ${picture ? glyph(picture) : nothing}
      <span class="label" data-dynamic-tooltips="true">${name}</span>
      ${note ? html`<small>${note}</small>` : nothing}
    </div>
  `;
}
