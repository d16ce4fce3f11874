import type { Service } from '../../api-v2/Service';
import { ServiceJpegForwardingSettings } from '../../api-v2/service/ServiceJpegForwardingSettings';
import { followSelectors } from '../core/followSelectors';
import { selectorBounds } from '../core/limits';

/**
 * Has cameras' own frames taken as they are, which spares the web service the work, until the user lowers the quality or the size of
 * the video: any other size or quality has to be transcoded.
 */
export function forwardFrames(service: Service): void {
  const settings = new ServiceJpegForwardingSettings(true, 0, 0);
  service.jpegForwarding = settings;
  const isLowered = { quality: false, size: false };
  followSelectors((name, value) => {
    isLowered[name] = value < selectorBounds[name].initialValue;
    settings.enabled = !isLowered.quality && !isLowered.size;
  });
}
