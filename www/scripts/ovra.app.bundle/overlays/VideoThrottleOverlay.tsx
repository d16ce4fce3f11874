/*
 * Puts an icon over a panel when its recorder is reached through a relay and the server store
 * calls it throttled. Both answers are looked up by way of the camera's recorder, and the children
 * are drawn either way.
 */
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import { useStores } from '../libs/useStores';
import ServerStore from '../stores/ServerStore';
import ServiceStore from '../stores/ServiceStore';
import { AddressType } from '../types/AddressType';
import { type Camera, recorderCameraOf } from '../types/Camera';
import type { OverlayProps } from './OverlayProps';
import styles from './VideoThrottleOverlay.module.css';

/** Marks a panel whose video a relay slows down. */
export function VideoThrottleOverlay({ camera, children }: Partial<OverlayProps>) {
  const isSlowedDown = useStores(() => camera && isThrottled(camera));
  return (
    <>
      {isSlowedDown && <Icon icon={Icons.throttle} className={styles.mark} />}
      {children}
    </>
  );
}

/** What lies in the cloud never passes through a relay. */
function isThrottled(camera: Camera): boolean {
  const server = recorderCameraOf(camera)?.server;
  // The throttled flag counts only while the service's address is a relay; with any other address
  // there is no mark.
  if (!server || ServiceStore.getAddressType(server.service) !== AddressType.relay) return false;
  return ServerStore.isRelayThrottled(server);
}
