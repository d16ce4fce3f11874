import type * as KZWEB2 from '../../../api-v2';
import { Permission } from '../../types/Permission';
import { getServerKey } from '../../types/StoreUtils';
import HostDeviceStore from '../HostDeviceStore';
import PermissionsStore from '../PermissionsStore';

/** Whether to offer talking to a device. It changes with `HostDeviceStore` and `PermissionsStore`. */
export const canTalkTo = ({ server, supportsOutput }: KZWEB2.AudioDevice): boolean =>
  supportsOutput &&
  HostDeviceStore.getAudioCaptureSupported() &&
  (PermissionsStore.getServerPermissions(getServerKey(server))?.hasPermission(Permission.live.twoWayAudio) ??
    false);
