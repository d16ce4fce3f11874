import { fitInto, type Rectangle, type Size } from '../letterbox';

const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };

/**
 * The canvas of a panel: as large as that is, and sharp on a dense screen. Its picture outlives a change of the size, so that
 * nothing blinks before the next one.
 */
export class Surface {
  readonly #canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D | null;
  /** The picture that is drawn, as far as its shape matters. */
  #picture: Size = NOWHERE;
  #place = NOWHERE;
  /** How many pixels the canvas has for each of the page's. The window may have come to another screen since. */
  #density = devicePixelRatio;

  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#context = canvas.getContext('2d', { alpha: false });
  }

  /** Where the picture lies, in pixels of the page. */
  get place(): Rectangle {
    const { x, y, width, height } = this.#place;
    const scale = 1 / this.#density;
    return { x: x * scale, y: y * scale, width: width * scale, height: height * scale };
  }

  /** @param room the size of the panel, in pixels of the page */
  resize(room: Size): void {
    const canvas = this.#canvas;
    this.#density = devicePixelRatio;
    const width = Math.round(room.width * this.#density);
    const height = Math.round(room.height * this.#density);
    if (canvas.width === width && canvas.height === height) return;
    const before = this.#place;
    const kept = before.width > 0 && before.height > 0 ? copyOf(canvas) : undefined;
    Object.assign(canvas, { width, height });
    this.#place = this.#picture === NOWHERE ? NOWHERE : fitInto(this.#picture, canvas);
    const { x, y, width: shownWidth, height: shownHeight } = this.#place;
    if (!kept || shownWidth === 0) return;
    this.#context?.drawImage(
      kept,
      before.x,
      before.y,
      before.width,
      before.height,
      x,
      y,
      shownWidth,
      shownHeight,
    );
  }

  /** @param size of the picture; that of the canvas stretches it over the whole panel */
  draw(picture: CanvasImageSource, size: Size): void {
    if (size.width !== this.#picture.width || size.height !== this.#picture.height) {
      this.clear();
      this.#picture = { width: size.width, height: size.height };
      this.#place = fitInto(this.#picture, this.#canvas);
    }
    const { x, y, width, height } = this.#place;
    this.#context?.drawImage(picture, x, y, width, height);
  }

  clear(): void {
    this.#context?.clearRect(0, 0, this.#canvas.width, this.#canvas.height);
    this.#picture = NOWHERE;
    this.#place = NOWHERE;
  }
}

function copyOf(canvas: HTMLCanvasElement): OffscreenCanvas {
  const copy = new OffscreenCanvas(canvas.width, canvas.height);
  copy.getContext('2d')?.drawImage(canvas, 0, 0);
  return copy;
}
