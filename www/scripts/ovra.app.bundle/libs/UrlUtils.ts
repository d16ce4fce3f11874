import { DeviceTypes } from './DeviceTypes';
import { DeviceUtils } from './DeviceUtils';
import { openUrlInSystemBrowser } from './OvraUtils';

/** Where the application that follows this one can be had. */
export const SUCCESSOR_PAGES = {
  appStore: 'https://apps.brinmoor.example/ios',
  androidStore: 'https://apps.brinmoor.example/android',
};

export const openInSystemBrowser = openUrlInSystemBrowser;

/** Opens the successor's page in the platform's app store. */
export function goToAppStore(): void {
  const isApple = DeviceUtils.getDeviceType() === DeviceTypes.iOS;
  openInSystemBrowser(isApple ? SUCCESSOR_PAGES.appStore : SUCCESSOR_PAGES.androidStore);
}
