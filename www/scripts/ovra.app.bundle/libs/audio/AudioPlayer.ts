import type { AudioEngine } from './AudioEngine';
import type { AudioSampleSet } from './AudioSampleSet';
import { Resampler } from './Resampler';
import { FADE, SoundRun } from './SoundRun';

// All of these are seconds.

/** How far ahead sound is scheduled: as long as the page may be busy with other things. */
export const ADVANCE_SCHEDULE_TIME = 0.25;

/** Less than this isn't worth a piece. */
const MIN_SCHEDULE_DURATION = 0.05;

/** What is scheduled for an earlier moment might come too late. */
const MIN_LEAD = 0.02;

/** Schedules what its engine gives as one stream, at the rate of the audio context. */
export class AudioPlayer {
  readonly #context: AudioContext;
  #engine: AudioEngine | undefined;
  #run: SoundRun | undefined;
  /** Its end is heard under the beginning of the current one. */
  #formerRun: SoundRun | undefined;
  #resampler = new Resampler(1, 1);
  #frequency = 0;
  #frame: number | undefined;

  constructor(context: AudioContext) {
    this.#context = context;
  }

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
    if (this.#frame === undefined) this.#work();
  }

  /** Is silent at once. */
  stop(): void {
    if (this.#frame !== undefined) cancelAnimationFrame(this.#frame);
    this.#frame = undefined;
    this.#endRun();
  }

  readonly #work = () => {
    this.#frame = requestAnimationFrame(this.#work);
    if (this.#context.state === 'running') this.#schedule();
    else this.#endRun();
  };

  #schedule(): void {
    for (;;) {
      const { currentTime, outputLatency = 0 } = this.#context;
      // What has nearly run out fades out by itself.
      if (this.#run && this.#run.end - currentTime < MIN_LEAD) this.#run = undefined;
      const lead = this.#run ? this.#run.end - currentTime : 0;
      const shortfall = ADVANCE_SCHEDULE_TIME - lead;
      if (!this.#engine || shortfall <= MIN_SCHEDULE_DURATION) return;
      const delay = Math.max(lead, MIN_LEAD) + outputLatency;
      const set = this.#engine.getSamples(shortfall * 1000, delay * 1000, lead * 1000);
      if (set.samples.length === 0) return;
      this.#add(set);
    }
  }

  #add({ samples, frequency, speed, isJump }: AudioSampleSet): void {
    const { sampleRate, currentTime } = this.#context;
    if (!this.#run || isJump || frequency !== this.#frequency) {
      // Over the end of the sound before, which fades out meanwhile.
      const start = this.#run ? this.#run.end - FADE : currentTime + MIN_LEAD;
      this.#formerRun = this.#run;
      this.#run = new SoundRun(this.#context, start);
      this.#resampler = new Resampler(frequency, sampleRate);
      this.#frequency = frequency;
    }
    this.#run.append(this.#resampler.process(samples, speed));
  }

  #endRun(): void {
    for (const run of [this.#formerRun, this.#run]) run?.stop();
    this.#formerRun = this.#run = undefined;
  }
}
