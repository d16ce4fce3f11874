import { Clock, deviceClock } from '@brinmoor/recordings';
import { dateText, timeText } from '../../libs/UiUtils';
import { Content } from '../../libs/video/OSD';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { Camera } from '../../types/Camera';
import SearchStore from '../SearchStore';

type Formatter = (camera: Camera, time?: Date) => string;

/**
 * The texts that stand for the date, the time and the time zone in a camera's on-screen text. A live text that names the
 * recorder's time zone shows the recorder's time, any other shows the device's. Recorded video has the zone in which the
 * whole search is shown, so that the timeline says the same.
 *
 * @param content the whole text
 * @param groupId where it is shown; nothing for a preview
 */
export function generateFormatters(
  content: readonly Content[],
  groupId?: string,
): Record<'date' | 'time' | 'timezone', Formatter> {
  const isRecorderTime = content.includes(Content.timezone);
  const getClock = (camera: Camera) => {
    if (groupId === PanelGroupTypes.search) return SearchStore.getClock();
    return isRecorderTime ? new Clock(camera.getServerGMTOffset()) : deviceClock;
  };
  return {
    date: (camera, time) => (time ? dateText(time, getClock(camera)) : ''),
    time: (camera, time) => (time ? timeText(time, true, getClock(camera)) : ''),
    timezone: (camera, time) => `(${getClock(camera).zoneText(time ?? new Date())})`,
  };
}
