import type { Spanning } from '@brinmoor/recordings';
import type { Metadata } from '../libs/search/Metadata';
import { findRuns, type Run } from './findRuns';
import { drawHatchingTile } from './hatching';
import type { Look } from './look';
import { columnAt, type View } from './view';

/** In columns. What comes into view is looked up by so many at a time. */
const PART_WIDTH = 256;

/** Between two rows, in CSS pixels. Where they are low, it shrinks with them. */
const ROW_GAP = 3;

/** Of the lines that hatch a row, in CSS pixels. */
const HATCHING_DISTANCE = 7;

/** A part of the strip, with the runs of each row. */
type Part = { first: number; runs: readonly (readonly Run[])[] };

/**
 * The rows of the strip, one for each item. What was looked up once only moves along: however much was recorded, a drag
 * costs the same. Pictures of the rows would cost more, since a browser has to finish one before it can copy it.
 */
export class Rows {
  #parts: readonly Part[] = [];
  readonly #hatching: HTMLCanvasElement;

  /** Where each row is known. Elsewhere it is hatched: nobody can tell whether something was recorded. */
  readonly #known: readonly (readonly Spanning[])[];

  constructor(
    readonly look: Look,
    readonly metadata: Metadata,
  ) {
    this.#known = metadata.items.map((item) => metadata.getKnownSpans(item));
    this.#hatching = drawHatchingTile(look.unsearched, this.#toPixels(HATCHING_DISTANCE));
  }

  /** @param view of the same interval each time */
  draw(context: CanvasRenderingContext2D, view: View): void {
    this.#parts = this.#findParts(view);
    const { look } = this;
    const { items } = this.metadata;
    const rowHeight = (look.height - 2 * look.padding) / items.length;
    const gap = Math.min(ROW_GAP, rowHeight / 4);
    const hatching = context.createPattern(this.#hatching, 'repeat');
    hatching?.setTransform(new DOMMatrix().translate(-view.first % this.#hatching.width)); // it moves with the time
    for (const index of items.keys()) {
      const top = this.#toPixels(look.padding + index * rowHeight);
      const height = this.#toPixels(look.padding + (index + 1) * rowHeight - gap) - top;
      context.fillStyle = hatching ?? look.unsearched;
      context.fillRect(0, top, view.columns, height);
      context.fillStyle = look.row;
      for (const { start, end } of this.#known[index] ?? []) {
        const from = columnAt(view, start.getTime());
        context.fillRect(from, top, columnAt(view, end.getTime()) - from, height);
      }
      for (const { first, runs } of this.#parts) {
        for (const { kind, start, end } of runs[index] ?? []) {
          context.fillStyle = look[kind];
          context.fillRect(first + start - view.first, top, end - start, height);
        }
      }
    }
  }

  #findParts(view: View): Part[] {
    const parts: Part[] = [];
    let first = Math.floor(view.first / PART_WIDTH) * PART_WIDTH;
    for (; first < view.first + view.columns; first += PART_WIDTH) {
      const known = this.#parts.find((part) => part.first === first);
      parts.push(known ?? this.#lookUp({ ...view, first, columns: PART_WIDTH }));
    }
    return parts;
  }

  #lookUp(view: View): Part {
    return {
      first: view.first,
      runs: this.metadata.items.map((item) => findRuns(item, view, this.#toPixels(1))),
    };
  }

  #toPixels(size: number): number {
    return Math.round(size * this.look.devicePixelRatio);
  }
}
