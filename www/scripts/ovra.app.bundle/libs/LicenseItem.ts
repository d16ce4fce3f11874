import type { DeviceType } from './device/DeviceTypes';
import { DeviceUtils } from './device/DeviceUtils';

/** A licence text, and the libraries that it covers. */
export class LicenseItem {
  /**
   * @param path of the text, from the web root
   * @param libs the names of the libraries, at least one
   * @param platforms the devices on which they are used; none stands for all
   * @param features whether what needs them is there: all must say so
   */
  constructor(
    readonly path: string,
    readonly libs: readonly string[],
    readonly platforms: readonly DeviceType[] = [],
    readonly features: readonly (() => boolean)[] = [],
  ) {}

  /** Whether this device uses the libraries. */
  active(): boolean {
    const isForDevice = this.platforms.length === 0 || this.platforms.includes(DeviceUtils.getDeviceType());
    return isForDevice && this.features.every((isNeeded) => isNeeded());
  }

  /** As rows and titles show them. */
  get names(): string {
    return this.libs.join(', ');
  }
}
