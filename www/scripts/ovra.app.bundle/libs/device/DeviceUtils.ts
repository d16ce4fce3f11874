import { getPhoneShell } from '../../host/phoneShell';
import { MIN_TABLET_DIMENSIONS, type PlatformType, PlatformTypes } from '../../types/SupportedPlatforms';
import { type DeviceType, DeviceTypes } from './DeviceTypes';
import { deviceSupportsStorageType, isAndroid, isBrowser, isiOS } from './device';

function getDeviceType(): DeviceType {
  if (isBrowser()) return DeviceTypes.browser;
  if (isiOS()) return DeviceTypes.iOS;
  if (isAndroid()) return DeviceTypes.android;
  return DeviceTypes.unknown;
}

function getDeviceTypeName(): string {
  const names = {
    [DeviceTypes.browser]: KZ._('Browser'),
    [DeviceTypes.iOS]: KZ._('iOS'),
    [DeviceTypes.android]: KZ._('Android'),
    [DeviceTypes.unknown]: KZ._('Unknown'),
  };
  return names[getDeviceType()];
}

function getModel(): string {
  if (isBrowser()) return KZ._('Browser');
  return getPhoneShell()?.device?.model || KZ._('Unknown');
}

function getVersionString(): string {
  if (isBrowser()) return '1.0';
  return getPhoneShell()?.device?.version ?? '';
}

/** Always four parts: numbers, and as text what does not begin with one. */
function getVersion(): (number | string)[] {
  const parts = (getVersionString() || '0').split('.');
  return [...parts, '0', '0', '0'].slice(0, 4).map((part) => {
    const number = Number.parseInt(part, 10);
    return Number.isNaN(number) ? part : number;
  });
}

const isDevice = (): boolean => isAndroid() || isiOS();

/** Both directions count, so that turning a device changes nothing. */
const hasTabletDimensions = (): boolean =>
  window.screen.width > MIN_TABLET_DIMENSIONS && window.screen.height > MIN_TABLET_DIMENSIONS;
const hasPhoneDimensions = (): boolean => !hasTabletDimensions();

/** Neither yes nor no in a browser. */
const isTablet = (): boolean | undefined => (isDevice() ? hasTabletDimensions() : undefined);
const isPhone = (): boolean | undefined => (isDevice() ? hasPhoneDimensions() : undefined);

const isUnknownPlatform = (): boolean => getDeviceType() === DeviceTypes.unknown;

function getPlatform(): PlatformType {
  if (isPhone()) return PlatformTypes.phone;
  if (isTablet()) return PlatformTypes.tablet;
  return isBrowser() ? PlatformTypes.browser : PlatformTypes.unknown;
}

/** What the application runs on. Every call looks afresh, since a phone tells about itself only after a while. */
export const DeviceUtils = {
  getDeviceType,
  getDeviceTypeName,
  getModel,
  getVersionString,
  getVersion,
  isDevice,
  hasTabletDimensions,
  hasPhoneDimensions,
  isTablet,
  isPhone,
  isBrowser,
  isUnknownPlatform,
  getPlatform,
  deviceSupportsStorageType,
};
