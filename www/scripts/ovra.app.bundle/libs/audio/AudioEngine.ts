import type { AudioSampleSet } from './AudioSampleSet';

/** Where the player gets its sound from, for one request. */
export interface AudioEngine {
  /** For how many milliseconds ahead sound is scheduled, where the player's own measure is too short. */
  readonly advance?: number;
  /**
   * The next stretch of sound. One that is shorter than asked for is followed by the next at once, and after an empty one
   * the player asks again with the next frame.
   *
   * @param duration milliseconds
   * @param delay milliseconds from now until its first sample is heard
   * @param lead milliseconds for which the sound goes on that was handed out before; 0 when nothing is playing
   */
  getSamples(duration: number, delay: number, lead: number): AudioSampleSet;
  /** Fetches ahead what may be wanted soon. */
  prepare?(): void;
  destroy(): void;
}

/** What is told of a request while it lasts. `failing`: no sound comes, and it is tried again. */
export type ConnectionReport = 'failing' | 'sounding';
