import * as KZWEB2 from '../../api-v2';
import { Permission, type PermissionFlag } from './Permission';
import { Permissions } from './Permissions';
import { getServerKey } from './StoreUtils';

const { livePermissions, searchPermissions, configPermissions, groupPermissions } = KZWEB2.userPermissions;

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
  constructor(
    readonly serverKey = '',
    flags?: readonly PermissionFlag[],
  ) {
    super(flags);
  }

  /** What the user may do now: by the log-in, or as anybody while no log-in holds. */
  static fromServer(server: KZWEB2.Server): ServerPermissions {
    const flags = server
      .getCurrentGroupPermissions()
      .permissions.map((permission) => userPermissionToPermissionValue.get(permission))
      .filter((flag) => flag !== undefined);
    return new ServerPermissions(getServerKey(server), flags);
  }
}
