import { stretchOf } from '@brinmoor/renderer/parts';

/** In pixels. */
export type Size = { readonly width: number; readonly height: number };
export type Rectangle = Size & { readonly x: number; readonly y: number };

/** Where a picture lies in a room that shows the whole of it, in its own shape and centred. */
export function fitInto(picture: Size, room: Size): Rectangle {
  if (picture.width <= 0 || picture.height <= 0 || room.width <= 0 || room.height <= 0) {
    return { x: 0, y: 0, width: 0, height: 0 };
  }
  const shape = picture.width / picture.height;
  const isWide = room.width / room.height > shape;
  const width = isWide ? Math.round(room.height * shape) : room.width;
  const height = isWide ? room.height : Math.round(room.width / shape);
  return {
    x: Math.round((room.width - width) / 2),
    y: Math.round((room.height - height) / 2),
    width,
    height,
  };
}

/**
 * What somebody has marked in a room, as a part of the picture that lies there: each side from 0 to 1. What is beside the
 * picture is cut off.
 */
export function toPicturePart(marked: Rectangle, picture: Rectangle): Rectangle {
  const part = (at: number, from: number, length: number) =>
    length > 0 ? Math.min(1, Math.max(0, (at - from) / length)) : 0;
  const left = part(marked.x, picture.x, picture.width);
  const right = part(marked.x + marked.width, picture.x, picture.width);
  const top = part(marked.y, picture.y, picture.height);
  const bottom = part(marked.y + marked.height, picture.y, picture.height);
  return { x: left, y: top, width: right - left, height: bottom - top };
}

/**
 * The shape in which a picture is to be seen: analogue cameras may send only every second line.
 * @param own the camera's size, by which a picture is known that the web service has made smaller
 */
export const trueShape = ({ width, height }: Size, own?: Size | null): Size => ({
  width,
  height: height * stretchOf({ width, height }, own ?? undefined),
});
