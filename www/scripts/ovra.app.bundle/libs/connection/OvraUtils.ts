import * as KZWEB2 from '../../../api-v2';
import { getPhoneShell } from '../../host/phoneShell';
import { ServerLoginTypes } from '../../types/ServerLoginTypes';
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
  if (!server.loginRequired || server.isLoggedIn()) return false;
  if (!serverUserData || !serviceUserData) return true;
  switch (serverUserData.loginType) {
    case ServerLoginTypes.explicit:
    case ServerLoginTypes.serviceDefault:
      return lacksCredentials(serverUserData, serviceUserData);
    case ServerLoginTypes.auto:
      return !server.canAutoLogin;
    default:
      return !hasDefaults(serviceUserData) && !server.canAutoLogin;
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
