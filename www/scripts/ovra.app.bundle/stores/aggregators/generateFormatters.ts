import { getClientTimezoneOffset } from '../../libs/GeneralUtils';
import { toTextOffset } from '../../libs/search/SearchUtils';
import { dateText, formatString, gmtOffsetFields, timeText } from '../../libs/UiUtils';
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
  /** In hours; nothing for the device's clock. */
  const getZone = (camera: Camera) => {
    if (groupId === PanelGroupTypes.search) return SearchStore.getSearchGmtOffset();
    return isRecorderTime ? camera.getServerGMTOffset() : undefined;
  };
  return {
    date: (camera, time) => (time ? dateText(time, toTextOffset(getZone(camera))) : ''),
    time: (camera, time) => (time ? timeText(time, true, toTextOffset(getZone(camera))) : ''),
    timezone: (camera, time) => timeZoneText(getZone(camera) ?? getClientTimezoneOffset(time)),
  };
}

/** The same in every language. */
const timeZoneText = (hours: number): string => formatString('(GMT{0}:{1})', gmtOffsetFields(hours));
