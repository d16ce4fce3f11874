import { clamp } from 'es-toolkit';
import { publish, subscribe } from '../../core/bus';
import type { ExportChoice } from '../../core/records';
import { state } from '../../state/state';
import { isWithin } from '../isWithin';
import { ExportSession } from './ExportSession';
import { readExportChoice } from './exportChoice';
import { recordingName } from './recordingName';

/** Keeps which time is to be exported, and runs at most one export. */
export class VideoExportRun {
  #session: ExportSession | undefined;

  constructor() {
    subscribe('searchInputsSet', () => {
      this.#keep('start');
      this.#keep('end');
    });
    subscribe('setVideoExportStartTime', (time) => this.#mark('start', time));
    subscribe('setVideoExportEndTime', (time) => this.#mark('end', time));
    subscribe('startVideoExport', (format, choice = readExportChoice()) => this.#start(format, choice));
    subscribe('videoExportFetched', () => this.#session?.leaveFiles());
    subscribe('endVideoExport', () => this.#end());
    subscribe('logoutServer', (systemId) => this.#session?.server.id === systemId && this.#end());
  }

  /** Another search keeps a mark that lies within it. */
  #keep(edge: 'start' | 'end'): void {
    const { searched, exportMarks } = state;
    const time = exportMarks[edge];
    this.#mark(edge, searched && isWithin(time, searched) ? time : null);
  }

  /** An address or a script may mark what lies beyond the search, and means its edge. */
  #mark(edge: 'start' | 'end', time: Date | null): void {
    const { searched } = state;
    const mark = time && searched ? new Date(clamp(+time, +searched.start, +searched.end)) : null;
    publish(edge === 'start' ? 'videoExportStartTimeSet' : 'videoExportEndTimeSet', mark);
  }

  #start(format: string, choice: ExportChoice | undefined): void {
    this.#end();
    if (!choice) {
      publish('videoExportFailed');
      return;
    }
    const { server, inputs, start, end, clock } = choice;
    this.#session = new ExportSession(
      {
        server,
        inputs,
        format,
        start,
        end,
        name: recordingName(inputs.length === 1 ? inputs[0] : undefined, start, clock),
      },
      {
        onStarted: (videoExport) => publish('videoExportStarted', videoExport),
        onProgress: (percent, size) => publish('videoExportProgress', percent, size),
        onCompleted: (videoExport) => publish('videoExportComplete', videoExport),
        onFailed: (isTooLong) => {
          this.#session = undefined;
          publish('videoExportFailed', isTooLong);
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
