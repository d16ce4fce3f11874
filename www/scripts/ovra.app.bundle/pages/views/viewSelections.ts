import * as KZWEB2 from '../../../api-v2';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { frequentGroupedViews, recentGroupedViews } from '../../stores/aggregators/ListSelectionUtils';
import ViewStore from '../../stores/ViewStore';
import type { ClientView } from '../../types/ClientView';

/** Narrows the list to the views of this device. */
export const CLIENT_VIEWS_LIST_ITEM: ListOption = { key: 'client', display: KZ.N_('Client Views') };

/** The entries of the selection menu. */
export const VIEW_SELECTIONS: readonly ListOption[] = [
  ListItems.all,
  ListItems.recent,
  ListItems.frequent,
  CLIENT_VIEWS_LIST_ITEM,
];

export type ListedFolder = { item: KZWEB2.ViewFolder; path: string; children: readonly ListedView[] };

/** A view of the recorders or of this device, or a folder. */
export type ListedView = ListedFolder | { item: KZWEB2.View | ClientView; children?: undefined };

/** What there is for the user's choice. */
export function getGroupedViews(selection: string, sort?: ListSortType): readonly ListedView[] {
  switch (selection) {
    case ListTypes.recent:
      return recentGroupedViews(sort);
    case ListTypes.frequent:
      return frequentGroupedViews(sort);
    case CLIENT_VIEWS_LIST_ITEM.key:
      return ViewStore.getAllGroupedViews(sort).filter(isClientView);
    default:
      return ViewStore.getAllGroupedViews(sort);
  }
}

const isClientView = ({ item, children }: ListedView) => !children && !(item instanceof KZWEB2.View);
