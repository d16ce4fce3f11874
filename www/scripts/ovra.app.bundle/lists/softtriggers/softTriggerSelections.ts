/*
 * Offers the menu entries for soft triggers and turns the chosen one into the triggers to list.
 * The choice is read anew on each call, from the state kept under the list's id.
 */
import type * as KZWEB2 from '../../../api-v2';
import { getSelection, narrowToServer, serverSelections } from '../../common/list/listState';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import { frequentSoftTriggers, recentSoftTriggers } from '../../stores/aggregators/ListSelectionUtils';
import { getConnectedServers } from '../../stores/aggregators/Server';
import SoftTriggerStore from '../../stores/SoftTriggerStore';
import { getServerKey } from '../../types/StoreUtils';

/** The entries of the selection menu. */
export function getMenuSelections(): readonly ListOption[] {
  const { all, recent, frequent } = ListItems;
  return [all, recent, frequent, ...serverSelections(getConnectedServers())];
}

/** The soft triggers of a list for what the user has chosen there. */
export function getTriggers(id: string, sort?: ListSortType): readonly KZWEB2.Trigger[] {
  const selection = getSelection(id);
  // Recent and frequent triggers come from their own lists and aren't narrowed to a server. Any
  // other selection, "all" as well as a server's entry, reaches the default branch, where the
  // callback names the server of each trigger.
  switch (selection) {
    case ListTypes.recent:
      return recentSoftTriggers(sort);
    case ListTypes.frequent:
      return frequentSoftTriggers(sort);
    default:
      return narrowToServer(SoftTriggerStore.getAllTriggers(sort), selection, ({ server }) =>
        getServerKey(server),
      );
  }
}
