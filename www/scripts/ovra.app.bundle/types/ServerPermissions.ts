import { xor } from 'es-toolkit';
import * as KZWEB2 from '../../api-v2';
import { rightsOf } from '../../api-v2/permissions/rights';
import { Permission, type PermissionFlag } from './Permission';
import { Permissions } from './Permissions';
import { getServerKey } from './StoreUtils';

const { livePermissions, searchPermissions, configPermissions, groupPermissions } = KZWEB2.userPermissions;
const { powerUser, fullAdmin } = KZWEB2.accessLevelType;

/** The flag for each permission that a recorder names. What has no flag here is left out. */
const userPermissionToPermissionValue: ReadonlyMap<number, PermissionFlag> = new Map([
  ...pairsOf(livePermissions, Permission.live),
  ...pairsOf(searchPermissions, Permission.search),
  ...pairsOf(configPermissions, Permission.config),
  [groupPermissions.groupVideo, Permission.group.video],
  [groupPermissions.groupAudio, Permission.group.audio],
  [groupPermissions.groupSerial, Permission.group.serial],
  [groupPermissions.groupSoftTrigger, Permission.group.softTrigger],
]);

/** Pairs what has the same name in both tables. */
function pairsOf<Name extends string>(
  named: Readonly<Record<Name, number>>,
  flags: Readonly<Record<Name, PermissionFlag>>,
): [number, PermissionFlag][] {
  return Object.entries<PermissionFlag>(flags).map(([name, flag]) => [named[name as Name], flag]);
}

/** What one recorder allows. */
export class ServerPermissions extends Permissions {
  /** @param canConfigure whether the user may change the settings of cameras, for which there is no flag */
  constructor(
    readonly serverKey = '',
    flags?: readonly PermissionFlag[],
    readonly canConfigure = false,
  ) {
    super(flags);
  }

  differFrom(other: ServerPermissions): boolean {
    return (
      this.canConfigure !== other.canConfigure ||
      xor(this.getPermissions(), other.getPermissions()).length > 0
    );
  }

  /** What the user may do now: by the log-in, or as anybody while no log-in holds. */
  static fromServer(server: KZWEB2.Server): ServerPermissions {
    const { permissions, group } = rightsOf(server);
    const level = permissions.accessLevel; // recorders without user groups name one, too
    const flags = group.permissions
      .map((permission) => userPermissionToPermissionValue.get(permission))
      .filter((flag) => flag !== undefined);
    return new ServerPermissions(getServerKey(server), flags, level === powerUser || level === fullAdmin);
  }
}
