import type * as KZWEB2 from '../../../api-v2';
import type ServerActions from '../../actions/ServerActions';
import ServerStore from '../../stores/ServerStore';
import ServiceStore from '../../stores/ServiceStore';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';

/** What `performLogin` wants for a recorder. The user name and password go along only with the types that take them. */
export function createLogin(server: KZWEB2.Server): Parameters<typeof ServerActions.performLogin> {
  const { loginType = ServerLoginTypes.notSet, username, password } = ServerStore.getUserData(server) ?? {};
  const { defaultUsername, defaultPassword } = ServiceStore.getUserData(server.service) ?? {};
  switch (loginType) {
    case ServerLoginTypes.explicit:
      return [server, loginType, username, password];
    case ServerLoginTypes.serviceDefault:
      return [server, loginType, defaultUsername, defaultPassword];
    default:
      return [server, loginType];
  }
}
