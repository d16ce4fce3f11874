/*
 * Asks a server for its camera groups and passes the list on together with that server, which
 * tells whose groups they are.
 */
import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { type Renewal, reportList } from './listings';

export type FetchedGroups = { server: KZWEB2.Server; groups: readonly KZWEB2.Group[] };

/** What can happen to groups of cameras. */
class GroupsActionSet {
  fetchGroups(server: KZWEB2.Server, renewal?: Renewal) {
    // `GroupsActions` is set only below the class, so this can't run before the module has loaded.
    const report = reportList(GroupsActions, 'fetchGroups', server, renewal);
    server.service.getGroups(report, [server]);
    // A renewal sends the same request, but yields undefined here.
    return renewal ? undefined : server;
  }

  fetchGroupsSuccess(server: KZWEB2.Server, groups: readonly KZWEB2.Group[]): FetchedGroups {
    return { server, groups };
  }

  fetchGroupsError(server: KZWEB2.Server) {
    return server;
  }
}

const GroupsActions = appFlux.createActions(GroupsActionSet, 'GroupsActions');
export default GroupsActions;
