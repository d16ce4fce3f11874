import { clamp } from 'es-toolkit';
import { publish, subscribe } from '../../core/bus';
import type { ExportChoice, ExportMarks } from '../../core/records';
import { state } from '../../state/state';
import { isWithin } from '../isWithin';
import { ExportSession } from './ExportSession';
import { readExportChoice } from './exportChoice';
import { recordingName } from './recordingName';

/** Keeps which time is to be exported, and runs at most one export. */
export class VideoExportRun {
  #session: ExportSession | undefined;
  /** What was marked last, also where the present search doesn't have it. */
  #chosen: ExportMarks = { start: null, end: null };

  constructor() {
    subscribe('searchInputsSet', () => {
      if (!state.searched) this.#chosen = { start: null, end: null };
      this.#keep('start');
      this.#keep('end');
    });
    subscribe('setVideoExportStartTime', (time) => this.#choose('start', time));
    subscribe('setVideoExportEndTime', (time) => this.#choose('end', time));
    subscribe('startVideoExport', (format, choice = readExportChoice()) => this.#start(format, choice));
    subscribe('videoExportFetched', () => this.#session?.leaveFiles());
    subscribe('endVideoExport', () => this.#end());
    subscribe('logoutServer', (systemId) => this.#session?.server.id === systemId && this.#end());
  }

  /** A mark that nobody sees doesn't belong with a new one. */
  #choose(edge: 'start' | 'end', time: Date | null): void {
    this.#mark(edge, time);
    this.#chosen = state.exportMarks;
  }

  /** Another search has a mark that lies within it. */
  #keep(edge: 'start' | 'end'): void {
    const { searched } = state;
    const time = this.#chosen[edge];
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
