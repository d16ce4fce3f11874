import { clamp, sumBy } from 'es-toolkit';
import { videoExportStatusTypes } from '../www/scripts/api-v2/head/states';
import { readClip } from './clips/clipFiles';
import type { ClipName } from './clips/clips';

/** Whatever its name says, a file holds one of the MP4 clips. */
export type ExportFile = { name: string; clip: ClipName };

/** Milliseconds that an export waits for its turn, and after which it is dropped. */
const WAITING_TIME = 500;
const LIFETIME = 15 * 60_000;

/** So many times faster than they were recorded are recordings packed, but long enough to be watched at it. */
const PACE = 600;
const SHORTEST = 1500;
const LONGEST = 30_000;

/** Recordings on their way into files. It gets on by the clock. */
export class Export {
  readonly #startedAt = Date.now();

  /** @param recorded milliseconds of recordings, of all its inputs together; without any, it fails */
  constructor(
    readonly files: readonly ExportFile[],
    readonly recorded: number,
  ) {}

  get isExpired(): boolean {
    return Date.now() - this.#startedAt > LIFETIME;
  }

  /** A value of `videoExportStatusTypes`, percent and bytes. */
  progress(): { status: number; progress: number; size: number } {
    const { pending, exporting, completed, failure } = videoExportStatusTypes;
    const working = Date.now() - this.#startedAt - WAITING_TIME;
    if (working < 0) return { status: pending, progress: 0, size: 0 };
    if (this.recorded === 0) return { status: failure, progress: 0, size: 0 };
    const done = Math.min(1, working / clamp(this.recorded / PACE, SHORTEST, LONGEST));
    const size = sumBy(this.files, ({ clip }) => readClip(clip).length);
    return {
      status: done < 1 ? exporting : completed,
      progress: Math.floor(100 * done),
      size: Math.floor(size * done),
    };
  }
}
