import { createMp3Encoder } from 'wasm-media-encoders';

/**
 * In kilobits a second. Browsers begin to play after a number of bytes and not of seconds: with the most that there is, sound
 * that travels as it is heard begins within two seconds, and at the usual rate after eight.
 */
const bitRates = { most: 320, usual: 64 } as const;

export type BitRate = keyof typeof bitRates;

/** Samples a second. The highest bit rate has no lower one. */
const SAMPLE_RATE = 48_000;

/** Makes MP3 of pieces of sound that follow each other, whatever their rate. A listener needs one of their own. */
export async function createMp3Writer(
  sampleRate: number,
  bitRate: BitRate,
): Promise<(samples: Buffer) => Buffer> {
  const encoder = await createMp3Encoder();
  encoder.configure({ channels: 1, sampleRate, outputSampleRate: SAMPLE_RATE, bitrate: bitRates[bitRate] });
  return (samples) => {
    const loudness = Float32Array.from(
      { length: samples.length / 2 },
      (_, index) => samples.readInt16LE(2 * index) / 32_768,
    );
    return Buffer.from(encoder.encode([loudness])); // a copy: the encoder writes the next piece into the same place
  };
}
