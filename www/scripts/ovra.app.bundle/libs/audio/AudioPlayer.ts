import type { AudioEngine } from './AudioEngine';
import type { AudioSampleSet } from './AudioSampleSet';
import { audioOutput } from './audioOutput';
import { Resampler } from './Resampler';
import { FADE, SoundRun } from './SoundRun';

// All of these are seconds.

/** How far ahead sound is scheduled: as long as the page may be busy with other things. */
export const ADVANCE_SCHEDULE_TIME = 0.25;

/** Less than this isn't worth a piece. */
const MIN_SCHEDULE_DURATION = 0.05;

/** What is scheduled for an earlier moment might come too late. */
const MIN_LEAD = 0.02;

/** No output works further ahead. A browser that says so, such as Safari 17, doesn't tell what is heard. */
const MAX_LATENCY = 1;

/** Schedules what its engine gives as one stream, at the rate of the audio context. */
export class AudioPlayer {
  #engine: AudioEngine | undefined;
  #run: SoundRun | undefined;
  /** Its end is heard under the beginning of the current one. */
  #formerRun: SoundRun | undefined;
  #resampler = new Resampler(1, 1);
  #frequency = 0;
  #letOutputGo: (() => void) | undefined;

  setEngine(engine: AudioEngine): void {
    this.removeEngine();
    this.#engine = engine;
  }

  removeEngine(): void {
    this.stop();
    this.#engine?.destroy();
    this.#engine = undefined;
  }

  play(): void {
    this.#letOutputGo ??= audioOutput.hold((context) => this.#playWith(context));
  }

  /** Is silent at once. */
  stop(): void {
    this.#letOutputGo?.();
    this.#letOutputGo = undefined;
  }

  #playWith(context: AudioContext): () => void {
    const work = () => {
      frame = requestAnimationFrame(work);
      this.#schedule(context);
    };
    let frame = requestAnimationFrame(work);
    return () => {
      cancelAnimationFrame(frame);
      for (const run of [this.#formerRun, this.#run]) run?.stop();
      this.#formerRun = this.#run = undefined;
    };
  }

  #schedule(context: AudioContext): void {
    for (;;) {
      const { currentTime } = context;
      // What has nearly run out fades out by itself.
      if (this.#run && this.#run.end - currentTime < MIN_LEAD) this.#run = undefined;
      const lead = this.#run ? this.#run.end - currentTime : 0;
      if (!this.#engine) return;
      const { advance = ADVANCE_SCHEDULE_TIME * 1000 } = this.#engine;
      const shortfall = advance / 1000 - lead;
      if (shortfall <= MIN_SCHEDULE_DURATION) return;
      const start = currentTime + Math.max(lead, MIN_LEAD);
      const delay = getDelay(context, start);
      const set = this.#engine.getSamples(shortfall * 1000, delay, lead * 1000);
      if (set.samples.length === 0) return;
      this.#add(context, set, start);
    }
  }

  /** @param start when the set should begin, in seconds of the context */
  #add(context: AudioContext, { samples, frequency, speed, isJump }: AudioSampleSet, start: number): void {
    const goesOn = this.#run !== undefined && !isJump && frequency === this.#frequency;
    if (!goesOn) this.#resampler = new Resampler(frequency, context.sampleRate);
    this.#frequency = frequency;
    let heard = this.#resampler.process(samples, speed);

    const end = this.#run?.end ?? 0;
    const earliest = context.currentTime + MIN_LEAD; // only now, since all this has taken its time
    if (!goesOn || end < earliest) {
      // It begins over the end of the sound before, which fades out meanwhile.
      const begin = Math.max(end - FADE, earliest);
      this.#formerRun = this.#run;
      this.#run = new SoundRun(context, begin);
      // What comes too late is left out, and the rest is heard at its time.
      heard = heard.subarray(Math.round(Math.max(0, begin - start) * context.sampleRate));
    }
    this.#run?.append(heard);
  }
}

/** Milliseconds until something is heard that is scheduled for a time of the context, which works ahead of the speakers. */
function getDelay(context: AudioContext, time: number): number {
  const { contextTime = 0, performanceTime = 0 } = context.getOutputTimestamp();
  const isTold = performanceTime > 0 && context.currentTime - contextTime < MAX_LATENCY;
  if (isTold) return performanceTime + (time - contextTime) * 1000 - performance.now();
  return (time - context.currentTime + (context.outputLatency ?? 0)) * 1000;
}
