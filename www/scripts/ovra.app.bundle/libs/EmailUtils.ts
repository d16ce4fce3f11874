import type { Camera } from '../types/Camera';
import { dateTimeText, formatString } from './UiUtils';

/**
 * What a picture of a camera is sent with.
 *
 * @param offset of the time, in minutes east of UTC; nothing for the device's own
 */
export function messageBodyForFrame({ time, item }: { time: Date; item: Camera }, offset?: number): string {
  return [
    formatString(KZ._('Time: {0}'), [dateTimeText(time, true, offset)]),
    formatString(KZ._('Camera: {0}'), [item.name]),
    item.server && formatString(KZ._('System: {0}'), [item.server]),
  ].join('\n');
}
