import type * as KZWEB2 from '../../api-v2';
import { appFlux } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { believe } from './listings';
import { reportOutcome } from './reportOutcome';

const logger = Logger.getLogger('GroupsActions');

export type FetchedGroups = { server: KZWEB2.Server; groups: readonly KZWEB2.Group[] };

/** What can happen to groups of cameras. */
class GroupsActionSet {
  fetchGroups(server: KZWEB2.Server) {
    const { fetchGroupsSuccess, fetchGroupsError } = GroupsActions;
    const report = reportOutcome(
      logger,
      'fetch groups',
      server,
      believe(GroupsActions.fetchGroups, fetchGroupsSuccess),
      fetchGroupsError,
    );
    server.service.getGroups(report, [server]);
    return server;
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
