import { PATIENCE } from '../../tuning';
import type { Task } from '../Engine';

type Frame = { jpeg: Blob; time: number };

/** Decodes the JPEG frames of a task and shows them. The newest one wins: no frame ever waits behind another. */
export class JpegViewer {
  readonly #task: Task;
  #decoding: Frame | undefined;
  #waiting: Frame | undefined;
  #decoded: { bitmap: ImageBitmap; animationFrame: number } | undefined;
  #isDecoding = false;
  #hasShown = false;
  #unreadable = 0;

  constructor(task: Task) {
    this.#task = task;
    task.signal.addEventListener('abort', () => this.#dropAll());
  }

  /** Without a JPEG, nothing is recorded at that time. */
  show(jpeg: Blob | undefined, time: number): void {
    if (this.#task.signal.aborted) return;
    if (!jpeg) {
      this.#dropAll();
      this.#task.showNothing();
      return;
    }
    this.#waiting = { jpeg, time };
    if (!this.#isDecoding) this.#decodeWaiting().catch(this.#task.fail);
  }

  /** Passes over something that is no picture. */
  skip(): void {
    this.#unreadable += 1;
    if (this.#task.speed === 0 || this.#unreadable >= PATIENCE.unreadableFrames) this.#task.fail();
  }

  async #decodeWaiting(): Promise<void> {
    this.#isDecoding = true;
    while (this.#waiting) {
      const frame = this.#waiting;
      this.#decoding = frame;
      this.#waiting = undefined;
      const bitmap = await createImageBitmap(frame.jpeg).catch(() => undefined);
      if (this.#decoding !== frame) bitmap?.close();
      else if (bitmap) this.#present(bitmap, frame.time);
      else this.skip();
    }
    this.#decoding = undefined;
    this.#isDecoding = false;
  }

  #present(bitmap: ImageBitmap, time: number): void {
    this.#unreadable = 0;
    this.#dropDecoded();
    const draw = () => {
      this.#task.show(bitmap, time);
      this.#dropDecoded();
    };
    this.#decoded = { bitmap, animationFrame: requestAnimationFrame(draw) };
    // Someone is waiting for the first one, and no other can be drawn over it before the screen is.
    if (!this.#hasShown) draw();
    this.#hasShown = true;
  }

  #dropDecoded(): void {
    if (!this.#decoded) return;
    cancelAnimationFrame(this.#decoded.animationFrame);
    this.#decoded.bitmap.close();
    this.#decoded = undefined;
  }

  #dropAll(): void {
    this.#decoding = this.#waiting = undefined;
    this.#dropDecoded();
  }
}
