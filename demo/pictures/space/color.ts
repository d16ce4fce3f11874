/** Red, green and blue: of a colour 0 to 255; of light 1 where it shows a colour as it is. */
export type Tint = readonly [red: number, green: number, blue: number];

const known = new Map<string, Tint>();

/** Reads "#rrggbb". */
export function tintOf(color: string): Tint {
  const found = known.get(color);
  if (found) return found;
  const value = Number.parseInt(color.slice(1), 16);
  const tint: Tint = [value >> 16, (value >> 8) & 255, value & 255];
  known.set(color, tint);
  return tint;
}

export const mixed = (a: Tint, b: Tint, share: number): Tint => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

export const lit = (color: Tint, light: Tint): Tint => [
  Math.min(255, color[0] * light[0]),
  Math.min(255, color[1] * light[1]),
  Math.min(255, color[2] * light[2]),
];

export function grayOf([red, green, blue]: Tint): Tint {
  const gray = red * 0.3 + green * 0.59 + blue * 0.11;
  return [gray, gray, gray];
}

export const css = (color: Tint, opacity = 1): string => `rgba(${color.map(Math.round).join()},${opacity})`;

/** A darker shade of "#rrggbb": 0 gives black, 1 the colour itself. */
export function darker(color: string, share: number): string {
  const parts = tintOf(color).map((part) =>
    Math.round(part * share)
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${parts.join('')}`;
}
