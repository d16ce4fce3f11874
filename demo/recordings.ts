import type { Span } from './pictures/motion';
import type { AudioDevice, Camera, Recorder } from './site/records';

const DAY = 24 * 3_600_000;

/** The part of a span that isn't too old to be kept, and not still to come. It may end before it starts. */
export function keptOf({ daysRecorded }: Recorder, { start, end }: Span): Span {
  const now = Date.now();
  return { start: Math.max(start, now - daysRecorded * DAY), end: Math.min(end, now + 1) };
}

/** The spans in which a device has recordings, in order; cut off at both ends of the span asked for. */
export function recordingsOf(device: Camera | AudioDevice, recorder: Recorder, asked: Span): Span[] {
  const records = 'input' in device ? device.enabled && device.input : !device.disabled && !device.hasNoVideo;
  if (!records) return [];
  const kept = keptOf(recorder, asked);
  return (recorder.gaps ? between(recorder.gaps, kept) : [kept]).filter(({ start, end }) => start < end);
}

export const isRecorded = (camera: Camera, recorder: Recorder, time: number): boolean =>
  recordingsOf(camera, recorder, { start: time, end: time + 1 }).length > 0;

function between({ every, last }: NonNullable<Recorder['gaps']>, { start, end }: Span): Span[] {
  const spans: Span[] = [];
  for (let round = Math.floor(start / every) * every; round < end; round += every) {
    spans.push({ start: Math.max(start, round), end: Math.min(end, round + every - last) });
  }
  return spans;
}
