const SAMPLE_SIZE_16_BIT = 2;

const LOUDEST = 0x8000;

/** Sound as the web service sends and takes it: samples of 16 bits with a sign, the lower byte first, one channel. */
export const AudioUtils = {
  /** Bytes of a sample. */
  SAMPLE_SIZE_16_BIT,

  /** Samples from -1 to 1. */
  bytesToSamples(bytes: Uint8Array): Float32Array<ArrayBuffer> {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
    const samples = new Float32Array(Math.floor(bytes.length / SAMPLE_SIZE_16_BIT));
    for (let index = 0; index < samples.length; index++) {
      samples[index] = view.getInt16(index * SAMPLE_SIZE_16_BIT, true) / LOUDEST;
    }
    return samples;
  },

  /** What is too loud is cut off, since it would else turn into its opposite. */
  samplesToBytes(samples: Float32Array): Uint8Array<ArrayBuffer> {
    const view = new DataView(new ArrayBuffer(samples.length * SAMPLE_SIZE_16_BIT));
    for (const [index, sample] of samples.entries()) {
      const value = Math.max(-LOUDEST, Math.min(LOUDEST - 1, Math.round(sample * LOUDEST)));
      view.setInt16(index * SAMPLE_SIZE_16_BIT, value, true);
    }
    return new Uint8Array(view.buffer);
  },

  join(...parts: readonly Float32Array[]): Float32Array<ArrayBuffer> {
    const whole = new Float32Array(parts.reduce((length, part) => length + part.length, 0));
    let end = 0;
    for (const part of parts) {
      whole.set(part, end);
      end += part.length;
    }
    return whole;
  },

  /** Whether the browser can play sound at all. */
  webAudioApiSupported(): boolean {
    return 'AudioContext' in window;
  },
};
