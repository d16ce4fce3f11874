import type * as KZWEB2 from '../../../api-v2';
import { findLogin } from '../../libs/connection/OvraUtils';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { createDefaultServerUserData, type ServerUserData } from '../../types/ServerUserData';
import { isServerKeyForService } from '../../types/StoreUtils';
import ServerStore from '../ServerStore';
import ServiceStore from '../ServiceStore';

type Login = Pick<ServerUserData, 'loginType' | 'username'>;

const hasOwnName = ({ loginType }: Login) => loginType === ServerLoginTypes.explicit;

/**
 * Whether a recorder gets another user by a log-in. After a restart, a desktop browser no longer knows who was there: then it may be
 * anybody.
 */
export function isOtherUser(server: KZWEB2.Server, login: Login): boolean {
  const before = ServerStore.getUserData(server);
  return before?.loginType !== login.loginType || (hasOwnName(login) && before.username !== login.username);
}

/** The name by which a recorder knows its user: that of the log-in there, or else to its web service. */
export function getUserName(server: KZWEB2.Server): string {
  const ofService = ServiceStore.getUserData(server.service);
  const [, username] =
    findLogin(server, ServerStore.getUserData(server) ?? createDefaultServerUserData(), ofService) ?? [];
  return username ?? ofService?.authUsername ?? '';
}

/**
 * Tells whether a recorder has the same user as before, but not who that is: hundreds of names have the same mark. So it may be
 * written down where others can read it.
 */
export const getUserMark = (server: KZWEB2.Server): number =>
  Array.from(getUserName(server)).reduce(
    (mark, letter) => (mark * 31 + (letter.codePointAt(0) ?? 0)) % 65_521, // the largest prime of 16 bits
    0,
  );

/** The keys of the recorders that know their user only by the log-in to their web service. */
export const listKeysWithoutOwnName = (service: KZWEB2.Service): readonly string[] =>
  Object.entries(ServerStore.getState().userData).flatMap(([key, login]) =>
    isServerKeyForService(key, service) && !hasOwnName(login) ? [key] : [],
  );
