import type { Span } from './pictures/motion';
import type { AudioDevice, Camera, Gap, Recorder } from './site/records';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const WRITING = 10_000;

/** The part of a span that a recorder has written by now. Whatever tells of recordings or shows them knows no more. */
export const writtenIn = ({ start, end }: Span, { writingTime = WRITING }: Recorder): Span => ({
  start,
  end: Math.min(end, Date.now() + 1 - writingTime),
});

/** The spans in which a device has recordings, in order; cut off at both ends of the span asked for. */
export async function recordingsOf(
  device: Camera | AudioDevice,
  recorder: Recorder,
  asked: Span,
): Promise<Span[]> {
  const written = writtenIn(asked, recorder);
  if (device.stretches) return joined(cutTo(written, device.stretches));
  const kept = cutTo(keptOf(device, recorder), [written]);
  const gaps = ('input' in device && device.gaps) || (recorder.gaps ?? []);
  const recorded = gaps.reduce((spans, gap) => spans.flatMap((span) => between(gap, span)), kept);
  if (!('scene' in device) || !device.recordsOnMotion) return recorded;
  const { motionBetween } = await import('./pictures/motion'); // too much to load for tests that never look
  return recorded.flatMap((span) => {
    const { start, end } = toWholeSeconds(span);
    return cutTo(span, motionBetween(device.scene, start, end).map(toWholeSeconds));
  });
}

export const isRecorded = async (camera: Camera, recorder: Recorder, time: number): Promise<boolean> =>
  (await recordingsOf(camera, recorder, { start: time, end: time + 1 })).length > 0;

/** Replies tell no milliseconds. Cut off there, a recording would seem to begin before its first picture. */
export const toWholeSeconds = ({ start, end }: Span): Span => ({
  start: Math.floor(start / 1000) * 1000,
  end: Math.ceil(end / 1000) * 1000,
});

/** The parts of some spans that lie within another one. */
export const cutTo = <Part extends Span>({ start, end }: Span, spans: readonly Part[]): Part[] =>
  spans
    .map((span) => ({ ...span, start: Math.max(start, span.start), end: Math.min(end, span.end) }))
    .filter((span) => span.start < span.end);

/** From what is just young enough to be kept to its last recording. Recorders delete a whole hour at once. */
function keptOf(device: Camera | AudioDevice, { daysRecorded }: Recorder): Span {
  const oldest = Date.now() - daysRecorded * DAY;
  return { start: oldest - (oldest % HOUR), end: lastOf(device) };
}

function lastOf(device: Camera | AudioDevice): number {
  if ('input' in device) return device.enabled && device.input ? Number.POSITIVE_INFINITY : 0;
  if (device.recordedUntil) return device.recordedUntil.getTime();
  return device.disabled || device.hasNoVideo ? 0 : Number.POSITIVE_INFINITY;
}

function between({ every, last }: Gap, { start, end }: Span): Span[] {
  const spans: Span[] = [];
  for (let round = Math.floor(start / every) * every; round < end; round += every)
    spans.push({ start: round, end: round + every - last });
  return cutTo({ start, end }, spans);
}

/** Where spans touch or overlap, one takes their place. */
export function joined(spans: readonly Span[]): Span[] {
  const parts: { start: number; end: number }[] = [];
  for (const { start, end } of spans.toSorted((one, other) => one.start - other.start)) {
    const last = parts.at(-1);
    if (last && start <= last.end) last.end = Math.max(last.end, end);
    else parts.push({ start, end });
  }
  return parts;
}
