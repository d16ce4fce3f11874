/** How a set is played. */
type Joint = {
  /** Above 1 it is to be played a little faster than it was recorded, and below 1 slower. */
  speed?: number;
  /** Set where the sound doesn't go on from the set before, so that a step would be heard without a fade. */
  isJump?: boolean;
};

/** A stretch of sound of one channel, as an engine hands it to the player. */
export class AudioSampleSet {
  readonly speed: number;
  readonly isJump: boolean;

  /**
   * @param samples from -1 to 1; none when there is nothing to be heard yet
   * @param frequency samples a second
   */
  constructor(
    readonly samples: Float32Array = new Float32Array(),
    readonly frequency = 8000,
    { speed = 1, isJump = false }: Joint = {},
  ) {
    this.speed = speed;
    this.isJump = isJump;
  }

  /** For how many milliseconds it plays. */
  getDuration(): number {
    return (this.samples.length / this.frequency / this.speed) * 1000;
  }
}
