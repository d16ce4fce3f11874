import { clamp, sumBy } from 'es-toolkit';
import { videoExportStatusTypes } from '../../www/scripts/api-v2/head/states';

/** It is written anew for each download, while that is under way. */
export type ExportFile = {
  readonly name: string;
  /** In bytes. That of a video is known to about one in a hundred before it is written. */
  readonly size: number;
  readonly write: () => AsyncIterable<Uint8Array>;
};

/** Milliseconds that an export waits for its turn, and after which it is dropped. */
const WAITING_TIME = 500;
const LIFETIME = 15 * 60_000;

/** So many times faster than they were recorded are recordings packed, but long enough to be watched at it. */
const PACE = 600;
const SHORTEST = 1500;
const LONGEST = 30_000;

/** So many times faster does a real web service pack them, however long that takes. */
const REAL_PACE = 10;

/** Neither a ZIP file of the usual kind nor what it is copied to holds more bytes. */
const LARGEST = 4 * 2 ** 30;

/** Recordings on their way into files. It gets on by the clock. */
export class Export {
  /** The part of it, from 0 to 1, at which it fails. */
  failsAt: number | undefined;
  /** Whether it takes as long as a real one. */
  isSlow = false;
  readonly #startedAt = Date.now();
  readonly #size: number;
  readonly #downloads = new AbortController();

  /** @param recorded milliseconds of recordings, of all its inputs together; without any, it fails */
  constructor(
    readonly files: readonly ExportFile[],
    readonly recorded: number,
  ) {
    this.#size = sumBy(files, ({ size }) => size);
  }

  /** Cuts the downloads that are under way. */
  end(): void {
    this.#downloads.abort();
  }

  get whenEnded(): AbortSignal {
    return this.#downloads.signal;
  }

  get isExpired(): boolean {
    return Date.now() - this.#startedAt > LIFETIME;
  }

  /** A value of `videoExportStatusTypes`, percent and bytes. */
  progress(): { status: number; progress: number; size: number } {
    const { pending, exporting, completed, failure } = videoExportStatusTypes;
    const working = Date.now() - this.#startedAt - WAITING_TIME;
    if (working < 0) return { status: pending, progress: 0, size: 0 };
    if (this.recorded === 0) return { status: failure, progress: 0, size: 0 };
    const possible = Math.min(this.failsAt ?? Number.POSITIVE_INFINITY, LARGEST / this.#size);
    const done = Math.min(1, possible, working / this.#packingTime);
    const status = done === possible ? failure : done < 1 ? exporting : completed;
    return { status, progress: Math.floor(100 * done), size: Math.floor(this.#size * done) };
  }

  get #packingTime(): number {
    return this.isSlow ? this.recorded / REAL_PACE : clamp(this.recorded / PACE, SHORTEST, LONGEST);
  }
}
