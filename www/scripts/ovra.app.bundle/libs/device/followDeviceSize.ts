import { DeviceUtils } from './DeviceUtils';

/** Milliseconds between two looks at whether the phone has said by now what it is. */
const INTERVAL = 500;

/**
 * Tells when the device may have become a larger one than it was taken for: a phone may say late that it is a tablet, and some
 * can be unfolded. The returned function ends that.
 */
export function followDeviceSize(onChange: () => void): () => void {
  window.addEventListener('resize', onChange);
  const timer = setInterval(() => {
    if (DeviceUtils.isUnknownPlatform()) return;
    clearInterval(timer);
    onChange();
  }, INTERVAL);
  return () => {
    window.removeEventListener('resize', onChange);
    clearInterval(timer);
  };
}
