/*
 * Checks what DeviceUtils reports in a browser, on phones and tablets, and before a phone has
 * described itself. A test sets the scene with fakeScreen and startFakePhone, then asks. No reload
 * is needed in between, because DeviceUtils reads shell and screen afresh at every call.
 */
import { expect, test } from 'vitest';
import { fakeScreen, startFakePhone } from '../../../../../test/browser/fakePhone';
import { PlatformTypes } from '../../types/SupportedPlatforms';
import { DeviceTypes } from './DeviceTypes';
import { DeviceUtils } from './DeviceUtils';

test('a browser is neither phone nor tablet, whatever its size', () => {
  // Phone-sized on purpose: with no phone started, the size must not count.
  fakeScreen(360, 640);

  expect(DeviceUtils.getDeviceType()).toBe(DeviceTypes.browser);
  expect(DeviceUtils.getPlatform()).toBe(PlatformTypes.browser);
  expect([DeviceUtils.isPhone(), DeviceUtils.isTablet()]).toEqual([undefined, undefined]);
  expect(DeviceUtils.isUnknownPlatform()).toBe(false);
  expect(DeviceUtils.getModel()).toBe('Browser');
  expect(DeviceUtils.getVersion()).toEqual([1, 0, 0, 0]);
});

// Both sides must exceed the limit, so 932 by 430 is a phone because of its height, and 800 by
// 1280 is a tablet either way round.
test.each([
  { width: 800, height: 1280, platform: PlatformTypes.tablet },
  { width: 1280, height: 800, platform: PlatformTypes.tablet },
  { width: 600, height: 1024, platform: PlatformTypes.phone },
  { width: 932, height: 430, platform: PlatformTypes.phone },
])('a device of $width by $height counts as platform $platform', ({ width, height, platform }) => {
  startFakePhone();
  fakeScreen(width, height);

  expect(DeviceUtils.getPlatform()).toBe(platform);
});

test('a phone that has not told about itself is unknown, and known as soon as it has', () => {
  const { shell } = startFakePhone({ device: undefined });

  expect(DeviceUtils.getDeviceTypeName()).toBe('Unknown');
  expect(DeviceUtils.getModel()).toBe('Unknown');
  expect(DeviceUtils.getVersionString()).toBe('');
  expect(DeviceUtils.getVersion()).toEqual([0, 0, 0, 0]);
  expect(DeviceUtils.getPlatform()).toBe(PlatformTypes.unknown);
  expect(DeviceUtils.isUnknownPlatform()).toBe(true);

  // The same shell object is filled in later. It still names no version, so the empty text counts
  // as '0' and is padded to four zeros.
  shell.device = { platform: 'iOS', model: 'iPhone16,1' };

  expect(DeviceUtils.getDeviceTypeName()).toBe('iOS');
  expect(DeviceUtils.getModel()).toBe('iPhone16,1');
  expect(DeviceUtils.getVersion()).toEqual([0, 0, 0, 0]);
});

// A fifth part is cut off and absent ones become 0. From '0_r1' parseInt reads 0, while 'beta'
// gives no number and stays text.
test.each([
  { version: '10', parts: [10, 0, 0, 0] },
  { version: '7.1.2.5.9', parts: [7, 1, 2, 5] },
  { version: '8.0.0_r1', parts: [8, 0, 0, 0] },
  { version: '9.beta', parts: [9, 'beta', 0, 0] },
])('version $version has the four parts $parts', ({ version, parts }) => {
  startFakePhone({ device: { platform: 'Android', version } });

  expect(DeviceUtils.getVersion()).toEqual(parts);
});
