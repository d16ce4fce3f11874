import { FULL_PERMISSIONS_COUNT, type PermissionFlag } from './Permission';

/** A set of flags, in the order in which they were added. */
export class Permissions {
  #flags: readonly PermissionFlag[];

  /** @param flags kept as they are, also when one comes twice */
  constructor(flags: readonly PermissionFlag[] = []) {
    this.#flags = [...flags];
  }

  getPermissions(): PermissionFlag[] {
    return [...this.#flags];
  }

  hasPermission(flag: PermissionFlag): boolean {
    return this.#flags.includes(flag);
  }

  hasAnyPermissions(flags: readonly PermissionFlag[]): boolean {
    return flags.some((flag) => this.hasPermission(flag));
  }

  hasAllPermissions(flags: readonly PermissionFlag[]): boolean {
    return flags.every((flag) => this.hasPermission(flag));
  }

  hasFullPermissions(): boolean {
    return this.#flags.length === FULL_PERMISSIONS_COUNT;
  }

  addPermission(flag: PermissionFlag): void {
    if (!this.hasPermission(flag)) this.#flags = [...this.#flags, flag];
  }

  removePermission(flag: PermissionFlag): void {
    this.#flags = this.#flags.filter((held) => held !== flag);
  }

  /** Adds what the other set holds and this one doesn't. */
  mergePermissions(other: Permissions): void {
    for (const flag of other.getPermissions()) this.addPermission(flag);
  }
}
