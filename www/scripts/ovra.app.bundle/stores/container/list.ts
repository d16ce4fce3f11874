import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { mapValues, omit, partition } from 'es-toolkit';
import { type ListSortType, ListSortTypes } from '../../libs/SortUtils';
import { documentIn, isStoredDocument, type StoredDocument, textIn } from '../../types/StoredDocument';
import { withoutOwners } from '../../types/StoreUtils';
import type { ContainerState } from './ContainerState';
import { webServiceDeleted } from './service';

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

type Items = { listId: string; keys: readonly string[] };
const prepareItems = (listId: string, keys: readonly string[]) => ({ payload: { listId, keys } });

const list = createSlice({
  name: 'list',
  initialState: {} as ListState,
  reducers: {
    filterList: {
      prepare: (listId: string, text: string) => ({ payload: { listId, text } }),
      reducer: (state, { payload: { listId, text } }: PayloadAction<{ listId: string; text: string }>) => ({
        ...state,
        [listId]: { ...viewOf(state, listId), filter: text },
      }),
    },
    rotateListSort(state, { payload: listId }: PayloadAction<string>) {
      const view = viewOf(state, listId);
      const next = SORT_ORDER[(SORT_ORDER.indexOf(view.sort) + 1) % SORT_ORDER.length];
      return { ...state, [listId]: { ...view, sort: next ?? ListSortTypes.normal } };
    },
    /** Opens the items that are closed, and closes those that are open. */
    toggleExpandListItems: {
      prepare: prepareItems,
      reducer(state, { payload: { listId, keys } }: PayloadAction<Items>) {
        const view = viewOf(state, listId);
        const [open, closed] = partition(keys, (key) => isExpanded(view, key));
        const expanded = { ...omit(view.expanded, open), ...allTrue(closed) };
        return { ...state, [listId]: { ...view, expanded } };
      },
    },
    /** Opens the items, and closes none. */
    expandListItems: {
      prepare: prepareItems,
      reducer(state, { payload: { listId, keys } }: PayloadAction<Items>) {
        const view = viewOf(state, listId);
        if (keys.every((key) => isExpanded(view, key))) return state;
        return { ...state, [listId]: { ...view, expanded: { ...view.expanded, ...allTrue(keys) } } };
      },
    },
  },
  extraReducers: (builder) =>
    builder.addCase(webServiceDeleted, (state, { payload: slug }) =>
      mapValues(state, (view) => ({ ...view, expanded: withoutOwners(view.expanded, slug) })),
    ),
});

export default list.reducer;
export const { filterList, rotateListSort, toggleExpandListItems, expandListItems } = list.actions;

export const getListFilter = (state: ContainerState, listId: string): string =>
  viewOf(state.list, listId).filter;
export const getListSort = (state: ContainerState, listId: string): ListSortType =>
  viewOf(state.list, listId).sort;
export const getListItemExpanded = (state: ContainerState, listId: string, key: string): boolean =>
  isExpanded(viewOf(state.list, listId), key);
/** The keys of all items that are open. */
export const getExpandedListItems = (state: ContainerState, listId: string): Readonly<Record<string, true>> =>
  viewOf(state.list, listId).expanded;
