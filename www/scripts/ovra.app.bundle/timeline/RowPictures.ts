import type { MetadataItem } from '../libs/search/Metadata';
import { findRuns } from './findRuns';
import type { Look } from './look';
import type { View } from './view';

/** In columns: wide enough for few pictures, and narrow enough that a new one delays no frame. */
const PICTURE_WIDTH = 256;

/** Above the first row and below the last one, in CSS pixels, as in the style sheet. */
const PADDING = 16;

/** Between two rows, in CSS pixels. Where they are low, it shrinks with them. */
const ROW_GAP = 3;

/**
 * The rows, one for each item, as pictures side by side. What was drawn once only moves along: however much
 * was recorded, a drag costs the same.
 */
export class RowPictures {
  /** By their first columns. */
  #pictures = new Map<number, OffscreenCanvas>();

  constructor(
    readonly look: Look,
    readonly items: readonly MetadataItem[],
  ) {}

  /** @param view of the same interval each time */
  draw(context: CanvasRenderingContext2D, view: View): void {
    const pictures = new Map<number, OffscreenCanvas>();
    let first = Math.floor(view.first / PICTURE_WIDTH) * PICTURE_WIDTH;
    for (; first < view.first + view.columns; first += PICTURE_WIDTH) {
      const picture = this.#pictures.get(first) ?? this.#paint({ ...view, first, columns: PICTURE_WIDTH });
      pictures.set(first, picture);
      context.drawImage(picture, first - view.first, 0);
    }
    this.#pictures = pictures;
  }

  #paint(view: View): OffscreenCanvas {
    const { look, items } = this;
    const toPixels = (size: number) => Math.round(size * look.devicePixelRatio);
    const picture = new OffscreenCanvas(view.columns, toPixels(look.height));
    const context = picture.getContext('2d');
    if (!context) return picture;

    const rowHeight = (look.height - 2 * PADDING) / items.length;
    const gap = Math.min(ROW_GAP, rowHeight / 4);
    for (const [index, item] of items.entries()) {
      const top = toPixels(PADDING + index * rowHeight);
      const height = toPixels(PADDING + (index + 1) * rowHeight - gap) - top;
      context.fillStyle = look.row;
      context.fillRect(0, top, view.columns, height);
      for (const { kind, start, end } of findRuns(item, view, toPixels(1))) {
        context.fillStyle = look[kind];
        context.fillRect(start, top, end - start, height);
      }
    }
    return picture;
  }
}
