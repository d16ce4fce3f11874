import type { Source } from '../Source';
import { type Size, shrinkToFit, sizeOf, stretchOf } from './geometry';

/** What an engine has to show: a decoded picture, or the frame at which a video element stands. */
export type Picture = ImageBitmap | HTMLVideoElement;

type Magnification = { resolutionMultiplier: number; zoom: number };

/** The canvas of one player. It holds the whole picture; styles on it do the fit and the zoom. */
export class Screen {
  readonly canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D | null;
  magnification: Magnification = { resolutionMultiplier: 1, zoom: 1 };
  /** The last size that the panel had: one that is folded away plays on as before. */
  #panel: Size | undefined;

  constructor(canvas: HTMLCanvasElement) {
    this.canvas = canvas;
    this.#context = canvas.getContext('2d', { alpha: false });
  }

  /** Follows the panel's size until the returned function is called. */
  watchSize(onResize: () => void): () => void {
    const observer = new ResizeObserver(() => {
      this.#measure();
      onResize();
    });
    observer.observe(this.canvas);
    return () => observer.disconnect();
  }

  /** The size of the rendering surface; none while the panel has had no size. */
  getSurface(): Size | undefined {
    if (!this.#panel) this.#measure();
    return this.#panel && scale(this.#panel, this.magnification.resolutionMultiplier);
  }

  /** The size in which a candidate's pictures are worth asking for. */
  getWantedSize(source: Source): Size | undefined {
    const own = sizeOf(source);
    if (!own) return undefined;
    const room = this.#getRoom(own);
    return shrinkToFit(own, { width: room.width, height: room.height / stretchOf(own) });
  }

  draw(picture: Picture, source: Source): void {
    const size = measurePicture(picture);
    const shape = { width: size.width, height: size.height * stretchOf(size, sizeOf(source)) };
    const { width, height } = shrinkToFit(shape, this.#getRoom(shape));
    const { canvas } = this;
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
    this.#context?.drawImage(picture, 0, 0, width, height);
    canvas.style.visibility &&= '';
  }

  /** Shows black until the next picture. The pixels stay, since whoever was handed the canvas may still draw it. */
  blank(): void {
    this.canvas.style.visibility = 'hidden';
  }

  /** Phones play only those video elements that are on the page; there the canvas covers it. */
  putUnder(video: HTMLVideoElement): void {
    this.canvas.before(video);
  }

  /** More pixels than these could not be seen. */
  #getRoom(fallback: Size): Size {
    return scale(this.getSurface() ?? fallback, this.magnification.zoom);
  }

  #measure(): void {
    const { clientWidth: width, clientHeight: height } = this.canvas;
    if (width > 0 && height > 0) this.#panel = { width, height };
  }
}

const scale = ({ width, height }: Size, factor: number): Size => ({
  width: Math.round(width * factor),
  height: Math.round(height * factor),
});

const measurePicture = (picture: Picture): Size =>
  picture instanceof HTMLVideoElement ? { width: picture.videoWidth, height: picture.videoHeight } : picture;
