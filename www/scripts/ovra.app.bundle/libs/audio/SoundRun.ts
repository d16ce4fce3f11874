/** Seconds in which sound begins and ends. A shorter fade is a click, a longer one is heard as such. */
export const FADE = 0.008;

/** Seconds that a change takes to reach the browser's audio thread, which works ahead. */
const NOTICE = 0.005;

/** From 1 to 0, without a corner. Backwards it adds up with itself to 1, so that one sound can pass into another. */
const fadeOut = (x: number) => (1 + Math.cos(Math.PI * x)) / 2;

const FADE_OUT = Float32Array.from({ length: 65 }, (_, index) => fadeOut(index / 64));

/** Sound without a gap, which is scheduled piece by piece. It fades in, and fades out when no further piece comes. */
export class SoundRun {
  readonly #context: BaseAudioContext;
  readonly #output: GainNode;
  readonly #sources = new Set<AudioBufferSourceNode>();
  /** In samples of the context. Seconds would be rounded, and pieces no longer join. */
  readonly #first: number;
  #end: number;
  /** When it begins to fade out, unless another piece comes. */
  #fadesAt = 0;

  /** @param start in seconds of the context */
  constructor(context: BaseAudioContext, start: number) {
    this.#context = context;
    this.#output = context.createGain();
    this.#first = this.#end = Math.ceil(start * context.sampleRate);
  }

  /** When all that was added so far is over, in seconds of the context. */
  get end(): number {
    return this.#end / this.#context.sampleRate;
  }

  /** @param samples at the context's rate */
  append(samples: Float32Array<ArrayBuffer>): void {
    if (samples.length === 0) return;
    const { sampleRate } = this.#context;
    const { gain } = this.#output;
    const fadeLength = Math.round(FADE * sampleRate);
    for (let index = this.#end - this.#first; index < fadeLength; index++) {
      const place = index - (this.#end - this.#first);
      if (place >= samples.length) break;
      samples[place] = (samples[place] ?? 0) * fadeOut(1 - index / fadeLength);
    }
    const buffer = this.#context.createBuffer(1, samples.length, sampleRate);
    buffer.copyToChannel(samples, 0);
    const source = this.#context.createBufferSource();
    source.buffer = buffer;
    source.connect(this.#output).connect(this.#context.destination);
    source.onended = () => this.#free(source);
    source.start(this.end);
    this.#sources.add(source);

    if (this.#fadesAt > 0) gain.cancelScheduledValues(this.#fadesAt);
    this.#end += samples.length;
    this.#fadesAt = Math.max(0, this.end - FADE);
    gain.setValueCurveAtTime(FADE_OUT, this.#fadesAt, FADE);
  }

  /** Ends it at once. */
  stop(): void {
    const now = this.#context.currentTime + NOTICE;
    if (this.#context.state !== 'running') {
      for (const source of this.#sources) this.#free(source); // what is left would be heard when the context goes on
    } else if (now < this.#fadesAt) {
      this.#output.gain.cancelScheduledValues(this.#fadesAt);
      this.#output.gain.setValueCurveAtTime(FADE_OUT, now, FADE);
      for (const source of this.#sources) source.stop(now + FADE);
    }
  }

  #free(source: AudioBufferSourceNode): void {
    source.disconnect();
    this.#sources.delete(source);
    if (this.#sources.size === 0) this.#output.disconnect();
  }
}
