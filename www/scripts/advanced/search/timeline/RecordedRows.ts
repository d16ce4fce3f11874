import { watchLoss } from '@brinmoor/renderer/watchLoss';
import { type MetadataFlag, metadataFlags } from '../../../api-v2/head/metadataFlags';
import type { InputStretches } from '../stretches';

const { freeRun, motion, alarm } = metadataFlags;

/** The weightiest comes last, and so takes the columns of the others. */
const flags = [freeRun, motion, alarm] as const;

/** By what the style sheet calls them. */
const colorNames = {
  row: '--timeline-row',
  freeRun: '--timeline-free-run',
  motion: '--frame-motion',
  alarm: '--frame-alarm',
} as const satisfies Record<MetadataFlag | 'row', string>;

type Colors = Record<keyof typeof colorNames, number>;

/** Milliseconds for which the width rests before the rows are drawn again. Meanwhile the browser stretches them. */
const SETTLING_TIME = 100;

export type DrawnRows = {
  readonly rows: readonly (InputStretches | undefined)[];
  /** Instants, in milliseconds since 1970. */
  readonly start: number;
  readonly end: number;
};

/**
 * Draws when each input was recorded: once for each search, and again when the width changes. A row is one line of pixels, which
 * the style sheet makes as high as a row is, so that a week of events costs no more than an hour.
 */
export class RecordedRows {
  readonly #canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D | null;
  #drawn: DrawnRows = { rows: [], start: 0, end: 0 };
  #colors: Colors | undefined;
  #settling: ReturnType<typeof setTimeout> | undefined;

  /** @param canvas as wide as the scale */
  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#context = canvas.getContext('2d');
    new ResizeObserver(() => {
      clearTimeout(this.#settling);
      if (this.#findWidth() === canvas.width) return;
      if (canvas.width === 0) this.#draw();
      else this.#settling = setTimeout(() => this.#draw(), SETTLING_TIME);
    }).observe(canvas);
    watchLoss(canvas, () => this.#draw());
  }

  show(rows: DrawnRows): void {
    this.#drawn = rows;
    this.#canvas.style.setProperty('--count', `${rows.rows.length}`);
    this.#draw();
  }

  /** In pixels of the screen. */
  #findWidth = () => Math.round(this.#canvas.clientWidth * devicePixelRatio);

  #draw(): void {
    clearTimeout(this.#settling); // whatever draws first does it at the new width already
    const { rows, start, end } = this.#drawn;
    const [width, height] = [this.#findWidth(), rows.length];
    Object.assign(this.#canvas, { width, height });
    if (width === 0 || height === 0 || end <= start) return;
    this.#colors ??= readColors(this.#canvas);
    const colors = this.#colors;
    const msPerColumn = (end - start) / width;
    const columnAt = (time: number) => Math.floor((time - start) / msPerColumn);
    const picture = new ImageData(width, height);
    const pixels = new Uint32Array(picture.data.buffer).fill(colors.row);
    for (const [index, stretches] of rows.entries()) {
      const line = pixels.subarray(index * width, (index + 1) * width);
      for (const flag of flags) {
        for (const seen of stretches?.[flag].within(start, end, msPerColumn) ?? []) {
          const from = Math.max(0, columnAt(seen.start));
          line.fill(colors[flag], from, Math.max(from + 1, columnAt(seen.end)));
        }
      }
    }
    this.#context?.putImageData(picture, 0, 0);
  }
}

/** Each as the four bytes of a pixel. */
function readColors(element: Element): Colors {
  const look = getComputedStyle(element);
  const context = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
  const read = (name: string) => {
    if (!context) return 0;
    context.fillStyle = look.getPropertyValue(name);
    context.fillRect(0, 0, 1, 1);
    return new Uint32Array(context.getImageData(0, 0, 1, 1).data.buffer)[0] ?? 0;
  };
  const { row, freeRun, motion, alarm } = colorNames;
  return { row: read(row), freeRun: read(freeRun), motion: read(motion), alarm: read(alarm) };
}
