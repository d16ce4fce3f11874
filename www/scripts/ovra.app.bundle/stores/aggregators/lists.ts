import type { LinkState } from '@brinmoor/chain';
import type * as KZWEB2 from '../../../api-v2';
import AnalyticActions from '../../actions/AnalyticActions';
import ArchiveActions from '../../actions/ArchiveActions';
import BookmarkingActions from '../../actions/BookmarkingActions';
import EventMonitoringActions from '../../actions/EventMonitoringActions';
import GroupsActions from '../../actions/GroupsActions';
import { getListingState } from '../../actions/listings';
import TourActions from '../../actions/TourActions';
import ViewActions from '../../actions/ViewActions';
import { APIFetchState } from '../../types/APIFetchState';
import type { Peer } from '../../types/Peer';
import { Permission, type PermissionFlag } from '../../types/Permission';
import { getServerKey } from '../../types/StoreUtils';
import APIFetchStore, { type CallReference } from '../APIFetchStore';
import PermissionsStore from '../PermissionsStore';
import ServiceStore from '../ServiceStore';
import { isLoggedIn } from './Server';

/* How far the lists of a recorder have come: the link behind its log-in. */

type Condition = {
  /** One of them is enough. */
  permissions?: readonly PermissionFlag[];
  /** What the web service must be able to do, by its name in `ApiSupportVersions`. */
  feature?: string;
};

const { live, search } = Permission;
const forViews: Condition = { permissions: [live.views, search.views] };

/** Anyone who is logged in may have the others. */
const CONDITIONS: Readonly<Record<string, Condition>> = {
  [ViewActions.FETCH_VIEWS]: forViews,
  [TourActions.FETCH_TOURS]: forViews,
  [EventMonitoringActions.FETCH_PROFILES]: { permissions: [live.eventMonitor] },
  [GroupsActions.FETCH_GROUPS]: { permissions: [live.groups, search.groups] },
  [BookmarkingActions.FETCH_CASES]: { permissions: [search.cases] },
  [AnalyticActions.FETCH_ANALYTIC_RULES]: { feature: 'KZWEB2.AnalyticRule.pushNotificationSubscribe' },
  [ArchiveActions.FETCH_ARCHIVE_TARGETS]: { feature: 'KZWEB2.ServerConfig.getArchiveTargets' },
};

/** Whether a recorder shows a list to the user. Nobody knows before the log-in. */
export function getListAccess(server: KZWEB2.Server, { id }: CallReference): 'unknown' | 'open' | 'closed' {
  if (!isLoggedIn(server)) return 'unknown';
  const { permissions, feature } = CONDITIONS[id] ?? {};
  if (feature && !ServiceStore.apiMethodSupported(server.service, feature)) return 'closed';
  if (!permissions) return 'open';
  const granted = PermissionsStore.getServerPermissions(getServerKey(server));
  if (!granted) return 'unknown';
  return granted.hasAnyPermissions(permissions) ? 'open' : 'closed';
}

/** Whether a recorder is asked for a list at all. */
export const isListOpen = (server: KZWEB2.Server, call: CallReference): boolean =>
  getListAccess(server, call) === 'open';

export function getListState(server: KZWEB2.Server, call: CallReference): LinkState {
  return isListOpen(server, call) ? getCallState(server, call) : 'notAsked';
}

/** What nobody has asked for yet is missing as much as what has failed to come. */
export function getCallState(peer: Peer, call: CallReference): LinkState {
  switch (APIFetchStore.getAPIFetchState(peer, call)) {
    case APIFetchState.started:
      return 'asking';
    case APIFetchState.success:
      return getListingState(peer, call);
    default:
      return 'failed';
  }
}

/** Whether a list counts as it is. Until then it may soon bring what it lacks. */
export const isConfirmed = (state: LinkState): boolean => state === 'known' || state === 'missed';
