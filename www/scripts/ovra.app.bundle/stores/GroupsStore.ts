import type * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import GroupsActions, { type FetchedGroups } from '../actions/GroupsActions';
import ServerActions, { type ServerSettings } from '../actions/ServerActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { Logger } from '../libs/Logger';
import { memoiseLast } from '../libs/memoiseLast';
import { type ListSortType, sortItems } from '../libs/SortUtils';
import { Group } from '../types/Group';
import { getServerKey, withoutOwners } from '../types/StoreUtils';
import { forgetWithOwner } from './owners';
import { withListOf } from './withListOf';

const logger = Logger.getLogger('Groups');

/** The session in which a group was read, in front of its path. */
const GROUP_ID_PATTERN = /^(0x)?[0-9a-f-]+_/;

type State = {
  /** By server key, as the recorders have them. */
  groups: Readonly<Record<string, readonly KZWEB2.Group[]>>;
};

/** The groups of cameras and other items that the recorders keep. */
class GroupsStoreModel extends StoreModel<State> {
  constructor() {
    super({ groups: {} });
    this.bindListeners({
      onFetchGroupsSuccess: GroupsActions.fetchGroupsSuccess,
      onUpdateServerSettings: ServerActions.updateServerSettings,
      recycle: ApplicationActions.resetAllData,
    });
    forgetWithOwner(this, 'groups');
  }

  onFetchGroupsSuccess({ server, groups }: FetchedGroups) {
    for (const { id } of groups.filter((group) => !hasPath(group))) {
      // What stands in front of the path may be the session.
      const path = `${id}`.replace(/^[^/]*/, '');
      logger.warn('encountered unparsable id while merging groups', path);
    }
    this.setState({ groups: withListOf(server, groups, this.state.groups) });
  }

  onUpdateServerSettings({ server }: ServerSettings) {
    this.setState({ groups: withoutOwners(this.state.groups, getServerKey(server)) });
  }

  /** The very same list until a recorder has listed its groups anew. */
  static getAllGroups(sort?: ListSortType): readonly Group[] {
    return sortGroups(mergeGroups(GroupsStore.getState().groups), sort);
  }
}

const GroupsStore = appFlux.createStore(GroupsStoreModel, 'GroupsStore');
export default GroupsStore;

const hasPath = ({ id }: KZWEB2.Group) => GROUP_ID_PATTERN.test(`${id}`);

/** A group that several recorders have is one group, with the items of each. All else is the first one's. */
const mergeGroups = memoiseLast((groups: State['groups']): readonly Group[] => {
  const merged = new Map<string, Group>();
  for (const [serverKey, list] of Object.entries(groups)) {
    for (const source of list.filter(hasPath)) {
      const group = Group.fromKZWEB2Group(source, serverKey);
      merged.set(group.path, merged.get(group.path)?.withItems(group.items) ?? group);
    }
  }
  return [...merged.values()];
});

const sortGroups = memoiseLast((groups: readonly Group[], sort?: ListSortType) =>
  sortItems([...groups], ['name'], sort),
);
