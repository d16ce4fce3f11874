import type { Site } from './Site';
import type { User } from './site/records';

/** The tokens that the old password has brought don't log in any more. */
export function changePassword(site: Site, user: User, password: string): void {
  user.password = password;
  revokeLoginTokens(site, [user]);
}

/** Leaves these users only their passwords to log in with. */
export function revokeLoginTokens({ loginTokens }: Site, users: readonly User[]): void {
  for (const [token, owner] of loginTokens) if (users.includes(owner)) loginTokens.delete(token);
}
