import { isEqual, mapValues } from 'es-toolkit';
import type * as KZWEB2 from '../../../api-v2';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
import { createDefaultServerUserData, type ServerUserData } from '../../types/ServerUserData';
import type { ServiceUserData } from '../../types/ServiceUserData';
import { getServerKey, getServiceKey, isServerKeyForService, withoutOwners } from '../../types/StoreUtils';
import { type Entries, findEntry } from './entries';
import { LEGACY_ENABLE_ALL_SERVERS_ADDRESS_FLAG } from './legacyServerFlag';

type ServiceSettings = Pick<
  ServiceUserData,
  'enableAllServers' | 'useDefaultCredentials' | 'defaultUsername' | 'defaultPassword'
>;

/** Decides for each recorder of a list what the user has not: whether it is in use, and how to log in to it. */
export function decideOnServers(
  entries: Entries,
  service: KZWEB2.Service,
  servers: readonly KZWEB2.Server[],
  settings: ServiceSettings | undefined,
): Entries {
  if (servers.length === 0) return entries;
  const mark = `${getServiceKey(service)}/${LEGACY_ENABLE_ALL_SERVERS_ADDRESS_FLAG}/`;
  // With a single recorder there is nothing to choose.
  const isEnabledAtFirst = servers.length === 1 || settings?.enableAllServers === true;

  const decide = (server: KZWEB2.Server): ServerUserData => {
    const known = findEntry(entries, server);
    const enabled = known?.enabled || mark in entries || (!known && isEnabledAtFirst);
    const listed = { listedName: server.name, listedSerial: server.detailInfo?.serialNo || '' };
    const entry = { ...createDefaultServerUserData(), ...known, enabled, ...listed };
    return chooseLogin(entry, server, settings);
  };
  const decided = servers.map((server) => [getServerKey(server), decide(server)] as const);
  const outdatedKeys = [mark, ...servers.map((server) => getServerKey(server, true))];
  const serials = decided.map(([, { listedSerial }]) => listedSerial);
  const hasMoved = (key: string, { listedSerial }: ServerUserData) =>
    isServerKeyForService(key, service) && serials.includes(listedSerial);
  const known = mapValues(withoutOwners(entries, ...outdatedKeys), (entry, key) =>
    hasMoved(key, entry) ? { ...entry, listedSerial: '' } : entry,
  );
  return { ...known, ...Object.fromEntries(decided) };
}

/** A log-in for which a name or a password is missing would fail: the recorder waits until the user enters them. */
function chooseLogin(
  entry: ServerUserData,
  { canAutoLogin, loginRequired }: KZWEB2.Server,
  settings: ServiceSettings | undefined,
): ServerUserData {
  const { notSet, none, auto, explicit } = ServerLoginTypes;
  if (settings && hasLostDefaultPassword(entry, settings))
    return { ...entry, password: settings.defaultPassword };
  if (entry.loginType !== notSet) return entry;
  if (settings?.useDefaultCredentials) {
    return withDefaultCredentials(entry, settings) ?? { ...entry, loginType: explicit, enabled: false };
  }
  if (canAutoLogin) return { ...entry, loginType: auto };
  if (!loginRequired) return { ...entry, loginType: none };
  return { ...entry, loginType: explicit, enabled: entry.enabled && hasCredentials(entry) };
}

/** What becomes of a recorder's entry when the settings of its web service change. */
export function followSettings(entry: ServerUserData, settings: ServiceSettings): ServerUserData {
  const followed = followLogin(entry, settings);
  const canLogIn = followed.loginType !== ServerLoginTypes.explicit || hasCredentials(followed);
  return settings.enableAllServers && canLogIn ? { ...followed, enabled: true } : followed;
}

function followLogin(entry: ServerUserData, settings: ServiceSettings): ServerUserData {
  const { notSet, none, serviceDefault, explicit } = ServerLoginTypes;
  const isSettled =
    entry.hasOwnLogin || entry.loginType === none || (entry.loginType === explicit && hasCredentials(entry));
  if (isSettled) return entry;
  if (settings.useDefaultCredentials) return withDefaultCredentials(entry, settings) ?? entry;
  return entry.loginType === serviceDefault ? { ...entry, loginType: notSet } : entry;
}

/** What becomes of a recorder's entry when somebody chooses how to log in to it. */
export function chooseOwnLogin(
  entry: ServerUserData,
  login: Pick<ServerUserData, 'loginType' | 'username' | 'password'>,
  settings: ServiceSettings | undefined,
): ServerUserData {
  const chosen = { ...entry, ...login, password: login.password || entry.password };
  const isDefault = settings && isEqual(chosen, withDefaultCredentials(chosen, settings));
  return { ...chosen, hasOwnLogin: !isDefault };
}

/**
 * What becomes of a recorder's entry when another one may have its place: that waits until the user enters a log-in.
 *
 * @param hasDefaultLogin whether there is a log-in for all recorders, which would be sent to any that has none
 */
export function withoutPassword(entry: ServerUserData, hasDefaultLogin: boolean): ServerUserData {
  const { auto, explicit } = ServerLoginTypes;
  if (entry.password === '' && (entry.loginType === auto || !hasDefaultLogin)) return entry;
  return { ...entry, loginType: explicit, username: '', password: '', hasOwnLogin: true };
}

/** The entry is written down before the vault has its copy of the password. The application may end in between. */
const hasLostDefaultPassword = (
  { loginType, username, password }: ServerUserData,
  settings: ServiceSettings,
) =>
  loginType === ServerLoginTypes.explicit &&
  settings.useDefaultCredentials &&
  username === settings.defaultUsername &&
  password === '';

const hasCredentials = ({ username, password }: ServerUserData) => username !== '' && password !== '';

/** Nothing when one of the two texts is missing. */
function withDefaultCredentials(
  entry: ServerUserData,
  { defaultUsername: username, defaultPassword: password }: ServiceSettings,
): ServerUserData | undefined {
  const changed = { ...entry, loginType: ServerLoginTypes.explicit, username, password };
  return hasCredentials(changed) ? changed : undefined;
}
