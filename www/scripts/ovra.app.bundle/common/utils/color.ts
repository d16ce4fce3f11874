const limit = (value: number, most: number) => Math.min(most, Math.max(0, value));

/**
 * The colour of a style from a colour as web services and settings have it.
 * @param color red, green and blue packed as 0xRRGGBB
 * @param opacity in percent
 */
export function rgbaForColorAndOpacity(color = 0, opacity = 100): string {
  const packed = limit(color, 0xff_ff_ff);
  return `rgba(${[packed >> 16, (packed >> 8) & 0xff, packed & 0xff, limit(opacity, 100) / 100]})`;
}

/** @param channels red, green, blue and alpha, as a style has them */
export const rgbaForArray = (channels: readonly number[]): string => `rgba(${channels.join(', ')})`;
