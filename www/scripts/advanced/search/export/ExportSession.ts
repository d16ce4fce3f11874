import { videoExportStatusTypes } from '../../../api-v2/head/states';
import { ResponseStatus } from '../../../api-v2/ResponseStatus';
import { isRefusal } from '../../../api-v2/request/answers';
import type { Callback } from '../../../api-v2/request/call';
import type { Server } from '../../../api-v2/Server';
import type { RecordedInput } from '../../../api-v2/server/inputs';
import type { VideoExport } from '../../../api-v2/video/VideoExport';
import { RecordingSession } from '../RecordingSession';

/** Milliseconds from the reply to one question about an export to the next question. */
const STATUS_INTERVAL = 2000;
/** Milliseconds after which a web service drops an export, however far that or the download of its files has come. */
export const LIFETIME = 15 * 60_000;
/** The same within which one is heard of that is still being made: hidden pages ask once a minute. */
const LONGEST_SILENCE = 2 * 60_000;
/** So many refusals in a row end an export. A single one may come from whatever stands before the web service. */
const MOST_REFUSALS = 2;

const { completed, failure } = videoExportStatusTypes;

type ExportRequest = {
  server: Server;
  inputs: readonly RecordedInput[];
  format: string;
  start: Date;
  end: Date;
  name: string;
};

type ExportListener = {
  onStarted(videoExport: VideoExport): void;
  onProgress(percent: number, size: number): void;
  onCompleted(videoExport: VideoExport): void;
  /**
   * The web service has given it up, or has no files of it any more.
   * @param isTooLong whether that was a matter of time, so that the same would fail again
   */
  onFailed(isTooLong: boolean): void;
  /** The web service has answered that it is gone, or hasn't, or keeps it for now. */
  onEnded(): void;
};

type OpenExport = { readonly videoExport: VideoExport; logout(callback: Callback): void };

/** One export of a web service, from the request until somebody ends it or it fails. From then on only its end is told. */
export class ExportSession {
  readonly #session: RecordingSession<OpenExport>;
  readonly #listener: ExportListener;
  readonly #startedAt = performance.now();
  /** When the web service last had it. One that is lost after a long silence may have been ready in time. */
  #lastHeardAt = this.#startedAt;
  #isOver = false;
  #isFetched = false;
  #refusals = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor({ server, inputs, format, start, end, name }: ExportRequest, listener: ExportListener) {
    this.#listener = listener;
    const endOnService = (videoExport: VideoExport, callback: Callback) => {
      const onAnswer = (status: ResponseStatus) => {
        callback(status);
        listener.onEnded();
      };
      if (this.#isFetched) queueMicrotask(() => onAnswer(new ResponseStatus(true)));
      else videoExport.endExport(onAnswer);
    };
    this.#session = new RecordingSession<OpenExport>(
      server,
      inputs,
      (callback, present) => {
        const onAnswer = (status: ResponseStatus, videoExport?: VideoExport) =>
          callback(
            status,
            videoExport ? { videoExport, logout: (done) => endOnService(videoExport, done) } : null,
          );
        server.videoExport(onAnswer, present, format, start, end, name);
      },
      (_status, opened) => (opened ? this.#begin(opened.videoExport) : this.#fail()),
    );
  }

  get server(): Server {
    return this.#session.server;
  }

  /** Leaves the files to the web service, which drops them by itself: the browser may need them for longer than this page lasts. */
  leaveFiles(): void {
    this.#isFetched = true;
  }

  end(): void {
    this.#isOver = true;
    clearTimeout(this.#timer);
    void this.#session.end();
  }

  #begin(videoExport: VideoExport): void {
    this.#listener.onStarted(videoExport);
    this.#askForStatus(videoExport);
  }

  /** Asks on when it is complete, too: the web service drops the files after a while, and with each restart. */
  #askForStatus(videoExport: VideoExport, wasComplete = false): void {
    if (this.#isOver) return;
    videoExport.getStatus((answer, progress) => {
      if (this.#isOver) return;
      this.#refusals = isRefusal(answer) ? this.#refusals + 1 : 0;
      if (this.#refusals >= MOST_REFUSALS || progress?.status === failure) {
        this.#fail();
        return;
      }
      if (progress) this.#lastHeardAt = performance.now();
      const isComplete = wasComplete || progress?.status === completed;
      if (progress && !wasComplete) {
        this.#listener.onProgress(progress.percentComplete, progress.totalSize);
        if (isComplete) this.#listener.onCompleted(videoExport);
      }
      this.#timer = setTimeout(() => this.#askForStatus(videoExport, isComplete), STATUS_INTERVAL);
    });
  }

  #fail(): void {
    this.end();
    this.#listener.onFailed(this.#lastHeardAt - this.#startedAt >= LIFETIME - LONGEST_SILENCE);
  }
}
