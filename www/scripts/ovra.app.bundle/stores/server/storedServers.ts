import { DeviceUtils } from '../../libs/device/DeviceUtils';
import { type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import { documentIn, documentsIn, flagIn, type StoredDocument, textIn } from '../../types/StoredDocument';
import type { Entries } from './entries';

/** What local storage and backups hold of a recorder. */
export type StoredServer = {
  serverKey: string;
  enabled: boolean;
  listedName?: string;
  listedSerial?: string;
  loginType?: ServerLoginType;
  hasOwnLogin?: boolean;
  credentials?: { username: string; password: string };
};

/**
 * Other people may sit down at a desktop browser: there, no log-in is stored, but that a recorder has had one of its own. The next
 * start asks for that, and doesn't use the one for all recorders, which may be somebody else's. Nor does a browser store that a
 * recorder is off for want of a log-in, since another window may have it.
 */
export const toStoredServers = (entries: Entries): StoredServer[] =>
  Object.entries(entries).flatMap(([serverKey, { enabled, listedName, listedSerial, ...login }]) => {
    const { loginType, hasOwnLogin, username, password } = login;
    const listed = { ...(listedName && { listedName }), ...(listedSerial && { listedSerial }) };
    const stored = { serverKey, enabled, ...listed };
    if (DeviceUtils.isBrowser() && hasOwnLogin) return { ...stored, loginType, hasOwnLogin };
    const hasLogin = loginType !== ServerLoginTypes.explicit || (username && password);
    if (DeviceUtils.isBrowser()) return hasLogin ? stored : [];
    return {
      ...stored,
      ...(loginType !== ServerLoginTypes.notSet && { loginType }),
      ...(username && password && { credentials: { username, password } }),
    };
  });

export const readStoredServers = (document: StoredDocument): Entries =>
  Object.fromEntries(
    documentsIn(document, 'servers').map((stored) => {
      const credentials = documentIn(stored, 'credentials');
      const loginType = Object.values(ServerLoginTypes).find((type) => type === stored.loginType);
      const userData = {
        enabled: flagIn(stored, 'enabled'),
        username: textIn(credentials, 'username'),
        password: textIn(credentials, 'password'),
        loginType: loginType ?? ServerLoginTypes.notSet,
        hasOwnLogin: flagIn(stored, 'hasOwnLogin'),
        listedName: textIn(stored, 'listedName'),
        listedSerial: textIn(stored, 'listedSerial'),
      };
      return [textIn(stored, 'serverKey'), userData];
    }),
  );
