import { AudioDevice } from '../../types/AudioDevice';
import { CameraSourceTypes } from '../../types/CameraSourceTypes';
import type { SearchItem } from '../../types/SearchItem';
import { DeviceUtils } from '../device/DeviceUtils';
import { getClientTimezoneOffset } from '../GeneralUtils';
import { formatString } from '../UiUtils';
import { MaxPanelsByPlatform } from '../video/MaxPanelsByPlatform';

/*
 * Everything holds real instants, and texts are made of an instant and an offset. Only three things hold a date whose
 * fields on the device's clock are those of a recorder's clock, which is called the display frame: the date and time
 * picker, the start of a search that is being set up, and the records of previous searches.
 */

const HOUR = 3_600_000;

/** Nothing earlier can be searched. */
export const MIN_SEARCH_DATE = new Date('2006-06-02T00:00:00Z');

/** Where the set-up of a search begins that has no other start. */
export const anHourAgo = (): Date => new Date(Date.now() - HOUR);

/** Milliseconds by which a search reaches to each side of a picked time, and by which it is extended at a time. */
export const DELTA_TIME_FOR_FETCH_METADATA = 4 * HOUR;

/**
 * Into the display frame. An hour that the device's clock skips doesn't exist there: its times become those of the next.
 *
 * @param gmtOffset of the recorder, in hours east of UTC; without one the device's own clock counts, and nothing changes
 */
export function clientDateToGmtOffsetDate(date: Date, gmtOffset?: number): Date {
  if (gmtOffset === undefined) return date;
  const clock = new Date(date.getTime() + gmtOffset * HOUR);
  return new Date(
    clock.getUTCFullYear(),
    clock.getUTCMonth(),
    clock.getUTCDate(),
    clock.getUTCHours(),
    clock.getUTCMinutes(),
    clock.getUTCSeconds(),
    clock.getUTCMilliseconds(),
  );
}

/** Back from the display frame to the instant. */
export function gmtOffsetDateToClientDate(date: Date, gmtOffset?: number): Date {
  if (gmtOffset === undefined) return date;
  const clock = Date.UTC(
    date.getFullYear(),
    date.getMonth(),
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
    date.getSeconds(),
    date.getMilliseconds(),
  );
  return new Date(clock - gmtOffset * HOUR);
}

/** The offset of a recorder, as it tells it now. A copy in the cloud remembers it. */
export function getItemGmtOffset(item: SearchItem): number {
  if (item instanceof AudioDevice) return item.source.server.gmtOffset || 0;
  return item.sourceType === CameraSourceTypes.cloudArchive
    ? item.source.display.gmtOffset
    : item.getServerGMTOffset();
}

/** The offset of the recorder that is to be searched, where it is not that of the device; its first item tells. */
export function getForeignGmtOffset([first]: readonly SearchItem[]): number | undefined {
  const gmtOffset = first && getItemGmtOffset(first);
  return gmtOffset === getClientTimezoneOffset() ? undefined : gmtOffset;
}

type Selection = { items: readonly SearchItem[]; useServerTime: boolean };

/** The recorder's offset in which the start of a selection is meant; nothing for the device's own time. */
export const getSelectionGmtOffset = ({ items, useServerTime }: Selection): number | undefined =>
  useServerTime ? getForeignGmtOffset(items) : undefined;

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
