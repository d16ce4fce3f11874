import { Clock, deviceClock } from '@brinmoor/recordings';
import type { Camera } from '../../../api-v2/video/Camera';
import type { CameraOsdInfo } from '../../../api-v2/video/CameraOsdInfo';
import { dateString, timeString } from '../../core/dates';

/** The moment that a picture shows. */
export type PictureTime =
  | { readonly kind: 'live'; readonly time: Date }
  /** `time` is missing until something has been played. */
  | { readonly kind: 'recorded'; readonly time?: Date; readonly clock: Clock };

export type TextPart = { readonly kind: 'name' | 'time' | 'timezone' | 'date'; readonly text: string };

/**
 * What a camera's on-screen text says. A live text that names the system's time zone shows the system's time, and any other
 * the browser's. Recorded video has the clock by which the whole search is read.
 */
export function describeCamera(
  { name, server }: Pick<Camera, 'name' | 'server'>,
  wanted: Pick<CameraOsdInfo, 'name' | 'time' | 'timezone' | 'date'>,
  moment: PictureTime,
): TextPart[] {
  const { time = new Date() } = moment;
  const liveClock = wanted.timezone ? new Clock(server.gmtOffset) : deviceClock;
  const clock = moment.kind === 'live' ? liveClock : moment.clock;
  const parts: (TextPart | false | undefined)[] = [
    wanted.name && { kind: 'name', text: name },
    wanted.time && moment.time && { kind: 'time', text: timeString(time, clock) },
    wanted.timezone && { kind: 'timezone', text: zoneText(clock.offsetAt(time)) },
    wanted.date && moment.time && { kind: 'date', text: dateString(time, clock) },
  ];
  return parts.filter((part) => !!part);
}

/** Such as (GMT-3:30). The same in every language. */
function zoneText(zone: number): string {
  const minutes = Math.round(Math.abs(zone) * 60);
  const sign = zone < 0 ? '-' : '';
  return `(GMT${sign}${Math.floor(minutes / 60)}:${`${minutes % 60}`.padStart(2, '0')})`;
}
