import type { Strip } from '../Picture';

type Pixels = { readonly width: number; readonly height: number; readonly data: Uint8ClampedArray };

const RADIANS = Math.PI / 180;

/**
 * Lays what a round picture shows around its middle out into a straight strip. A million pixels a frame leave no time
 * for lists or records, so that colours are read and mixed as whole numbers.
 */
export function unroll(
  round: Pixels,
  radius: number,
  { pan, tilt, across, down }: Strip,
  strip: Pixels,
): void {
  const from = new Uint32Array(round.data.buffer);
  const to = new Uint32Array(strip.data.buffer);
  const { width, height } = strip;
  const side = round.width; // read once: the canvas looks it up each time
  const angles = Float64Array.from({ length: width }, (_, x) => pan + ((x + 0.5) / width - 0.5) * across);
  const sines = angles.map((angle) => Math.sin(angle * RADIANS));
  const cosines = angles.map((angle) => Math.cos(angle * RADIANS));
  const middle = side / 2 - 0.5;
  for (let row = 0; row < height; row++) {
    const reach = (1 + (tilt + (0.5 - (row + 0.5) / height) * down) / 90) * radius;
    for (let column = 0; column < width; column++) {
      const x = middle + reach * (sines[column] ?? 0);
      const y = middle - reach * (cosines[column] ?? 0);
      const left = x | 0;
      const upper = y | 0;
      const first = upper * side + left;
      const second = first + side;
      const share = ((x - left) * 256) | 0;
      const above = mix(from[first] ?? 0, from[first + 1] ?? 0, share);
      const below = mix(from[second] ?? 0, from[second + 1] ?? 0, share);
      to[row * width + column] = OPAQUE | mix(above, below, ((y - upper) * 256) | 0);
    }
  }
}

const OPAQUE = 0xff000000;
const RED_AND_BLUE = 0xff00ff;
const GREEN = 0x00ff00;

/** The colour at so many 256ths of the way from one to the other. */
function mix(one: number, other: number, share: number): number {
  const rest = 256 - share;
  const redAndBlue = (one & RED_AND_BLUE) * rest + (other & RED_AND_BLUE) * share;
  const green = (one & GREEN) * rest + (other & GREEN) * share;
  return ((redAndBlue >>> 8) & RED_AND_BLUE) | ((green >>> 8) & GREEN);
}
