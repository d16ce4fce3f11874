import type { Look } from './look';
import type { ScaleLine } from './scale';
import { columnAt, type View } from './view';

// In CSS pixels.

/** How far all lines stay away from the edges at least. */
const LINE_INSET = 7.5;

/** How much further they do, in hundredths of the strip's height. */
const LINE_OFFSETS = { main: 6, fine: 12 };

/** Beside the line that it belongs to. */
const LABEL = { left: -16, baseline: 10, width: 48 };

/** Draws the lines and their labels over the rows. */
export function drawScale(
  context: CanvasRenderingContext2D,
  look: Look,
  view: View,
  lines: readonly ScaleLine[],
): void {
  const { height, devicePixelRatio } = look;
  context.save();
  context.scale(devicePixelRatio, devicePixelRatio);
  context.font = look.font;
  let labelsEnd = Number.NEGATIVE_INFINITY;
  for (const { time, label } of lines) {
    const x = columnAt(view, time) / devicePixelRatio;
    const inset = LINE_INSET + (height / 100) * LINE_OFFSETS[label ? 'main' : 'fine'];
    context.fillStyle = label ? look.scale : look.fine;
    context.fillRect(x, inset, label ? 1 : 0.5, height - 2 * inset);
    // An hour that the clocks repeat may have no room for its second label.
    if (!label || x < labelsEnd) continue;
    context.fillText(label, x + LABEL.left, LABEL.baseline);
    labelsEnd = x + LABEL.width;
  }
  context.restore();
}
