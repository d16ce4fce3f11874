/** Added to each sample, so that the quietest ones too begin with a set bit. */
const BIAS = 0x84;

/** Samples of 16 bits as G.711 mu-law has them: one byte each, with a sign, an exponent and four more bits. */
export function toMuLaw(samples: Buffer): Buffer {
  const codes = Array.from({ length: samples.length / 2 }, (_, index) => {
    const sample = samples.readInt16LE(2 * index);
    const loudness = Math.min(0x7fff, Math.abs(sample) + BIAS);
    const exponent = 24 - Math.clz32(loudness);
    return ~((sample < 0 ? 0x80 : 0) | (exponent << 4) | ((loudness >> (exponent + 3)) & 0x0f));
  });
  return Buffer.from(codes);
}
