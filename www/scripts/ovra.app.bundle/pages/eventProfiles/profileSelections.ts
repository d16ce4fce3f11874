/*
 * Offers the entries of the selection menu and turns a chosen one into its profiles. These come
 * from the stores, so the list calls getProfiles within useStores.
 */
import type * as KZWEB2 from '../../../api-v2';
import { ListItems, type ListOption, ListTypes } from '../../libs/ListTypes';
import type { ListSortType } from '../../libs/SortUtils';
import {
  frequentEventMonitoringProfiles,
  liveEventMonitoringProfiles,
  recentEventMonitoringProfiles,
} from '../../stores/aggregators/ListSelectionUtils';
import EventMonitoringStore from '../../stores/EventMonitoringStore';

/** The entries of the selection menu. */
export const PROFILE_SELECTIONS: readonly ListOption[] = [
  ListItems.all,
  ListItems.live,
  ListItems.recent,
  ListItems.frequent,
];

export function getProfiles(selection: string, sort?: ListSortType): readonly KZWEB2.EventMonitorProfile[] {
  switch (selection) {
    // The live selection takes no sort order, unlike the others.
    case ListTypes.live:
      return liveEventMonitoringProfiles();
    case ListTypes.recent:
      return recentEventMonitoringProfiles(sort);
    case ListTypes.frequent:
      return frequentEventMonitoringProfiles(sort);
    // Serves "all" and also any selection without a case of its own.
    default:
      return EventMonitoringStore.getProfiles(sort);
  }
}
