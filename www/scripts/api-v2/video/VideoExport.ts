import type { SerialDevice } from '../events/SerialDevice';
import { videoExportFormatTypes } from '../head/mediaTypes';
import type { Server } from '../Server';
import type { AudioDevice } from './AudioDevice';
import { Camera } from './Camera';

/** An export that was started: a stretch of recordings, packed into files to download. */
export class VideoExport {
  /** The cameras among the inputs, for older callers. */
  readonly cameras: readonly Camera[];

  constructor(
    readonly server: Server,
    readonly id = '',
    readonly inputs: readonly (Camera | AudioDevice | SerialDevice)[] = [],
    readonly format: string = videoExportFormatTypes.ps,
    readonly start: Date | null = null,
    readonly end: Date | null = null,
    readonly filenames: readonly string[] = [],
  ) {
    this.cameras = inputs.filter((input) => input instanceof Camera);
  }
}
