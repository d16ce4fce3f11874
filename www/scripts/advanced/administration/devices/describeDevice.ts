import type { DeviceConfig } from '../../../api-v2/admin/DeviceConfig';
import { addressText } from './address';

/** Tells a device from all others: its name and address, and below them the cameras that it has besides. */
export function describeDevice(device: DeviceConfig): string {
  const { name, cameraInfo } = device;
  const cameras = cameraInfo.filter((camera) => camera.isPrimary && camera.name !== name);
  const lines = [name, addressText(device), cameras.map((camera) => camera.name).join(', ')];
  return lines.filter(Boolean).join('\n');
}
