import type { SKRSContext2D } from '@napi-rs/canvas';
import { squaresOf } from '../../frameNumbers';

/** Writes a number into the picture, for tests to read. */
export function writeFrameNumber(context: SKRSContext2D, number: number): void {
  for (const { left, width, height, isWhite } of squaresOf(number, context.canvas)) {
    context.fillStyle = isWhite ? '#ffffff' : '#000000';
    context.fillRect(left, 0, width, height);
  }
}
