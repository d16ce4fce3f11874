import * as KZWEB2 from '../../../../api-v2';
import { deviceIsConnected } from '../../../libs/securityIntegrations/SecurityIntegrationsUtils';
import SecurityIntegrationsStore from '../../../stores/SecurityIntegrationsStore';

type Device = KZWEB2.SecurityIntegrationsDevice;

export const canLogIn = (device: Device): boolean =>
  deviceIsConnected(device) && device.authType !== KZWEB2.securityIntegrationsAuthType.none;

const isKept = (device: Device): boolean =>
  SecurityIntegrationsStore.getCredentialsForDevice(device) !== undefined;

/** Whether the next action needs no question, be it that the log-in to the device was kept. */
export const isLoggedIn = (device: Device): boolean => device.isLoggedIn() || isKept(device);

/** Whether there is a log-in to forget. */
export const hasCredentials = (device: Device): boolean =>
  isKept(device) || (device.isLoggedIn() && canLogIn(device));
