import { videoExportStatusTypes } from '../../../api-v2/head/states';
import type { Server } from '../../../api-v2/Server';
import type { RecordedInput } from '../../../api-v2/server/inputs';
import type { VideoExport } from '../../../api-v2/video/VideoExport';

/** Milliseconds from the reply to one question about an export to the next question. */
const STATUS_INTERVAL = 2000;

const { completed, failure } = videoExportStatusTypes;

type ExportRequest = {
  server: Server;
  inputs: readonly RecordedInput[];
  format: string;
  /** Instants. */
  start: Date;
  end: Date;
  name: string;
};

type ExportListener = {
  onStarted(videoExport: VideoExport): void;
  onProgress(percent: number, size: number): void;
  onCompleted(videoExport: VideoExport): void;
  onFailed(): void;
  /** The web service has answered that it is gone, or hasn't. */
  onEnded(): void;
};

/** The web service has yet to name an export that is `starting`. An `open` one may be finished. */
type Stage = { name: 'starting' } | { name: 'open'; videoExport: VideoExport } | { name: 'ended' };

/**
 * One export of a web service, from the request until somebody ends it or it fails. From then on only its end is told. One
 * that is ended before the web service has answered is ended there as soon as the answer names it.
 */
export class ExportSession {
  #stage: Stage = { name: 'starting' };
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #listener: ExportListener;

  constructor({ server, inputs, format, start, end, name }: ExportRequest, listener: ExportListener) {
    this.#listener = listener;
    const onAnswer = (_status: unknown, videoExport?: VideoExport) => this.#begin(videoExport);
    server.videoExport(onAnswer, inputs, format, start, end, name);
  }

  end(): void {
    const stage = this.#stage;
    this.#stage = { name: 'ended' };
    clearTimeout(this.#timer);
    if (stage.name === 'open') this.#endOnService(stage.videoExport);
  }

  #begin(videoExport: VideoExport | undefined): void {
    if (this.#stage.name === 'ended') {
      if (videoExport) this.#endOnService(videoExport);
    } else if (videoExport) {
      this.#stage = { name: 'open', videoExport };
      this.#listener.onStarted(videoExport);
      this.#askForStatus();
    } else this.#fail();
  }

  #askForStatus(): void {
    if (this.#stage.name !== 'open') return;
    const { videoExport } = this.#stage;
    videoExport.getStatus((_status, progress) => {
      if (this.#stage.name !== 'open') return;
      if (!progress || progress.status === failure) return this.#fail();
      this.#listener.onProgress(progress.percentComplete, progress.totalSize);
      if (progress.status === completed) this.#listener.onCompleted(videoExport);
      else this.#timer = setTimeout(() => this.#askForStatus(), STATUS_INTERVAL);
    });
  }

  #fail(): void {
    this.end();
    this.#listener.onFailed();
  }

  #endOnService(videoExport: VideoExport): void {
    videoExport.endExport(() => this.#listener.onEnded());
  }
}
