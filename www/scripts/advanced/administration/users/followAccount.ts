import type { User } from '../../../api-v2/admin/User';
import type { UserGroup } from '../../../api-v2/permissions/UserGroup';
import type { Order } from '../Order';
import type { Account } from './Accounts';

type Followed = {
  /** The account as the form has it from the recorder. */
  user: User | undefined;
  /** The same, also while the recorder seems to have it no more. */
  known: User | undefined;
  /** The last one about the account, which the recorder has perhaps carried out. */
  order: Order<Account> | undefined;
};

type Lists = { users: readonly User[]; groups: readonly UserGroup[] };

/** What has become of an account: `regrouped` by somebody else, `deleted` by this page, or `gone` without it. */
export type News =
  | { readonly is: 'same' }
  | { readonly is: 'deleted' }
  | { readonly is: 'gone' }
  | { readonly is: 'renewed' | 'regrouped'; readonly user: User };

/** Tells what the newest lists say of the account in the form. What this page has done itself is no news. */
export function followAccount({ user, known, order }: Followed, { users, groups }: Lists): News {
  const sent = order?.state === 'refused' ? undefined : order?.sent;
  const find = (wanted?: User) => wanted && users.find(({ username }) => username === wanted.username);
  const made = find(sent?.user);
  // Somebody else may have made one of that name a moment before.
  const isForeign = !known && made?.groupName !== sent?.user?.groupName;
  const found = isForeign ? undefined : (made ?? find(known));
  if (!found) {
    if (sent && !sent.user) return { is: 'deleted' };
    return { is: user ? 'gone' : 'same' };
  }
  const isRegrouped = user !== undefined && found.groupName !== user.groupName;
  // The two lists come one after the other. Without the newer groups, one that was renamed looks like another one.
  const isGroupAwaited = isRegrouped && !groups.some(({ name }) => name === found.groupName);
  if (found === user || isGroupAwaited) return { is: 'same' };
  const isOwn = found.groupName === sent?.user?.groupName;
  return { is: isRegrouped && !isOwn ? 'regrouped' : 'renewed', user: found };
}
