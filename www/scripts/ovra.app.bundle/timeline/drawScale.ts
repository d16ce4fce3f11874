import type { Look } from './look';
import type { ScaleLine } from './scale';
import { columnAt, type View } from './view';
import { SHOWN_INTERVALS } from './zoom';

/** How far all lines stay away from the edges at least, in heights of the text. */
const LINE_INSET = 0.75;

/** How much further they do, in hundredths of the strip's height. */
const LINE_OFFSETS = { main: 6, fine: 12 };

/** Beside the line that it belongs to, in heights of the text. */
const LABEL = { left: -1.6, baseline: 1, width: 4.8 };

/** How many main lines share the room of a label: one, unless the text is large. */
export const countLinesPerLabel = ({ fontSize, width }: Look): number =>
  Math.ceil((LABEL.width * fontSize * SHOWN_INTERVALS) / width);

/** Draws the lines and their labels over the rows. */
export function drawScale(
  context: CanvasRenderingContext2D,
  look: Look,
  view: View,
  lines: readonly ScaleLine[],
): void {
  const { height, fontSize, devicePixelRatio } = look;
  context.save();
  context.scale(devicePixelRatio, devicePixelRatio);
  context.font = look.font;
  let labelsEnd = Number.NEGATIVE_INFINITY;
  for (const { time, isMain, label } of lines) {
    const x = columnAt(view, time) / devicePixelRatio;
    const inset = LINE_INSET * fontSize + (height / 100) * LINE_OFFSETS[isMain ? 'main' : 'fine'];
    context.fillStyle = isMain ? look.scale : look.fine;
    context.fillRect(x, inset, isMain ? 1 : 0.5, height - 2 * inset);
    // An hour that the clocks repeat may have no room for its second label.
    if (!label || x < labelsEnd) continue;
    context.fillText(label, x + LABEL.left * fontSize, LABEL.baseline * fontSize);
    labelsEnd = x + LABEL.width * fontSize;
  }
  context.restore();
}
