import * as KZWEB2 from '../../api-v2';
import { getPhoneShell } from '../host/phoneShell';
import { isAndroid, isiOS } from './device/device';
import { Logger } from './Logger';
import { OemContent } from './OemContent';

const logger = Logger.getLogger('PushNotificationUtils');

/** Whether this device can be notified. A browser never can. */
export function canPush(): boolean {
  if (!isiOS() && !isAndroid()) return false;
  if (!OemContent.pushNotify.enable) return false;
  if (getPhoneShell()?.push) return true;
  logger.error('No push notification plugin found.');
  return false;
}

/** The push network of this device, as a web service knows it. */
export function determinePushType(): number | undefined {
  if (isiOS()) return KZWEB2.PushNotificationClientType.APNS;
  return isAndroid() ? KZWEB2.PushNotificationClientType.FCM : undefined;
}
