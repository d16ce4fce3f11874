import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { type Renewal, reportList } from './listings';

const logger = Logger.getLogger('GroupsActions');

export type FetchedGroups = { server: KZWEB2.Server; groups: readonly KZWEB2.Group[] };

/** What can happen to groups of cameras. */
class GroupsActionSet {
  fetchGroups(server: KZWEB2.Server, renewal?: Renewal) {
    const { fetchGroupsSuccess, fetchGroupsError } = GroupsActions;
    const report = reportList(
      logger,
      'fetch groups',
      server,
      GroupsActions.fetchGroups,
      fetchGroupsSuccess,
      fetchGroupsError,
      renewal,
    );
    server.service.getGroups(report, [server]);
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
