import type { User } from '../../../api-v2/admin/User';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { Server } from '../../../api-v2/Server';

type Lists = { readonly users: readonly User[]; readonly groups: readonly UserGroup[] };

/** The group of whoever uses a system, as the system has it by now, and the accounts of which one is theirs. */
type Own = { readonly group: UserGroup | undefined; readonly accounts: readonly User[] };

/**
 * Finds the account with which the user has logged in, however they have typed its name. A log-in that the web service keeps has
 * none, and an account may have got another one since: then it is any of the same group.
 */
export function findOwn(server: Server | undefined, { users, groups }: Lists): Own {
  const name = server?.isLoggedIn() ? server.username.toLowerCase() : undefined;
  const account = users.find(({ username }) => username.toLowerCase() === name);
  if (account)
    return { group: groups.find((group) => group.name === account.groupName), accounts: [account] };
  const told = server?.getCurrentGroup();
  const group =
    groups.find(({ guid }) => guid && guid === told?.guid) ??
    groups.find((listed) => listed.name === told?.name);
  const isOwn = ({ groupName }: User) => name !== undefined && groupName === group?.name;
  return { group, accounts: users.filter(isOwn) };
}
