import { twoDigits } from '../../libs/clock';
import { dateText, formatString, timeText } from '../../libs/UiUtils';
import { Content } from '../../libs/video/OSD';
import { PanelGroupTypes } from '../../libs/video/PanelGroupTypes';
import type { Camera } from '../../types/Camera';
import SearchStore from '../SearchStore';

type Formatter = (camera: Camera, time?: Date) => string;

/**
 * The texts that stand for the date, the time and the time zone in a camera's on-screen text. A text that names the
 * recorder's time zone shows the recorder's time, as does a search in that time; any other shows the device's.
 *
 * @param content the whole text
 * @param groupId where it is shown; nothing for a preview
 */
export function generateFormatters(
  content: readonly Content[],
  groupId?: string,
): Record<'date' | 'time' | 'timezone', Formatter> {
  const isSearchShifted = groupId === PanelGroupTypes.search && Boolean(SearchStore.getSearchGmtOffset());
  const isRecorderTime = content.includes(Content.timezone) || isSearchShifted;
  const getOffset = (camera: Camera) => (isRecorderTime ? camera.getServerGMTOffset() * 60 : undefined);
  return {
    date: (camera, time) => (time ? dateText(time, getOffset(camera)) : ''),
    time: (camera, time) => (time ? timeText(time, true, getOffset(camera)) : ''),
    timezone: (camera) => timeZoneText(camera.getServerGMTOffset()),
  };
}

/** The same in every language. */
function timeZoneText(hours: number): string {
  const minutes = Math.round(Math.abs(hours) * 60);
  const sign = hours < 0 ? '-' : '+';
  return formatString('(GMT{0}{1}:{2})', [sign, Math.floor(minutes / 60), twoDigits(minutes % 60)]);
}
