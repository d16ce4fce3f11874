import type { Site } from './Site';
import type { User } from './site/records';

/** The tokens that the old password has brought don't log in any more. */
export function changePassword({ loginTokens }: Site, user: User, password: string): void {
  user.password = password;
  for (const [token, owner] of loginTokens) if (owner === user) loginTokens.delete(token);
}
