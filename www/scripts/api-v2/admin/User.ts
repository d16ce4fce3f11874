import { accountTypes } from '../head/permissionTables';
import type { Server } from '../Server';

/** A user account of a recorder. */
export class User {
  /** Whether the account is gone from its directory. Only directory accounts have the field at all. */
  declare isOrphaned?: boolean;

  /** @param isManaged whether the account is kept elsewhere, so that it can't be changed here */
  constructor(
    public server: Server | null = null,
    public username = '',
    public groupName = '',
    public accountType: number = accountTypes.local,
    isOrphaned?: boolean,
    public isManaged = false,
  ) {
    if (accountType === accountTypes.ldap && isOrphaned !== undefined) this.isOrphaned = isOrphaned;
  }
}
