import { videoExportFormatTypes } from '../../api-v2/head/mediaTypes';
import { subscribe } from '../core/bus';

/** What the web service has listed. It listens from the start, since an address can be late. */
export class ServiceLists {
  #exportFormats: readonly string[] = [];

  constructor() {
    subscribe('videoExportFormatsRetrieved', (formats) => {
      this.#exportFormats = formats;
    });
  }

  /** The export dialog offers all formats of the web service but the raw one. */
  offersFormat = (format: string): boolean =>
    format !== videoExportFormatTypes.ps && this.#exportFormats.includes(format);
}
