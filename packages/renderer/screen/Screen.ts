import type { DrawingContext, Frame } from '../Frame';
import { type OwnSize, type Size, shrinkToFit, sizeOf, stretchOf } from './geometry';
import { watchLoss } from './watchLoss';

/** What an engine has to show: a decoded picture, or a video element that presents the frame. */
export type Picture = ImageBitmap | VideoFrame | HTMLVideoElement;

type Magnification = { resolutionMultiplier: number; zoom: number };

type Holder = HTMLCanvasElement | HTMLVideoElement;

/** Milliseconds after which the canvas is out of sight behind a video element. The styles let it go somewhat earlier. */
const COVER_TIME = 1000;

/**
 * What one player shows: its canvas, or a video element beside it. Either holds the whole picture; styles do the fit and
 * the zoom. A playing element is not copied, which would cost a third of the processor time.
 */
export class Screen implements Frame {
  readonly #canvas: HTMLCanvasElement;
  readonly #context: CanvasRenderingContext2D | null;
  magnification: Magnification = { resolutionMultiplier: 1, zoom: 1 };
  /** Its player has gone. What it shows may be seen a little longer, in the box that it was moved to. */
  isGone = false;
  /** Something lies over it for some time. */
  isCovered = false;
  /** The last size that the panel had: one that is folded away plays on as before. */
  #panel: Size | undefined;
  /** Where the last picture is. */
  #last: { holder: Holder; size: Size };
  #revealed: Holder | undefined;
  #revealedAt = 0;

  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas;
    this.#context = canvas.getContext('2d', { alpha: false });
    this.#last = { holder: canvas, size: { width: 0, height: 0 } };
  }

  get width(): number {
    return this.#last.size.width;
  }

  get height(): number {
    return this.#last.size.height;
  }

  drawOn(context: DrawingContext): void {
    context.drawImage(this.#last.holder, 0, 0, context.canvas.width, context.canvas.height);
  }

  moveTo(box: HTMLElement): void {
    if (this.#canvas.parentElement) box.append(this.#canvas.parentElement);
  }

  /** Follows the panel's size until the returned function is called. */
  watchSize(onResize: () => void): () => void {
    const observer = new ResizeObserver(() => {
      this.#measure();
      onResize();
    });
    observer.observe(this.#canvas);
    return () => observer.disconnect();
  }

  /** Tells when the canvas may have lost its picture, until the returned function is called. */
  watchLoss(onLoss: () => void): () => void {
    return watchLoss(this.#canvas, onLoss);
  }

  /** How large the whole picture would be seen, zoom included; none while the panel has had no size. */
  getSurface(): Size | undefined {
    if (!this.#panel) this.#measure();
    const { resolutionMultiplier, zoom } = this.magnification;
    return this.#panel && scale(this.#panel, resolutionMultiplier * zoom);
  }

  /** The size in which a camera's pictures are worth asking for; none when its own isn't known. */
  getWantedSize(camera: OwnSize): Size | undefined {
    const own = sizeOf(camera);
    if (!own) return undefined;
    const room = this.#getRoom(own);
    return shrinkToFit(own, { width: room.width, height: room.height / stretchOf(own) });
  }

  show(picture: Picture, camera: OwnSize): void {
    const size = measurePicture(picture);
    const stretch = stretchOf(size, sizeOf(camera));
    const shape = { width: size.width, height: size.height * stretch };
    if (picture instanceof HTMLVideoElement) {
      picture.toggleAttribute('data-doubled', stretch === 2);
      this.#last = { holder: picture, size: shape };
      // The pixels of sixteen cameras in 4K would fill half a gigabyte.
      if (this.#revealed === picture && performance.now() - this.#revealedAt > COVER_TIME)
        this.#resize({ width: 0, height: 0 });
    } else {
      this.#draw(picture, shrinkToFit(shape, this.#getRoom(shape)));
    }
    this.#reveal(this.#last.holder);
  }

  /** Shows black until the next picture. The last one stays, since whoever was handed the frame may still draw it. */
  blank(): void {
    this.#reveal(undefined);
  }

  /** Phones play only those video elements that are on the page. It is not seen there until it is shown. */
  add(video: HTMLVideoElement): void {
    this.#canvas.after(video);
  }

  /** Where no picture stands, an element needn't wait until it has told of its first frame, which takes a busy page long. */
  showEarly(video: HTMLVideoElement): void {
    if (!this.#revealed) this.#reveal(video);
  }

  /**
   * Lets the canvas stand in for a video element that is about to lose its picture. That may still be zoomed and saved, so
   * it is kept whole, unless nobody sees it now.
   */
  keepPictureOf(video: HTMLVideoElement): void {
    if (!this.#canvas.isConnected) return; // nobody would see it
    if (this.#last.holder !== video) {
      if (this.#revealed === video) this.blank();
      return;
    }
    // A broken element draws nothing, and what the canvas held before may be another camera's.
    this.#context?.clearRect(0, 0, this.#canvas.width, this.#canvas.height);
    const { size } = this.#last;
    const isSeen = !this.isGone && !this.isCovered && !document.hidden;
    this.#draw(video, isSeen ? size : shrinkToFit(size, this.#getRoom(size)));
    if (this.#revealed) this.#reveal(this.#canvas);
  }

  /** Lets go of what can't be seen of a kept picture, for when nobody sees it any more after it was kept whole. */
  shrink(): void {
    const { holder, size } = this.#last;
    const seen = shrinkToFit(size, this.#getRoom(size));
    if (holder !== this.#canvas || seen.width >= size.width) return;
    const copy = Object.assign(document.createElement('canvas'), seen);
    copy.getContext('2d')?.drawImage(this.#canvas, 0, 0, seen.width, seen.height);
    this.#draw(copy, seen);
  }

  #draw(picture: Picture | HTMLCanvasElement, size: Size): void {
    this.#resize(size);
    this.#context?.drawImage(picture, 0, 0, size.width, size.height);
    this.#last = { holder: this.#canvas, size };
  }

  /** Even the same size would empty the canvas. */
  #resize({ width, height }: Size): void {
    const canvas = this.#canvas;
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  }

  #reveal(holder: Holder | undefined): void {
    if (holder === this.#revealed) return;
    this.#revealed?.removeAttribute('data-shown');
    holder?.setAttribute('data-shown', '');
    this.#revealed = holder;
    this.#revealedAt = performance.now();
  }

  /** More pixels than these could not be seen. */
  #getRoom(fallback: Size): Size {
    return this.getSurface() ?? scale(fallback, this.magnification.zoom);
  }

  #measure(): void {
    const { clientWidth: width, clientHeight: height } = this.#canvas;
    if (width > 0 && height > 0) this.#panel = { width, height };
  }
}

const scale = ({ width, height }: Size, factor: number): Size => ({
  width: Math.round(width * factor),
  height: Math.round(height * factor),
});

function measurePicture(picture: Picture): Size {
  if (picture instanceof HTMLVideoElement) return { width: picture.videoWidth, height: picture.videoHeight };
  if ('displayWidth' in picture) return { width: picture.displayWidth, height: picture.displayHeight };
  return picture;
}
