/** Seconds that the ear takes to judge how loud something is. */
const SPAN = 0.4;

/**
 * How loud the loudest moment of a sound is heard, in decibels. The ear hears high tones better than low ones, so they
 * count for more: by the two filters of ITU-R BS.1770.
 */
export function measureLoudness(samples: Float32Array, rate: number): number {
  const shelf = filter(samples, shelfAt(rate));
  const heard = filter(shelf, highPassAt(rate));
  const length = Math.round(SPAN * rate);
  let [energy, highest] = [0, 0];
  for (const [index, sample] of heard.entries()) {
    energy += sample ** 2 - (heard[index - length] ?? 0) ** 2;
    highest = Math.max(highest, energy);
  }
  return 10 * Math.log10(highest / length) - 0.691;
}

type Filter = { b: readonly [number, number, number]; a: readonly [number, number] };

function filter(samples: Float32Array, { b, a }: Filter): Float32Array {
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  return samples.map((x) => {
    const y = b[0] * x + b[1] * x1 + b[2] * x2 - a[0] * y1 - a[1] * y2;
    [x1, x2, y1, y2] = [x, x1, y, y1];
    return y;
  });
}

/** The head makes high tones louder. */
function shelfAt(rate: number): Filter {
  const [k, q, gain] = [Math.tan((Math.PI * 1681.97) / rate), 0.7072, 10 ** (3.99984 / 20)];
  const middle = gain ** 0.49967;
  const scale = 1 + k / q + k * k;
  return {
    b: [
      (gain + (middle * k) / q + k * k) / scale,
      (2 * (k * k - gain)) / scale,
      (gain - (middle * k) / q + k * k) / scale,
    ],
    a: [(2 * (k * k - 1)) / scale, (1 - k / q + k * k) / scale],
  };
}

/** Very low tones are hardly heard. */
function highPassAt(rate: number): Filter {
  const [k, q] = [Math.tan((Math.PI * 38.1355) / rate), 0.50033];
  const scale = 1 + k / q + k * k;
  return { b: [1, -2, 1], a: [(2 * (k * k - 1)) / scale, (1 - k / q + k * k) / scale] };
}
