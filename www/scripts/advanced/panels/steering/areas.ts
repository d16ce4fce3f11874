import { html, type TemplateResult } from 'lit-html';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';

/** The areas of a panel from its upper left to its lower right corner: class, where a press leads, and the cursor. */
const areas = [
  { name: 'ul', direction: ptzDirections.upLeft, cursor: 'nw-resize', turn: 315 },
  { name: 'u', direction: ptzDirections.up, cursor: 'n-resize', turn: 0 },
  { name: 'ur', direction: ptzDirections.upRight, cursor: 'ne-resize', turn: 45 },
  { name: 'l', direction: ptzDirections.left, cursor: 'w-resize', turn: 270 },
  { name: 'c', direction: ptzDirections.none, cursor: 'crosshair' },
  { name: 'r', direction: ptzDirections.right, cursor: 'e-resize', turn: 90 },
  { name: 'dl', direction: ptzDirections.downLeft, cursor: 'sw-resize', turn: 225 },
  { name: 'd', direction: ptzDirections.down, cursor: 's-resize', turn: 180 },
  { name: 'dr', direction: ptzDirections.downRight, cursor: 'se-resize', turn: 135 },
] as const;

const arrow = (turn: number, color: string): string => {
  const path = `<path transform="rotate(${turn} 16 16)" d="M16 4l9 10h-5v13h-8V14H7z" fill="${color}" stroke="#000" stroke-width="1.5" stroke-linejoin="round"/>`;
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32">${path}</svg>`;
  return `url("data:image/svg+xml,${encodeURIComponent(picture)}") 16 16, `;
};

/** The cursors of each area, where there is room to move and where there is none. */
const styles = areas.map((area) => {
  const drawn = (color: string) => ('turn' in area ? arrow(area.turn, color) : '') + area.cursor;
  return `--cursor: ${drawn('#fff')}; --cursor-disabled: ${drawn('#777')}`;
});

const row = (first: number): TemplateResult => html`
  <div class="row">
    ${areas
      .slice(first, first + 3)
      .map(
        ({ name }, index) =>
          html`<div class=${`ptzCursor ${name}`} style=${styles[first + index] ?? ''}></div>`,
      )}
  </div>
`;

export const drawAreas = (): TemplateResult => html`${row(0)}${row(3)}${row(6)}`;

/** Where a press on an element of the overlay leads. */
export const directionOf = (element: Element): string =>
  areas.find(({ name }) => element.classList.contains(name))?.direction ?? ptzDirections.none;
