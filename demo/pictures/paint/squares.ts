import type { SKRSContext2D } from '@napi-rs/canvas';
import type { squaresOf } from '../../frameNumbers';

/** Writes numbers into the picture, for tests to read. */
export function paintSquares(context: SKRSContext2D, squares: ReturnType<typeof squaresOf>): void {
  for (const { left, top, width, height, isWhite } of squares) {
    context.fillStyle = isWhite ? '#ffffff' : '#000000';
    context.fillRect(left, top, width, height);
  }
}
