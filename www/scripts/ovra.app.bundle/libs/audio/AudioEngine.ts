import type { AudioSampleSet } from './AudioSampleSet';

/** Where the player gets its sound from, for one request. */
export interface AudioEngine {
  /**
   * The next stretch of sound.
   *
   * @param duration milliseconds
   * @param delay milliseconds from now until its first sample is heard
   */
  getSamples(duration: number, delay: number): AudioSampleSet;
  destroy(): void;
}
