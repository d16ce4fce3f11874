import * as KZWEB2 from '../../www/scripts/api-v2';
import ServerActions from '../../www/scripts/ovra.app.bundle/actions/ServerActions';
import type { PermissionFlag } from '../../www/scripts/ovra.app.bundle/types/Permission';
import { ServerLoginTypes } from '../../www/scripts/ovra.app.bundle/types/ServerLoginTypes';

/** Gives the user these permissions, as a log-in to some recorder does, until all data is reset. */
export function allow(...flags: readonly PermissionFlag[]): void {
  const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.example'), 'Gate', '1', true, '0x1');
  server.setUserGroup(new KZWEB2.UserGroup('', 0, new KZWEB2.UserGroupPermissions(flags)));
  ServerActions.performLoginSuccess(server, ServerLoginTypes.explicit);
}
