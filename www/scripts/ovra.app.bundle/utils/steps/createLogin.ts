import type * as KZWEB2 from '../../../api-v2';
import type ServerActions from '../../actions/ServerActions';
import { findLogin } from '../../libs/connection/OvraUtils';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { createDefaultServerUserData } from '../../types/ServerUserData';

/** What `performLogin` wants for a recorder. It refuses the type that stands for no log-in at all. */
export function createLogin(server: KZWEB2.Server): Parameters<typeof ServerActions.performLogin> {
  const stored = ServerStore.getUserData(server) ?? createDefaultServerUserData();
  const login = findLogin(server, stored, ServiceStore.getUserData(server.service));
  return [server, ...(login ?? [ServerLoginTypes.notSet])];
}
