import type { Task } from '../Engine';
import { join, type Segment } from './mp4';
import type { Remuxed } from './Remuxer';

declare global {
  /** All that newer iPhones have. */
  var ManagedMediaSource: typeof MediaSource | undefined;
}

const findMediaSource = (): typeof MediaSource | undefined =>
  globalThis.MediaSource ?? globalThis.ManagedMediaSource;

export const hasMediaSource = (): boolean => findMediaSource() !== undefined;

/** Media goes in with all that has come to wait behind it: a busy page may have only a few turns in a second. */
type Change = (() => void) | { media: Segment };

type BufferTask = Pick<Task, 'signal' | 'fail'>;

/** The media source of a video element. It takes one change at a time; here they wait their turn. */
export class MediaBuffer {
  readonly #task: BufferTask;
  readonly #source: MediaSource;
  readonly #changes: Change[] = [
    // Else Safari takes a buffer that has run dry for the end, and begins anew.
    () => {
      this.#source.duration = Infinity;
    },
  ];
  #buffer: SourceBuffer | undefined;
  #holding: number | undefined;

  constructor(video: HTMLVideoElement, task: BufferTask) {
    const { signal } = task;
    this.#task = task;
    this.#source = new (findMediaSource() ?? MediaSource)();
    this.#source.addEventListener('sourceopen', () => this.#work(), { signal });
    const address = URL.createObjectURL(this.#source);
    signal.addEventListener('abort', () => {
      clearTimeout(this.#holding);
      URL.revokeObjectURL(address);
    });
    video.src = address;
  }

  append({ init, media }: Remuxed): void {
    if (init) {
      this.#changes.push(() => this.#setType(init.mediaType));
      this.#changes.push(() => this.#buffer?.appendBuffer(init.segment));
    }
    const last = this.#changes.at(-1);
    if (typeof last === 'object') last.media = join([last.media, media]);
    else this.#changes.push({ media });
    this.#work();
  }

  /** The position, in milliseconds, must be that of an IDR frame: whatever depends on a removed frame goes with it. */
  removeBefore(position: number): void {
    this.afterwards(() => this.#buffer?.remove(0, (position - 1) / 1000));
  }

  /** Lets all further changes wait for some milliseconds, unless they do already. */
  holdBack(time: number): void {
    this.#holding ??= window.setTimeout(() => {
      this.#holding = undefined;
      this.#work();
    }, time);
  }

  /** Does something once all that was asked before is done. */
  afterwards(change: () => void): void {
    this.#changes.push(change);
    this.#work();
  }

  /** Throws when the browser has no decoder for the type. */
  #setType(mediaType: string): void {
    if (this.#buffer) {
      this.#buffer.changeType?.(mediaType); // WebKitGTK has none, and takes another profile without it
      return;
    }
    this.#buffer = this.#source.addSourceBuffer(mediaType);
    this.#buffer.addEventListener('updateend', () => this.#work(), { signal: this.#task.signal });
  }

  #work(): void {
    if (this.#holding !== undefined) return;
    try {
      while (this.#changes.length > 0 && this.#source.readyState === 'open' && !this.#buffer?.updating) {
        const change = this.#changes.shift();
        if (typeof change === 'object') this.#buffer?.appendBuffer(change.media);
        else change?.();
      }
    } catch (error) {
      this.#task.fail(error);
    }
  }
}
