import { User } from '../../../api-v2/admin/User';
import { pubSubTopic } from '../../../api-v2/head/channelTypes';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { SystemUsageInfo } from '../../../api-v2/server/systemInfo';
import type { SubscriptionManager } from '../../systems/SubscriptionManager';
import type { ConfigPage } from '../ConfigPage';
import { Followed } from '../Followed';
import { FollowedList } from '../FollowedList';
import type { Order } from '../Order';
import type { Reading } from '../outcome';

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

/** An account with the group that goes to the recorder along with it. */
export type Account = { readonly user?: User | undefined; readonly group?: UserGroup | undefined };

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
      factsOf: factsOfGroup,
      isOrdered: (listed, ordered) => listed.name === ordered.name, // the recorder gives it an id of its own
      show: onGroups,
      onFailure,
    });
    this.#users = new FollowedList<User>(page, subscriptions, {
      topic: pubSubTopic.users,
      read: (server, callback) => server.getUsers(callback),
      pick: (users: readonly User[]) => pickKnown(users, this.#users.items, factsOfUser),
      keyOf: ({ username }) => username,
      factsOf: factsOfUser,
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

  /**
   * To be called before an order is sent.
   * @param before what it replaces
   * @param after what is there in its place, or nothing where an account is deleted
   */
  expect(order: Order, before: Account, after: Account): void {
    const { group } = after;
    const isMember = ({ groupName }: User) => group !== undefined && groupName === before.group?.name;
    const members = this.others(before.user?.username).filter(isMember);
    this.#users.expect(
      order,
      { replaces: before.user, becomes: after.user },
      ...members.map((user) => ({ replaces: user, becomes: copyOf(user, { groupName: group?.name }) })),
    );
    if (group) this.#groups.expect(order, { replaces: before.group, becomes: group });
  }

  /** Reads both lists. Nothing is known without what is about to be changed, if anything. */
  async readAgain({ user, group }: Account = {}): Promise<Reading> {
    const readings = await Promise.all([this.#groups.readAgain(group), this.#users.readAgain(user)]);
    return (['failed', 'lacking'] as const).find((reading) => readings.includes(reading)) ?? 'whole';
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
