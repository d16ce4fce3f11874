import { setImmediate, setTimeout } from 'node:timers/promises';
import type { Span } from '../pictures/motion';
import { recordingsOf } from '../recordings';
import type { AudioDevice, Recorder } from '../site/records';
import { soundBetween } from './sound';

export const SAMPLES_PER_FRAME = 1024;

/** In milliseconds. */
const frameDuration = (sampleRate: number) => (SAMPLES_PER_FRAME * 1000) / sampleRate;

/** Whole frames only. */
export const framesIn = ({ start, end }: Span, sampleRate: number): number =>
  Math.floor((end - start) / frameDuration(sampleRate));

/**
 * The frames of a search, one after the other, up to and with the last one. They are counted from the start of the
 * search, so that what wasn't recorded is silence.
 */
export async function* recordedSound(
  device: AudioDevice,
  recorder: Recorder,
  search: Span,
  first = 0,
  last = Number.POSITIVE_INFINITY,
): AsyncGenerator<Buffer> {
  const { frequency } = device;
  const timeOf = (frame: number) => search.start + frame * frameDuration(frequency);
  for (let frame = Math.max(0, first); frame <= last && frame < framesIn(search, frequency); frame++) {
    const span = { start: timeOf(frame), end: timeOf(frame + 1) };
    const samples = soundBetween(device, span.start, span.end, frequency);
    yield (await recordingsOf(device, recorder, span)).length > 0 ? samples : samples.fill(0);
    await setImmediate(); // hours of it must not keep other clients waiting
  }
}

/** The same from where the search stands, no faster than it is heard. `lead` milliseconds of it come at once. */
export async function* playedSound(
  device: AudioDevice,
  recorder: Recorder,
  { span, time }: { readonly span: Span; readonly time: number },
  lead: number,
): AsyncGenerator<Buffer> {
  const { frequency } = device;
  const start = Date.now();
  let heard = 0;
  const first = framesIn({ start: span.start, end: time }, frequency);
  for await (const samples of recordedSound(device, recorder, span, first)) {
    yield samples;
    heard += frameDuration(frequency);
    const early = heard - lead - (Date.now() - start);
    if (early > 0) await setTimeout(early);
  }
}
