import { subscribe } from '../../core/bus';
import { state } from '../../state/state';
import { onFirstSearch } from '../onFirstSearch';

/** Exports a stretch of recordings. It begins its work with the first search. */
export class VideoExportController {
  constructor() {
    // The web service tells them once, at the start.
    subscribe('videoExportFormatsRetrieved', (formats) => {
      state.exportFormats = formats;
    });
    onFirstSearch(({ VideoExportRun }) => new VideoExportRun());
  }
}
