import { DeviceUtils } from '../device/DeviceUtils';
import { formatString } from '../UiUtils';
import { MaxPanelsByPlatform } from '../video/MaxPanelsByPlatform';

/** The most cameras of one search: as many as the device shows at once. */
export const maxSearchPanelCount = (): number => MaxPanelsByPlatform[DeviceUtils.getPlatform()];

/** Says why a search takes no further camera. */
export const maxSearchPanelCountNotification = (): string =>
  formatString(KZ._('No more than {0} cameras can be searched at once.'), [maxSearchPanelCount()]);
