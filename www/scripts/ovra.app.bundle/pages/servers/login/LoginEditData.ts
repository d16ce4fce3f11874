import type * as KZWEB2 from '../../../../api-v2';
import { getAvailableLoginTypes, getLoginType } from '../../../libs/connection/LoginUtils';
import ServerStore from '../../../stores/ServerStore';
import ServiceStore from '../../../stores/ServiceStore';
import { ServerLoginTypes } from '../../../types/ServerLoginTypes';
import { isServicePlaceholder } from '../../../types/ServicePlaceholder';

export type LoginEditData = {
  /** Whether the recorder is used without a log-in. */
  passthrough: boolean;
  username: string;
  /** Empty until another one is typed: the saved password is never shown. */
  password: string;
};

const EMPTY: LoginEditData = { passthrough: false, username: '', password: '' };

/** What the editor begins with. About a web service itself it begins empty. */
export function getInitialLogin(server: KZWEB2.Server): LoginEditData {
  const userData = ServerStore.getUserData(server);
  if (!userData) return EMPTY;
  const loginTypes = getAvailableLoginTypes(server, ServiceStore.getUserData(server.service));
  const passthrough = getLoginType(userData, loginTypes) === ServerLoginTypes.none;
  return { ...EMPTY, passthrough, username: passthrough ? '' : userData.username };
}

/** Says what happens to what is left empty, where something is saved. */
export function getLoginHint(server: KZWEB2.Server): string {
  if (isServicePlaceholder(server)) {
    const { authUsername, authPassword } = ServiceStore.getUserData(server.service) ?? {};
    return authUsername || authPassword ? KZ._('A field that you leave empty keeps what is saved.') : '';
  }
  return ServerStore.getUserData(server)?.password ? KZ._('Leave it empty to keep the saved password.') : '';
}
