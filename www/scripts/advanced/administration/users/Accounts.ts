import { User } from '../../../api-v2/admin/User';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { SystemUsageInfo } from '../../../api-v2/server/systemInfo';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { Followed } from '../Followed';

type AccountsConfig = {
  page: ConfigPage;
  subscriptions: SubscriptionManager;
  onUsers: (users: readonly User[]) => void;
  onGroups: (groups: readonly UserGroup[]) => void;
  /** The names of those who are connected, each once or more often. */
  onOnline: (names: readonly string[]) => void;
  /** Nothing is known yet, and reading has failed. */
  onFailure: () => void;
};

/** What a recorder has confirmed, of an account that it had already or has now. */
type Confirmed = { before?: User; after?: User; groupBefore?: UserGroup | undefined; group?: UserGroup };

/** The accounts and groups that a recorder has, by its own word. */
export class Accounts {
  readonly #config: AccountsConfig;
  readonly #followedUsers: Followed<readonly User[]>;
  readonly #followedGroups: Followed<readonly UserGroup[]>;
  #users: readonly User[] = [];
  #groups: readonly UserGroup[] = [];

  constructor(config: AccountsConfig) {
    this.#config = config;
    const { page, subscriptions, onOnline, onFailure } = config;
    // Publications lack who is managed elsewhere, so they only tell that everything has to be read again.
    this.#followedGroups = new Followed<readonly UserGroup[]>(page, subscriptions, {
      topic: pubSubTopic.userGroups,
      read: (server, callback) => server.getUserGroups(callback),
      pick: (groups: readonly UserGroup[]) =>
        isSame(groups, this.#groups, factsOfGroup) ? this.#groups : undefined,
      isPossible: (groups) => groups.length > 0,
      show: (groups) => this.#takeGroups(groups),
      onFailure,
    });
    this.#followedUsers = new Followed<readonly User[]>(page, subscriptions, {
      topic: pubSubTopic.users,
      read: (server, callback) => server.getUsers(callback),
      pick: (users: readonly User[]) => (isSame(users, this.#users, factsOfUser) ? this.#users : undefined),
      isPossible: (users) => users.length > 0, // nobody can delete the administrator
      show: (users) => this.#takeUsers(users),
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

  find(username: string | undefined): User | undefined {
    return this.#users.find((user) => user.username === username);
  }

  /** The accounts besides one of that name. */
  others(username: string | undefined): User[] {
    return this.#users.filter((user) => user.username !== username);
  }

  /** Takes a change over at once, and then reads what else has come of it. */
  confirm({ before, after, groupBefore, group }: Confirmed): void {
    if (group && group !== groupBefore) {
      const others = this.#groups.filter((other) => other !== groupBefore);
      this.#takeGroups([...others, group]);
    }
    const users = this.#users.flatMap((user) => {
      if (user.username === before?.username) return after ?? [];
      const isMoved = group && groupBefore && user.groupName === groupBefore.name;
      return isMoved && group.name !== user.groupName ? copyOf(user, { groupName: group.name }) : user;
    });
    this.#takeUsers(before || !after ? users : [...users, after]);
    this.readAgain();
  }

  /** @returns whether both have come */
  async readAgain(): Promise<boolean> {
    const areRead = await Promise.all([this.#followedGroups.readAgain(), this.#followedUsers.readAgain()]);
    return areRead.every(Boolean);
  }

  #takeUsers(users: readonly User[]): void {
    if (users === this.#users) return;
    this.#users = users;
    this.#config.onUsers(users);
  }

  #takeGroups(groups: readonly UserGroup[]): void {
    if (groups === this.#groups) return;
    this.#groups = groups;
    this.#config.onGroups(groups);
  }
}

/** The copy knows under which name the recorder has the account, so it can be given another one. */
export function copyOf(user: User, changes: Partial<Pick<User, 'username' | 'groupName'>>): User {
  const { server, username, groupName, accountType, isOrphaned, isManaged } = user;
  return Object.assign(new User(server, username, groupName, accountType, isOrphaned, isManaged), changes);
}

const isSame = <Item>(
  one: readonly Item[],
  other: readonly Item[],
  factsOf: (item: Item) => unknown,
): boolean => JSON.stringify(one.map(factsOf)) === JSON.stringify(other.map(factsOf));

const factsOfUser = ({ username, groupName, accountType, isOrphaned }: User) => [
  username,
  groupName,
  accountType,
  isOrphaned,
];

const factsOfGroup = ({ isManaged: _isManaged, ...told }: UserGroup) => told;
