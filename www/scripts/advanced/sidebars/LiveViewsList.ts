/*
 * Shows the views as a tree of folders within folders. The folders arrive with
 * `serversViewsLoaded` and are kept in `#folders`, while the views are read from `state.views` at
 * each drawing; `#listRows` joins the two by folder id and works down from the root. A click hands
 * the view to the live wish, and the mark is taken from `state.shownView`.
 */
import { groupBy } from '../../api-v2/util/groupBy';
import type { View, ViewFolder } from '../../api-v2/video/View';
import { publish, subscribe } from '../core/bus';
import type { NodeConfig } from '../core/elements';
import { _ } from '../core/texts';
import { sidebar, sort } from '../core/types';
import { viewKeyOf } from '../core/viewKeyOf';
import { findSystem } from '../items/find';
import { inOrder } from '../items/inOrder';
import { notePlace } from '../items/namesakes';
import { nest, ROOT } from '../items/nest';
import { getLiveWish } from '../items/wish/LiveWish';
import type { TreeRow } from '../kit/tree/TreeRow';
import { may } from '../state/rights';
import { state } from '../state/state';
import { explainList } from './explainList';
import { LiveSection } from './LiveSection';

/** The views of the loaded systems, in the left column. One that is chosen fills the panels. */
export class LiveViewsList {
  readonly #section: LiveSection<View>;
  #folders: readonly ViewFolder[] = [];

  constructor({ node }: NodeConfig) {
    this.#section = new LiveSection({
      node,
      section: sidebar.views,
      label: _('Views'),
      redrawOn: ['serversViewsLoaded', 'serverLoaded', 'serverLoggedOut', 'multipleServersLoaded'],
      listRows: () => this.#listRows(),
      listMarks: () => (state.shownView ? [viewKeyOf(state.shownView)] : []),
      explain: explainList('views', {
        failed: _('The views could not be loaded.'),
        none: _('No available views'),
      }),
    });
    // LiveSection redraws on the same message, but puts the drawing off with `setTimeout`, which
    // lets the new folders be stored first.
    subscribe('serversViewsLoaded', (_loaded, _views, folders) => {
      this.#folders = folders;
    });
    // Another shown view changes no rows, so marking is enough.
    for (const name of ['viewSet', 'viewRemoved'] as const) subscribe(name, () => this.#section.markAgain());
    // Without a name there is nothing to show, and `viewRemoved` is published, which also leads to
    // new marks through the subscription above.
    subscribe('setView', (name) => {
      if (name) getLiveWish().show(name);
      else publish('viewRemoved');
    });
  }

  #listRows(): TreeRow<View>[] {
    // The root is its own parent.
    const folders = this.#folders.filter(({ id }) => `${id}` !== ROOT);
    // Ids are turned into strings, so that a number and a text with the same digits match.
    const ids = new Set(folders.map(({ id }) => `${id}`));
    const folderOf = ({ folder }: View) => (ids.has(`${folder?.id}`) ? `${folder?.id}` : ROOT);
    // A folder whose parent isn't in the list moves to the top: if folder 7 names parent 9 and
    // there is no 9, it lies below the root. `folderOf` does the same for views, so neither gets
    // lost.
    const foldersIn = nest(
      folders.map(({ id, name, parentId }) => ({
        id,
        name,
        parentId: ids.has(`${parentId}`) ? parentId : ROOT,
      })),
    );
    const viewsIn = groupBy(state.views.filter(isListed), folderOf);
    const { order } = this.#section;
    const compare = inOrder(order);

    // Calls itself for each inner folder. If the root, its own parent, were still among the
    // folders, this would never end.
    const list = (parent: string): TreeRow<View>[] => {
      const views = (viewsIn.get(parent) ?? [])
        .toSorted(compare)
        .map((view, _index, beside) => this.#drawView(view, beside));
      // The children are built first, because a folder without any is dropped. So a folder that
      // holds nothing but empty folders vanishes as well.
      const inner = (foldersIn.get(parent) ?? []).toSorted(compare).flatMap(({ id, name }) => {
        const children = list(`${id}`);
        const row: TreeRow<View> = { key: `folder ${id}`, name, picture: 'folder', look: 'folder', children };
        return children.length > 0 ? row : [];
      });
      // Folders come first in the unsorted list and last in a sorted one.
      return order === sort.None ? [...inner, ...views] : [...views, ...inner];
    };
    return list(ROOT);
  }

  #drawView(view: View, beside: readonly View[]): TreeRow<View> {
    const key = viewKeyOf(view);
    // `encodeURIComponent` throws on half of a surrogate pair, so such halves in a name become
    // U+FFFD before the id is made. Complete pairs, as in an emoji, aren't matched and stay.
    return {
      key,
      name: view.name,
      note: notePlace(view, beside),
      description: view.description,
      item: view,
      picture: 'layouts',
      id: `View-${encodeURIComponent(view.name.replace(/\p{Surrogate}/gu, '\ufffd'))}`,
      look: 'View',
      marks: [key],
      onClick: () => getLiveWish().show(view),
    };
  }
}

/** Whether one of the systems that a view needs lets the user see views. */
const isListed = ({ items }: View): boolean =>
  items.some(({ server }) => {
    // A server whose system isn't found counts as a no. One permitting system is enough, and a
    // view without items isn't listed.
    const system = findSystem(server);
    return system !== undefined && may('listViews', system.server);
  });
