import * as KZWEB2 from '../../../api-v2';
import { getAccess } from '../../../api-v2/permissions/rights';
import { getPhoneShell } from '../../host/phoneShell';
import { type ServerLoginType, ServerLoginTypes } from '../../types/ServerLoginTypes';
import type { ServerUserData } from '../../types/ServerUserData';
import type { ServiceUserData } from '../../types/ServiceUserData';
import { DeviceTypes } from '../device/DeviceTypes';
import { DeviceUtils } from '../device/DeviceUtils';
import { OemContent } from '../OemContent';

type StoredLogin = Pick<ServerUserData, 'username' | 'password' | 'loginType'>;
type DefaultLogin = Pick<ServiceUserData, 'useDefaultCredentials' | 'defaultUsername' | 'defaultPassword'>;

/** Whether the recorder waits for a log-in that what the user has stored cannot provide. */
export function isLoginRequired(
  server: KZWEB2.Server,
  serverUserData?: StoredLogin,
  serviceUserData?: DefaultLogin,
): boolean {
  if (getAccess(server) !== 'locked') return false;
  return !serverUserData || !serviceUserData || !findLogin(server, serverUserData, serviceUserData);
}

/** How to log in to a recorder. */
export type Login = readonly [loginType: ServerLoginType, username?: string, password?: string];

/**
 * How to log in to a recorder with what is stored; nothing where it has to wait for the user. One that was open to all when the user
 * last decided on it may be locked by now.
 */
export function findLogin(
  { loginRequired, canAutoLogin }: Pick<KZWEB2.Server, 'loginRequired' | 'canAutoLogin'>,
  stored: StoredLogin,
  serviceUserData?: DefaultLogin,
): Login | undefined {
  const { explicit, serviceDefault, auto, none } = ServerLoginTypes;
  if (lacksCredentials(stored, serviceUserData)) return undefined;
  const { loginType, username, password } = stored;
  const byDefault = [
    serviceDefault,
    serviceUserData?.defaultUsername,
    serviceUserData?.defaultPassword,
  ] as const;
  switch (loginType) {
    case explicit:
      return [loginType, username, password];
    case serviceDefault:
      return byDefault;
    case auto:
      return canAutoLogin || !loginRequired ? [auto] : undefined;
    default:
      if (!loginRequired) return [none];
      if (hasDefaults(serviceUserData)) return byDefault;
      return canAutoLogin ? [auto] : undefined;
  }
}

/** Whether the user has chosen to log in with a name and a password, and one of them isn't stored. */
export function lacksCredentials(
  { loginType, username, password }: StoredLogin,
  serviceUserData?: DefaultLogin,
): boolean {
  if (loginType === ServerLoginTypes.explicit) return username === '' || password === '';
  return loginType === ServerLoginTypes.serviceDefault && !hasDefaults(serviceUserData);
}

const hasDefaults = (login?: DefaultLogin) =>
  Boolean(login?.useDefaultCredentials && login.defaultUsername && login.defaultPassword);

/** Whether the web service wants a log-in of its own, apart from those of its recorders. */
export function serviceRequiresAuth({ auth }: KZWEB2.Service): boolean {
  return auth.type !== KZWEB2.serviceAuthTypes.unknown && auth.type !== KZWEB2.serviceAuthTypes.none;
}

/** Whether the user must accept the brand's agreement before anything else. */
export function appRequiresEula(): boolean {
  return DeviceUtils.getDeviceType() !== DeviceTypes.browser && Boolean(OemContent.eula);
}

/** The empty text counts as a number here and in `isHexadecimalNumber`, for fields that are being typed into. */
export function isBaseTenNumber(value: string): boolean {
  return /^-?[0-9]*$/.test(value);
}

export function isHexadecimalNumber(value: string): boolean {
  return /^(0x)?[0-9a-fA-F]*$/.test(value);
}

/** Recorders have decimal or hexadecimal ids. No page has the user type one so far. */
export function isValidServerId(value: string): boolean {
  return (
    (isBaseTenNumber(value) && !Number.isNaN(Number.parseInt(value, 10))) ||
    (isHexadecimalNumber(value) && !Number.isNaN(Number.parseInt(value, 16)))
  );
}

/** What was opened in this run. The phone reports it like an address that somebody else has opened. */
export const openedAddresses = new Set<string>();

/** Leaves the application open. The phone knows what to do with other addresses too, such as "tel:". */
export function openUrlInSystemBrowser(url: string): void {
  openedAddresses.add(url);
  const phone = getPhoneShell();
  if (phone?.openInSystemBrowser) phone.openInSystemBrowser(url);
  else window.open(url, '_blank', 'noopener');
}
