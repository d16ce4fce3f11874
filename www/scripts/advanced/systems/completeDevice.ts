import type { DeviceConfig } from '../../api-v2/admin/DeviceConfig';

/** Adds to a device what live changes don't tell, and what was read of it before. */
export function completeDevice(listed: DeviceConfig, known: DeviceConfig | undefined): DeviceConfig {
  listed.videoStandard ||= known?.videoStandard ?? 0;
  listed.connectionProtocol ||= known?.connectionProtocol ?? 0;
  return listed;
}
