import { accountTypes } from '../head/permissionTables';
import type { UserGroup } from '../permissions/UserGroup';
import { type Callback, requireCallback } from '../request/call';
import type { Server } from '../Server';
import { deleteUser, rememberName, updateUser } from '../server/userChanges';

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
    rememberName(this, username);
    if (accountType === accountTypes.ldap && isOrphaned !== undefined) this.isOrphaned = isOrphaned;
  }

  /**
   * Gives the account the name that `username` holds by now.
   * @param group the account's group from now on, which itself becomes what is told here
   * @param password leaves the old one when it is empty
   */
  update(callback: Callback, group?: UserGroup, password?: string): void {
    requireCallback(callback);
    updateUser(this, callback, group, password);
  }

  /** Deletes this account, and never the one whose name it was refused. */
  deleteUser(callback: Callback): void {
    requireCallback(callback);
    deleteUser(this, callback);
  }
}
