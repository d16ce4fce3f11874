import { createCanvas } from '@napi-rs/canvas';
import type { FloorPlan } from '../site/arrangements';

const WIDTH = 1000;
const HEIGHT = 600;

/** The picture of a map, as a PNG file. It is dark, since the captions of the items are white. */
export function drawPlan({ areas }: FloorPlan): Promise<Buffer> {
  const canvas = createCanvas(WIDTH, HEIGHT);
  const context = canvas.getContext('2d');
  context.fillStyle = '#1c2530';
  context.fillRect(0, 0, WIDTH, HEIGHT);
  context.font = '16px Arial, "Liberation Sans", "DejaVu Sans", sans-serif';
  context.strokeStyle = '#8fa3b8';

  for (const { name, x, y, width, height, isOutside } of areas) {
    context.fillStyle = isOutside ? '#252f3b' : '#33465c';
    context.fillRect(x, y, width, height);
    context.lineWidth = isOutside ? 1 : 4;
    context.setLineDash(isOutside ? [8, 6] : []);
    context.strokeRect(x, y, width, height);
    context.fillStyle = '#b9c7d6';
    context.fillText(name, x + 12, y + 26);
  }
  return canvas.encode('png');
}
