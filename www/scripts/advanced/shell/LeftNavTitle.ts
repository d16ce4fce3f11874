/*
 * Renders the heading of the left column from the current mode and section, with a sort glyph
 * where an order is kept for the two. A click only publishes `sortSidebarSection` with the order
 * that would come next; the glyph changes when `sidebarSectionSorted` reports one. Messages about
 * mode, section and order each update their part of the state and then draw again.
 */
import { html, nothing, render } from 'lit-html';
import { publish, subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { type Mode, mode, type Sidebar, type Sort, sidebar, sort } from '../core/types';
import { type GlyphName, glyph } from '../kit/glyph';

/**
 * A click moves one step round this ring: unsorted, A to Z, Z to A, unsorted.
 */
const NEXT: Readonly<Record<Sort, Sort>> = {
  [sort.None]: sort.AtoZ,
  [sort.AtoZ]: sort.ZtoA,
  [sort.ZtoA]: sort.None,
};

const PICTURES: Readonly<Record<Sort, GlyphName>> = {
  [sort.None]: 'sort_default',
  [sort.AtoZ]: 'sort_alpha_asc',
  [sort.ZtoA]: 'sort_alpha_desc',
};

const keyOf = (of: Mode, section: Sidebar) => `${of} ${section}`;

/** Names the section of the left column, and asks it to sort itself. The order counts once the section has taken it. */
export class LeftNavTitle {
  readonly #node: HTMLElement;
  /**
   * Holds four keys, such as `live cameras` and `search views`. For maps, groups and the
   * configuration the lookup gives undefined, which means no glyph and a request without an order.
   */
  readonly #orders = new Map<string, Sort>(
    [mode.live, mode.search].flatMap((of) =>
      [sidebar.cameras, sidebar.views].map((section) => [keyOf(of, section), sort.None] as const),
    ),
  );
  #mode: Mode = mode.configuration;
  #section: Sidebar = sidebar.cameras;

  constructor({ node }: NodeConfig) {
    this.#node = elementOf(node);
    this.#draw();
    this.#node.addEventListener('click', () => {
      const order = this.#order();
      publish('sortSidebarSection', this.#mode, this.#section, order === undefined ? undefined : NEXT[order]);
    });
    subscribe('modeChange', (changed) => {
      this.#mode = changed;
      this.#draw();
    });
    subscribe('sideBarChange', (section) => {
      this.#section = section;
      this.#draw();
    });
    subscribe('sidebarSectionSorted', (of, section, order) => {
      const key = keyOf(of, section);
      // An order may arrive for a section that isn't on display, and is kept for later. Unknown
      // keys are dropped, or their heading would gain a glyph.
      if (this.#orders.has(key)) this.#orders.set(key, order);
      this.#draw();
    });
  }

  #order(): Sort | undefined {
    return this.#orders.get(keyOf(this.#mode, this.#section));
  }

  #draw(): void {
    const hasOrder = this.#section !== sidebar.maps && this.#section !== sidebar.groups;
    this.#node.title = hasOrder ? _('Click here to sort tree') : '';
    const order = this.#order();
    render(
      html`<span>${nameOf(this.#mode, this.#section)}</span>${order === undefined ? nothing : glyph(PICTURES[order])}`,
      this.#node,
    );
  }
}

function nameOf(current: Mode, section: Sidebar): string {
  if (current === mode.configuration) return _('Configuration');
  if (current === mode.search) return section === sidebar.cameras ? _('Search Cameras') : '';
  return {
    cameras: _('Live Cameras'),
    views: _('Live Views'),
    maps: _('Live Maps'),
    groups: _('Live Groups'),
  }[section];
}
