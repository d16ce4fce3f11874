import { openUrlInSystemBrowser } from '../connection/OvraUtils';
import { DeviceTypes } from './DeviceTypes';
import { DeviceUtils } from './DeviceUtils';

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

/** An address without the user name and the password that may stand in it. */
export function withoutLogin(address: URL): string {
  const open = new URL(address);
  open.username = '';
  open.password = '';
  return open.href;
}

/** A part of an address as people read it. */
export function decodePart(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part; // a percent sign that means itself
  }
}
