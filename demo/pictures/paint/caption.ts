/*
 * Puts the name at the lower left and the clock at the lower right, in a size that follows the
 * picture.
 */
import type { SKRSContext2D } from '@napi-rs/canvas';

const two = (part: number) => String(part).padStart(2, '0');

/** The wall clock of the camera, such as "2025-12-04 15:42:07". */
function clockText(date: Date): string {
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('-');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`;
}

/** Writes the camera's name and its clock along the lower edge, as cameras do. */
export function writeCaption(context: SKRSContext2D, name: string, date: Date): void {
  const { width, height } = context.canvas;
  // At 1920 × 1080 this gives 6 + 1080 × 0.022, about 29.8. In very narrow pictures width / 14
  // wins, even below 12.
  const size = Math.min(width / 14, Math.max(12, 6 + Math.min(height, width * 0.6) * 0.022));
  const margin = size * 0.6;
  const clock = clockText(date);
  context.font = `bold ${size.toFixed(1)}px Arial, "Liberation Sans", "DejaVu Sans", sans-serif`;
  context.lineJoin = 'round';
  context.lineWidth = size / 5;
  context.strokeStyle = 'rgba(0,0,0,0.75)';
  context.fillStyle = '#ffffff';
  // Measured after the font is set, since the width depends on it.
  const left = width - margin - context.measureText(clock).width;
  const write = (text: string, x: number, room?: number) => {
    context.strokeText(text, x, height - margin, room);
    context.fillText(text, x, height - margin, room);
  };
  write(clock, left);
  // The name is squeezed, if need be, to end one margin before the clock.
  write(name, margin, left - 2 * margin);
}
