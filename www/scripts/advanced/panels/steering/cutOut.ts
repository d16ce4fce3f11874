import { fitInto, type Rectangle, type Size, toPicturePart } from '../letterbox';

/** A selection that is smaller, in pixels of the panel, is a click of an unsteady hand. */
const LEAST_SELECTION = 5;

/**
 * What somebody has drawn a selection around in a panel that shows a part of a picture, in the pixels of that part. Nothing
 * where hardly anything of the picture lies in it.
 */
export function cutOut(selection: Rectangle, panel: Size, part: Rectangle): Rectangle | undefined {
  const drawn = fitInto(part, panel);
  const { x, y, width, height } = toPicturePart(selection, drawn);
  if (width * drawn.width < LEAST_SELECTION || height * drawn.height < LEAST_SELECTION) return undefined;
  return {
    x: Math.round(part.x + x * part.width),
    y: Math.round(part.y + y * part.height),
    width: Math.round(width * part.width),
    height: Math.round(height * part.height),
  };
}
