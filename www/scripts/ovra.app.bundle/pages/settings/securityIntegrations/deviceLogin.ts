import * as KZWEB2 from '../../../../api-v2';
import SecurityIntegrationsStore from '../../../stores/SecurityIntegrationsStore';

type Device = KZWEB2.SecurityIntegrationsDevice;

/** Not after a failed command either, although the device is still there. */
export const canLogIn = ({ connectionStatus, authType }: Device): boolean =>
  connectionStatus === KZWEB2.securityIntegrationsDeviceConnectionStatus.connectionSuccessful &&
  authType !== KZWEB2.securityIntegrationsAuthType.none;

const isKept = (device: Device): boolean =>
  SecurityIntegrationsStore.getCredentialsForDevice(device) !== undefined;

/** Whether the next action needs no question, be it that the log-in to the device was kept. */
export const isLoggedIn = (device: Device): boolean => device.isLoggedIn() || isKept(device);

/** Whether there is a log-in to forget. */
export const hasCredentials = (device: Device): boolean =>
  isKept(device) || (device.isLoggedIn() && canLogIn(device));
