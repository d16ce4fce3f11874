import { PATIENCE } from '../../tuning';
import type { Task } from '../Engine';
import { isFrame } from './readJpeg';

type Frame = { jpeg: Blob; time: number };

/** What a viewer needs of a task, so that others than engines can have one. */
export type JpegTask = Pick<Task, 'signal' | 'speed' | 'showNothing' | 'skip' | 'fail'> & {
  show(picture: ImageBitmap, time: number): void;
};

/** Decodes the JPEG frames of a task and shows them. The newest one wins: no frame ever waits behind another. */
export class JpegViewer {
  readonly #task: JpegTask;
  #waiting: Frame | undefined;
  #decoding: { isWanted: boolean } | undefined;
  #decoded: { bitmap: ImageBitmap; time: number } | undefined;
  /** Is pending from a drawing until the screen has shown it. */
  #animationFrame: number | undefined;
  #unreadable = 0;

  constructor(task: JpegTask) {
    this.#task = task;
    task.signal.addEventListener('abort', () => {
      this.#dropAll();
      if (this.#animationFrame !== undefined) cancelAnimationFrame(this.#animationFrame);
    });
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
    if (!this.#decoding) this.#decodeWaiting().catch(this.#task.fail);
  }

  /** Passes over something that is no picture. */
  skip(): void {
    this.#unreadable += 1;
    this.#task.skip();
    if (this.#task.speed === 0 || this.#unreadable >= PATIENCE.unreadableFrames) this.#task.fail();
  }

  async #decodeWaiting(): Promise<void> {
    while (this.#waiting) {
      const { jpeg, time } = this.#waiting;
      this.#waiting = undefined;
      this.#decoding = { isWanted: true };
      const bitmap = await createImageBitmap(jpeg).catch(() => undefined);
      if (!this.#decoding.isWanted) bitmap?.close();
      else if (!bitmap) this.skip();
      else if (isFrame(bitmap)) this.#present(bitmap, time);
      else {
        bitmap.close();
        this.show(undefined, time);
      }
    }
    this.#decoding = undefined;
  }

  /** Only a second picture within one animation frame waits: holding decoded ones costs more than drawing them. */
  #present(bitmap: ImageBitmap, time: number): void {
    this.#unreadable = 0;
    this.#dropDecoded();
    this.#decoded = { bitmap, time };
    if (this.#animationFrame === undefined) this.#draw();
  }

  #draw(): void {
    this.#animationFrame = undefined;
    if (!this.#decoded) return;
    this.#animationFrame = requestAnimationFrame(() => this.#draw());
    this.#task.show(this.#decoded.bitmap, this.#decoded.time);
    this.#dropDecoded();
  }

  #dropDecoded(): void {
    this.#decoded?.bitmap.close();
    this.#decoded = undefined;
  }

  #dropAll(): void {
    this.#waiting = undefined;
    if (this.#decoding) this.#decoding.isWanted = false;
    this.#dropDecoded();
  }
}
