import { accessLevelType, groupPriorityTypes } from '../head/permissionTables';

/** The permissions of a group as a recorder sends and takes them: one bit for each. */
export type PermissionMasks = { user: number; admin: number; group: number };

/** The named permissions of a group, those of all areas in one list. */
export class UserGroupPermissions {
  /** @param permissions values of `userPermissions`; 0 is one of them */
  constructor(public permissions: readonly number[] = []) {}

  hasPermission(value: number): boolean {
    return this.permissions.includes(value);
  }

  hasAnyPermissions(values: readonly number[]): boolean {
    return values.some((value) => this.hasPermission(value));
  }

  hasAllPermissions(values: readonly number[]): boolean {
    return values.every((value) => this.hasPermission(value));
  }
}

/** The items that a custom group may use, where it may not use all of their kind. */
export class CustomGroupPermissions {
  constructor(
    public cameras: readonly number[] = [],
    public audios: readonly number[] = [],
    public serials: readonly number[] = [],
    public softTriggers: readonly number[] = [],
  ) {}
}

/** How a group fares when two users want the same thing: the higher value takes over. */
export class UserGroupPriority {
  constructor(
    public priority: number = groupPriorityTypes.none,
    public value = -1,
  ) {}
}

/** A group of a recorder's users, with everything they may do. */
export class UserGroup {
  /**
   * @param guid names a custom group; built-in groups have none
   * @param isManaged whether an outside party administers the group, so that the recorder's users can't edit it
   * @param furtherPermissions those of a newer recorder that have no name here; it gets them back as they came
   */
  constructor(
    public name = '',
    public accessLevel: number = accessLevelType.unknown,
    public permissions?: UserGroupPermissions,
    public priorities: readonly UserGroupPriority[] = [],
    public guid: string | null = '',
    public customGroupPermissions?: CustomGroupPermissions,
    public isManaged = false,
    public furtherPermissions: PermissionMasks = { user: 0, admin: 0, group: 0 },
  ) {}

  getPriority(kind: number): UserGroupPriority | undefined {
    return this.priorities.find(({ priority }) => priority === kind);
  }

  setPriority(kind: number, value: number): void {
    const known = this.getPriority(kind);
    if (known) known.value = value;
    else this.priorities = [...this.priorities, new UserGroupPriority(kind, value)];
  }
}
