import type { Size } from '../frameNumbers';
import type { Sight } from './Picture';

/** What an analogue camera sends in a frame of this size: all that it sees, pressed into half of its lines. */
export function everySecondLine({ width, height }: Size): Sight {
  const whole = { width, height: 2 * height };
  return { kind: 'part', whole, part: { x: 0, y: 0, ...whole } };
}
