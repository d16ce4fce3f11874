import { type Rectangle, toPicturePart } from '../letterbox';

/** A selection that is smaller, in pixels of the panel, is a click of an unsteady hand. */
const LEAST_SELECTION = 5;

/**
 * What somebody has drawn a selection around, as a part of the picture: each side from 0 to 1. Nothing where hardly anything of
 * the picture lies in it.
 * @param picture where the panel shows it
 */
export function selectPart(selection: Rectangle, picture: Rectangle): Rectangle | undefined {
  const part = toPicturePart(selection, picture);
  const isClick =
    part.width * picture.width < LEAST_SELECTION || part.height * picture.height < LEAST_SELECTION;
  return isClick ? undefined : part;
}

/** A part of what is shown already, in whole pixels of the whole. */
export const cutOut = (part: Rectangle, shown: Rectangle): Rectangle => ({
  x: Math.round(shown.x + part.x * shown.width),
  y: Math.round(shown.y + part.y * shown.height),
  width: Math.round(part.width * shown.width),
  height: Math.round(part.height * shown.height),
});
