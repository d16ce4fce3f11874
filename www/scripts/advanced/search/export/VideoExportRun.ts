import { publish, subscribe } from '../../core/bus';
import { _ } from '../../core/texts';
import { state } from '../../state/state';
import { ExportSession } from './ExportSession';
import { exportChoice, getExportInputs, getExportSpan } from './exportChoice';

/** Keeps which time is to be exported, and runs at most one export. */
export class VideoExportRun {
  #session: ExportSession | undefined;

  constructor() {
    subscribe('searchMetadataRetrieved', (_metadata, start, end) => {
      this.#end();
      exportChoice.span = { start, end };
      this.#mark('start', null);
      this.#mark('end', null);
    });
    subscribe('setVideoExportStartTime', (time) => this.#mark('start', time));
    subscribe('setVideoExportEndTime', (time) => this.#mark('end', time));
    subscribe('startVideoExport', (format) => this.#start(format));
    subscribe('endVideoExport', () => this.#end());
    subscribe('logoutServer', (systemId) => this.#session?.server.id === systemId && this.#end());
  }

  /** A mark on the edge of the search is none. */
  #mark(edge: 'start' | 'end', time: Date | null): void {
    const { marks, span } = exportChoice;
    marks[edge] = time && time.getTime() === span?.[edge].getTime() ? null : time;
    publish(edge === 'start' ? 'videoExportStartTimeSet' : 'videoExportEndTimeSet', marks[edge]);
  }

  #start(format: string): void {
    this.#end();
    const inputs = getExportInputs();
    const [first] = inputs;
    const span = getExportSpan();
    if (!first || !span) {
      publish('videoExportFailed');
      return;
    }
    const { searchClock } = state;
    this.#session = new ExportSession(
      {
        server: first.server,
        inputs,
        format,
        start: searchClock.instantOf(span.start),
        end: searchClock.instantOf(span.end),
        name: inputs.length === 1 ? first.name : _('Export'),
      },
      {
        onStarted: (videoExport) => publish('videoExportStarted', videoExport),
        onProgress: (percent, size) => publish('videoExportProgress', percent, size),
        onCompleted: (videoExport) => publish('videoExportComplete', videoExport),
        onFailed: () => {
          this.#session = undefined;
          publish('videoExportFailed');
        },
        onEnded: () => {
          if (!this.#session) publish('videoExportEnded'); // or the next one would be taken for ended
        },
      },
    );
  }

  #end(): void {
    this.#session?.end();
    this.#session = undefined;
  }
}
