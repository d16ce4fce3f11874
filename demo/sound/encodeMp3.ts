import { createMp3Encoder } from 'wasm-media-encoders';

/**
 * In kilobits a second: the most that there is. Browsers begin to play after a number of bytes and not of seconds, and
 * this is why sound that travels as it is heard begins within two of them.
 */
const BIT_RATE = 320;

/** Samples a second. This bit rate has no lower one. */
const SAMPLE_RATE = 48_000;

/** Makes MP3 of pieces of sound that follow each other, whatever their rate. A listener needs one of their own. */
export async function createMp3Writer(sampleRate: number): Promise<(samples: Buffer) => Buffer> {
  const encoder = await createMp3Encoder();
  encoder.configure({ channels: 1, sampleRate, outputSampleRate: SAMPLE_RATE, bitrate: BIT_RATE });
  return (samples) => {
    const loudness = Float32Array.from(
      { length: samples.length / 2 },
      (_, index) => samples.readInt16LE(2 * index) / 32_768,
    );
    return Buffer.from(encoder.encode([loudness])); // a copy: the encoder writes the next piece into the same place
  };
}
