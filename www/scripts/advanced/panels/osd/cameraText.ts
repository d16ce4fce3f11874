import type { Camera } from '../../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { dateString, timeString, zoneAt } from '../../core/dates';

/** The moment that a picture shows. */
export type Moment =
  | { readonly kind: 'live'; readonly time: Date }
  /** `time` is missing until something has been played. */
  | { readonly kind: 'recorded'; readonly time?: Date; readonly isServerTime: boolean };

export type TextPart = { readonly kind: 'name' | 'time' | 'timezone' | 'date'; readonly text: string };

/**
 * What a camera's on-screen text says. A live text that names the system's time zone shows the system's time, and any other
 * the browser's. Recorded video has the time in which the whole search is shown.
 */
export function describeCamera(
  { name, server }: Pick<Camera, 'name' | 'server'>,
  wanted: Pick<CameraOsdInfo, 'name' | 'time' | 'timezone' | 'date'>,
  moment: Moment,
): TextPart[] {
  const { time = new Date() } = moment;
  const isServerTime = moment.kind === 'live' ? wanted.timezone : moment.isServerTime;
  const zone = isServerTime ? server.gmtOffset : zoneAt(time);
  const parts: (TextPart | false | undefined)[] = [
    wanted.name && { kind: 'name', text: name },
    wanted.time && moment.time && { kind: 'time', text: timeString(time, zone) },
    wanted.timezone && { kind: 'timezone', text: zoneText(zone) },
    wanted.date && moment.time && { kind: 'date', text: dateString(time, zone) },
  ];
  return parts.filter((part) => !!part);
}

/** Such as (GMT-3:30). The same in every language. */
function zoneText(zone: number): string {
  const minutes = Math.round(Math.abs(zone) * 60);
  const sign = zone < 0 ? '-' : '';
  return `(GMT${sign}${Math.floor(minutes / 60)}:${`${minutes % 60}`.padStart(2, '0')})`;
}
