import { mapValues, omit, partition } from 'es-toolkit';
import { type ListSortType, ListSortTypes } from '../../libs/SortUtils';
import { documentIn, isStoredDocument, type StoredDocument, textIn } from '../../types/StoredDocument';
import { withoutOwners } from '../../types/StoreUtils';
import { type ContainerChange, type ContainerState, changeOf } from './ContainerState';

type ListView = {
  filter: string;
  sort: ListSortType;
  /** The keys of the items that are open. */
  expanded: Readonly<Record<string, true>>;
};

/** How each list looks that the user has changed, by list id. */
export type ListState = Readonly<Record<string, ListView>>;

const UNCHANGED: ListView = { filter: '', sort: ListSortTypes.normal, expanded: {} };
const SORT_ORDER = Object.values(ListSortTypes);

const viewOf = (state: ListState, listId: string): ListView => state[listId] ?? UNCHANGED;

/** An item may be called "constructor", and that much every record has. */
const isExpanded = ({ expanded }: ListView, key: string): boolean => expanded[key] === true;

/** Reads what an earlier run, or a backup, has kept. */
export function readListState(document: StoredDocument): ListState {
  const lists = Object.entries(document).filter((entry): entry is [string, StoredDocument] =>
    isStoredDocument(entry[1]),
  );
  return Object.fromEntries(
    lists.map(([listId, list]) => {
      const sort = SORT_ORDER.find((type) => type === list.sort) ?? ListSortTypes.normal;
      return [
        listId,
        {
          filter: textIn(list, 'filter'),
          sort,
          expanded: allTrue(Object.keys(documentIn(list, 'expanded'))),
        },
      ];
    }),
  );
}

const allTrue = (keys: readonly string[]): Record<string, true> =>
  Object.fromEntries(keys.map((key) => [key, true]));

const changeList = (listId: string, change: (view: ListView) => ListView): ContainerChange =>
  changeOf('list', (state) => {
    const view = viewOf(state, listId);
    const next = change(view);
    return next === view ? state : { ...state, [listId]: next };
  });

export const filterList = (listId: string, filter: string): ContainerChange =>
  changeList(listId, (view) => ({ ...view, filter }));

export const rotateListSort = (listId: string): ContainerChange =>
  changeList(listId, (view) => {
    const next = SORT_ORDER[(SORT_ORDER.indexOf(view.sort) + 1) % SORT_ORDER.length];
    return { ...view, sort: next ?? ListSortTypes.normal };
  });

/** Opens the items that are closed, and closes those that are open. */
export const toggleExpandListItems = (listId: string, keys: readonly string[]): ContainerChange =>
  changeList(listId, (view) => {
    const [open, closed] = partition(keys, (key) => isExpanded(view, key));
    return { ...view, expanded: { ...omit(view.expanded, open), ...allTrue(closed) } };
  });

/** Opens the items, and closes none. */
export const expandListItems = (listId: string, keys: readonly string[]): ContainerChange =>
  changeList(listId, (view) => {
    if (keys.every((key) => isExpanded(view, key))) return view;
    return { ...view, expanded: { ...view.expanded, ...allTrue(keys) } };
  });

/** Closes what belongs to a web service, in all lists. */
export const closeItemsOf = (slug: string): ContainerChange =>
  changeOf('list', (state) =>
    mapValues(state, (view) => ({ ...view, expanded: withoutOwners(view.expanded, slug) })),
  );

export const getListFilter = (state: ContainerState, listId: string): string =>
  viewOf(state.list, listId).filter;
export const getListSort = (state: ContainerState, listId: string): ListSortType =>
  viewOf(state.list, listId).sort;
export const getListItemExpanded = (state: ContainerState, listId: string, key: string): boolean =>
  isExpanded(viewOf(state.list, listId), key);
/** The keys of all items that are open. */
export const getExpandedListItems = (state: ContainerState, listId: string): Readonly<Record<string, true>> =>
  viewOf(state.list, listId).expanded;
