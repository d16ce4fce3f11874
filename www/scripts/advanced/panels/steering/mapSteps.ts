import { clamp } from 'es-toolkit';
import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import { DigitalPtzRectangle } from '../../../api-v2/video/DigitalPtzRectangle';
import type { Rectangle, Size } from '../letterbox';

/** How far one step goes from side to side, in pixels of the map's picture. Up and down it goes in proportion. */
const mapDigitalPtzMoveIncrement = 50;

/** No zoom shows less than this of a map, in either direction, in pixels of its picture. */
const mapDigitalPtzMinimumZoomSize = 200;

/** Where each direction leads: to the right, down, and how much of the picture comes into view. */
const ways: Readonly<Record<string, readonly [right: number, down: number, wider: number]>> = {
  [ptzDirections.up]: [0, -1, 0],
  [ptzDirections.down]: [0, 1, 0],
  [ptzDirections.left]: [-1, 0, 0],
  [ptzDirections.right]: [1, 0, 0],
  [ptzDirections.upLeft]: [-1, -1, 0],
  [ptzDirections.upRight]: [1, -1, 0],
  [ptzDirections.downLeft]: [-1, 1, 0],
  [ptzDirections.downRight]: [1, 1, 0],
  [ptzDirections.zoomIn]: [0, 0, -1],
  [ptzDirections.zoomOut]: [0, 0, 1],
};

/**
 * The part of a map's picture that shows all that is wanted, in the picture's proportions and inside of it. In whole pixels.
 */
export function fitMapPart({ x, y, width, height }: Rectangle, picture: Size): DigitalPtzRectangle {
  const shape = picture.width / picture.height;
  const narrowest = mapDigitalPtzMinimumZoomSize * Math.max(1, shape);
  const fittingWidth = Math.min(picture.width, Math.max(width, height * shape, narrowest));
  const fittingHeight = fittingWidth / shape;
  return new DigitalPtzRectangle(
    Math.round(clamp(x + (width - fittingWidth) / 2, 0, picture.width - fittingWidth)),
    Math.round(clamp(y + (height - fittingHeight) / 2, 0, picture.height - fittingHeight)),
    Math.round(fittingWidth),
    Math.round(fittingHeight),
  );
}

/** What a map shows after one step from `part`; nothing where it can go no further. */
export function stepMap(part: Rectangle, picture: Size, direction: string): DigitalPtzRectangle | undefined {
  const [right, down, wider] = ways[direction] ?? [0, 0, 0];
  const dx = mapDigitalPtzMoveIncrement;
  const dy = (dx * picture.height) / picture.width;
  const next = fitMapPart(
    {
      x: part.x + (right - wider) * dx,
      y: part.y + (down - wider) * dy,
      width: part.width + 2 * wider * dx,
      height: part.height + 2 * wider * dy,
    },
    picture,
  );
  const isSame = (['x', 'y', 'width', 'height'] as const).every((side) => next[side] === part[side]);
  return isSame ? undefined : next;
}
