import { videoExportFormatTypes } from '../head/mediaTypes';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import { type RecordedInput, splitInputs } from '../server/inputs';
import { endExport, getDownloadAddress, getExportStatus } from '../videoExport/progress';
import type { Camera } from './Camera';
import type { VideoExportStatus } from './VideoExportStatus';

/** An export that was started: a stretch of recordings, packed into files to download. */
export class VideoExport {
  /** The cameras among the inputs, for older callers. */
  readonly cameras: readonly Camera[];

  constructor(
    readonly server: Server,
    readonly id = '',
    readonly inputs: readonly RecordedInput[] = [],
    readonly format: string = videoExportFormatTypes.ps,
    readonly start: Date | null = null,
    readonly end: Date | null = null,
    readonly filenames: readonly string[] = [],
  ) {
    this.cameras = splitInputs(inputs).cameras;
  }

  /** How far it has come. Its files can be fetched once it is completed. */
  getStatus(callback: Callback<[progress: VideoExportStatus]>): void {
    getExportStatus(this, callback);
  }

  /** The address of one of `filenames`. Throws for an index that has none. */
  getDownloadUri(fileIndex: number): string {
    return getDownloadAddress(this, fileIndex);
  }

  /** Stops the export and removes its files. The web service does so by itself after 15 minutes. */
  endExport(callback?: Callback): void {
    endExport(this, callback);
  }
}
