import { Clock, deviceClock } from '@brinmoor/recordings';
import { AudioDevice } from '../../types/AudioDevice';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import type { SearchItem } from '../../types/SearchItem';
import { DeviceUtils } from '../device/DeviceUtils';
import { formatString } from '../UiUtils';
import { MaxPanelsByPlatform } from '../video/MaxPanelsByPlatform';

const HOUR = 3_600_000;

/** How many milliseconds before now a search begins for which nobody has chosen a start. */
export const USUAL_START = HOUR;

/** Nothing earlier can be searched. */
export const MIN_SEARCH_DATE = new Date('2006-06-02T00:00:00Z');

/** Milliseconds by which a search reaches to each side of a picked time, and by which it is extended at a time. */
export const DELTA_TIME_FOR_FETCH_METADATA = 4 * HOUR;

/** What is searched to play from a time. */
export const getSpanAround = (time: Date) => ({
  start: new Date(time.getTime() - DELTA_TIME_FOR_FETCH_METADATA),
  end: new Date(time.getTime() + DELTA_TIME_FOR_FETCH_METADATA),
  playFrom: time,
});

/** That of the recorder that is to be searched, where it differs from that of the device; its first item tells. */
export function getForeignClock([first]: readonly SearchItem[]): Clock | undefined {
  const offset = first && getRecorderOffset(first);
  return offset === undefined || offset === deviceClock.offsetAt(new Date()) ? undefined : new Clock(offset);
}

/** As the recorder tells it now, if at all, in hours. A copy in the cloud remembers it. */
function getRecorderOffset(item: SearchItem): number | undefined {
  if (item instanceof AudioDevice) return item.source.server.getTimeZone();
  return item.sourceType === CameraSourceTypes.cloudArchive
    ? item.source.display.gmtOffset
    : item.getServerGMTOffset();
}

type Selection = { items: readonly SearchItem[]; useServerTime: boolean };

/** By which the start of a selection is read. */
export const getSelectionClock = ({ items, useServerTime }: Selection): Clock =>
  (useServerTime && getForeignClock(items)) || deviceClock;

/** Why a start can't be searched. */
export const TimeRangeErrors = { startExceedsEnd: 0, startExceedsCurrent: 1, exceeded: 2 } as const;
export type TimeRangeError = (typeof TimeRangeErrors)[keyof typeof TimeRangeErrors];

export const getTimeRangeErrors = (start: Date, latestStart: Date): TimeRangeError[] =>
  start > latestStart ? [TimeRangeErrors.startExceedsCurrent] : [];

/** The most cameras of one search: as many as the device shows at once. */
export const maxSearchPanelCount = (): number => MaxPanelsByPlatform[DeviceUtils.getPlatform()];

/** Says why a search takes no further camera. */
export const maxSearchPanelCountNotification = (): string =>
  formatString(KZ._('No more than {0} cameras can be searched at once.'), [maxSearchPanelCount()]);
