import { videoExportStatusTypes } from '../head/states';
import type { VideoExport } from './VideoExport';

/** How far an export has come. */
export class VideoExportStatus {
  /** @param totalSize the bytes of all its files so far */
  constructor(
    readonly videoExport: VideoExport | null = null,
    readonly status: number = videoExportStatusTypes.notStarted,
    readonly percentComplete = 0,
    readonly totalSize = 0,
  ) {}
}
