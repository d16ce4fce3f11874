/** Red, green and blue from 0 to 255, alpha from 0 to 1. */
export type Colour = [red: number, green: number, blue: number, alpha: number];

/**
 * Parts a colour. One that can't be read isn't seen at all.
 * @param color in any form of a style sheet, also without its "#", or as a number of 24 bits
 */
export function RGBA(color: string | number, opacity: number): Colour {
  const digits = typeof color === 'number' ? color.toString(16).padStart(6, '0') : color.trim();
  const painter = document.createElement('canvas').getContext('2d');
  if (!painter) return [0, 0, 0, 0];
  painter.fillStyle = 'transparent'; // stays where the browser doesn't know the next one
  painter.fillStyle = /^[\da-f]{3,8}$/i.test(digits) ? `#${digits}` : digits;
  const { fillStyle } = painter; // by now "#rrggbb", or "rgba(r, g, b, a)" where it isn't opaque
  const [red = 0, green = 0, blue = 0, alpha = 1] = fillStyle.startsWith('#')
    ? [1, 3, 5].map((at) => Number.parseInt(fillStyle.slice(at, at + 2), 16))
    : (fillStyle.match(/[\d.]+/g) ?? []).map(Number);
  return [red, green, blue, alpha * opacity];
}
