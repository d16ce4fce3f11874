import { User } from '../../../api-v2/admin/User';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { SystemUsageInfo } from '../../../api-v2/server/systemInfo';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { Followed } from '../Followed';
import { FollowedList } from '../FollowedList';

type AccountsConfig = {
  page: ConfigPage;
  subscriptions: SubscriptionManager;
  onUsers: (users: readonly User[]) => void;
  onGroups: () => void;
  /** The names of those who are connected, each once or more often. */
  onOnline: (names: readonly string[]) => void;
  /** Nothing is known yet, and reading has failed. */
  onFailure: () => void;
};

/** What a recorder has confirmed, of an account that it had already or has now. */
export type Confirmed = {
  before?: User;
  after?: User;
  groupBefore?: UserGroup | undefined;
  group?: UserGroup | undefined;
};

/** The accounts and groups that a recorder has, by its own word. */
export class Accounts {
  readonly #users: FollowedList<User>;
  readonly #groups: FollowedList<UserGroup>;

  constructor({ page, subscriptions, onUsers, onGroups, onOnline, onFailure }: AccountsConfig) {
    // Publications lack who is managed elsewhere, so they only tell that everything has to be read again.
    this.#groups = new FollowedList<UserGroup>(page, subscriptions, {
      topic: pubSubTopic.userGroups,
      read: (server, callback) => server.getUserGroups(callback),
      pick: (groups: readonly UserGroup[]) => pickKnown(groups, this.#groups.items, factsOfGroup),
      keyOf: ({ guid, name }) => guid || name,
      show: onGroups,
      onFailure,
    });
    this.#users = new FollowedList<User>(page, subscriptions, {
      topic: pubSubTopic.users,
      read: (server, callback) => server.getUsers(callback),
      pick: (users: readonly User[]) => pickKnown(users, this.#users.items, factsOfUser),
      keyOf: ({ username }) => username,
      show: onUsers,
      onFailure,
    });
    new Followed<readonly SystemUsageInfo[]>(page, subscriptions, {
      topic: pubSubTopic.activeUsers,
      read: (server, callback) => server.getSystemUsageInfo(callback),
      pick: (online: readonly SystemUsageInfo[]) => online,
      show: (online) => onOnline(online.map(({ username }) => username)),
      onFailure: () => undefined, // the accounts are there without it
    });
  }

  get users(): readonly User[] {
    return this.#users.items;
  }

  get groups(): readonly UserGroup[] {
    return this.#groups.items;
  }

  find(username: string | undefined): User | undefined {
    return this.#users.items.find((user) => user.username === username);
  }

  /** The accounts besides one of that name. */
  others(username: string | undefined): User[] {
    return this.#users.items.filter((user) => user.username !== username);
  }

  /** Takes a change over at once, and then reads what else has come of it. */
  confirm({ before, after, groupBefore, group }: Confirmed): void {
    const others = this.#users.items.filter(
      ({ username }) => username !== before?.username && username !== after?.username,
    );
    const moved = others.map((user) => {
      const isMoved = group && groupBefore && user.groupName === groupBefore.name;
      return isMoved && group.name !== user.groupName ? copyOf(user, { groupName: group.name }) : user;
    });
    this.#users.takeOver(after ? [...moved, after] : moved);
    if (group && group !== groupBefore) {
      const otherGroups = this.#groups.items.filter(
        ({ name }) => name !== groupBefore?.name && name !== group.name,
      );
      this.#groups.takeOver([...otherGroups, group]);
      if (!group.guid) this.#groups.letGo(group); // the recorder lists it under an id of its own
    }
    void this.readAgain();
  }

  /** This page has renamed an account, or has perhaps deleted it: the first list without it is believed. */
  letGo(user: User): void {
    this.#users.letGo(user);
  }

  /**
   * @param user who is about to be changed, if anybody
   * @param group what goes to the recorder with them, if it has that already
   * @returns whether both lists have come, and these two with them
   */
  async readAgain(user?: User, group?: UserGroup): Promise<boolean> {
    const areRead = await Promise.all([this.#groups.readAgain(group), this.#users.readAgain(user)]);
    return areRead.every(Boolean);
  }
}

/** The copy knows under which name the recorder has the account, so it can be given another one. */
export function copyOf(user: User, changes: Partial<Pick<User, 'username' | 'groupName'>>): User {
  const { server, username, groupName, accountType, isOrphaned, isManaged } = user;
  return Object.assign(new User(server, username, groupName, accountType, isOrphaned, isManaged), changes);
}

/** What is known already, where a publication tells the same. */
function pickKnown<Item>(
  told: readonly Item[],
  known: readonly Item[],
  factsOf: (item: Item) => unknown,
): readonly Item[] | undefined {
  return JSON.stringify(told.map(factsOf)) === JSON.stringify(known.map(factsOf)) ? known : undefined;
}

const factsOfUser = ({ username, groupName, accountType, isOrphaned }: User) => [
  username,
  groupName,
  accountType,
  isOrphaned,
];

const factsOfGroup = ({ isManaged: _isManaged, ...told }: UserGroup) => told;
