import { type MetadataFlag, metadataFlags } from '../../../api-v2/head/metadataFlags';
import type { InputStretches } from '../stretches';

const { freeRun, motion, alarm } = metadataFlags;

/** The weightiest comes last, and so lies over the others. */
const colors = [
  [freeRun, '--timeline-free-run'],
  [motion, '--frame-motion'],
  [alarm, '--frame-alarm'],
] as const satisfies readonly (readonly [MetadataFlag, string])[];

/** The part of a row's height that its bar takes. */
const BAR = 15 / 18;

export type DrawnRows = {
  readonly rows: readonly (InputStretches | undefined)[];
  /** Instants, in milliseconds since 1970. */
  readonly start: number;
  readonly end: number;
};

/** Draws when each input was recorded: once for each search, and again when the width changes. */
export class RecordedRows {
  readonly #canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D | null;
  #drawn: DrawnRows = { rows: [], start: 0, end: 0 };

  /** @param canvas as wide as the scale. The style sheet makes it as high as `--count` rows. */
  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#context = canvas.getContext('2d');
    new ResizeObserver(() => this.#fit()).observe(canvas);
  }

  show(rows: DrawnRows): void {
    this.#drawn = rows;
    this.#canvas.style.setProperty('--count', `${rows.rows.length}`);
    this.#fit(true);
  }

  /** Whatever changes the size of a canvas also clears it. */
  #fit(hasChanged = false): void {
    const canvas = this.#canvas;
    const width = Math.round(canvas.clientWidth * devicePixelRatio);
    const height = Math.round(canvas.clientHeight * devicePixelRatio);
    if (!hasChanged && canvas.width === width && canvas.height === height) return;
    Object.assign(canvas, { width, height });
    this.#draw();
  }

  #draw(): void {
    const { width, height } = this.#canvas;
    const context = this.#context;
    const { rows, start, end } = this.#drawn;
    if (!context || width === 0 || height === 0 || end <= start) return;
    const look = getComputedStyle(this.#canvas);
    const column = (end - start) / width;
    const columnAt = (time: number) => Math.floor((time - start) / column);
    const pitch = height / rows.length;
    const barHeight = Math.round(pitch * BAR);
    for (const [index, stretches] of rows.entries()) {
      const top = Math.round(index * pitch + (pitch - barHeight) / 2);
      context.fillStyle = look.getPropertyValue('--timeline-row');
      context.fillRect(0, top, width, barHeight);
      for (const [flag, color] of colors) {
        context.fillStyle = look.getPropertyValue(color);
        for (const seen of stretches?.[flag].within(start, end, column) ?? []) {
          const from = Math.max(0, columnAt(seen.start));
          context.fillRect(from, top, Math.max(1, columnAt(seen.end) - from), barHeight);
        }
      }
    }
  }
}
