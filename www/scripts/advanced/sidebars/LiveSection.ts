import { publish, subscribe } from '../core/bus';
import { elementOf, type Place } from '../core/elements';
import { gather } from '../core/gather';
import type { MessageName } from '../core/messages';
import { oncePerTask } from '../core/oncePerTask';
import { mode, type Sidebar, type Sort, sidebar, sort } from '../core/types';
import { Tree } from '../kit/tree/Tree';
import type { TreeRow } from '../kit/tree/TreeRow';
import { state } from '../state/state';
import { followProgress } from '../systems/connectSystem';

type LiveSectionOptions<Item> = {
  node: Place | undefined;
  section: Sidebar;
  /** Names the tree for those who can't see it. */
  label: string;
  /** The messages after which there may be other rows. */
  redrawOn: readonly MessageName[];
  listRows: () => readonly TreeRow<Item>[];
  /** The marks of what the panels show. */
  listMarks: () => Iterable<string>;
  /** Says why there are no rows. */
  explain: () => string;
  opensToMarked?: boolean;
};

/** One tree of the left column in live mode. While it can't be seen, nothing is drawn. */
export class LiveSection<Item> {
  readonly tree: Tree<Item>;
  readonly #node: HTMLElement;
  readonly #notice = document.createElement('p');
  readonly #options: LiveSectionOptions<Item>;
  #section: Sidebar = sidebar.cameras;
  #order: Sort = sort.None;
  /** Whether there may be other rows than were drawn last. */
  #isStale = true;

  constructor(options: LiveSectionOptions<Item>) {
    const { node, label, opensToMarked, redrawOn } = options;
    this.#options = options;
    this.#node = elementOf(node);
    this.#notice.className = 'treeNotice note';
    const element = document.createElement('div');
    this.#node.append(this.#notice, element);
    this.tree = new Tree<Item>(element, { label, opensToMarked });

    subscribe('sideBarChange', (section) => {
      this.#section = section;
      this.#catchUp();
    });
    subscribe('modeChange', this.#catchUp);
    subscribe('sortSidebarSection', (of, section, order) => {
      if (of !== mode.live || section !== options.section || order === undefined) return;
      this.#order = order;
      this.#isStale = true;
      this.#catchUp();
      publish('sidebarSectionSorted', of, section, order);
    });
    for (const name of redrawOn) subscribe(name, () => this.redraw());
    for (const name of ['panelAttachedItem', 'panelDetachedItem', 'panelZoomed'] as const) {
      subscribe(name, () => this.markAgain());
    }
    followProgress(() => this.#notice.textContent && this.redraw()); // it may say that a system is being connected
    this.redraw();
  }

  /** The order that the user has chosen for the rows. */
  get order(): Sort {
    return this.#order;
  }

  /** Draws the rows once for all that changes together, as when many systems come up. */
  redraw(): void {
    this.#isStale = true;
    this.#catchUpNowAndThen();
  }

  /** Marks once for all that changes in one task, as when a whole layout is filled. */
  markAgain(): void {
    this.#catchUp();
  }

  readonly #catchUp = oncePerTask(() => {
    this.#node.hidden = state.modes.main !== mode.live || this.#section !== this.#options.section;
    if (this.#node.hidden) return;
    // Thousands of rows would hold up whatever else the same press changes.
    if (this.#isStale) setTimeout(() => this.#draw());
    else this.#draw();
  });

  #draw(): void {
    if (this.#node.hidden) return;
    const { listRows, listMarks, explain } = this.#options;
    if (this.#isStale) {
      this.#isStale = false;
      const rows = listRows();
      this.tree.draw(rows);
      this.#notice.textContent = rows.length === 0 ? explain() : '';
    }
    this.tree.mark(new Set(listMarks()));
  }

  readonly #catchUpNowAndThen = gather(this.#catchUp);
}
