import { FrameReader } from '@brinmoor/renderer/frameHead';
import { cameraFormats } from '../head/mediaTypes';

/** One frame of live video. */
export class VideoFrame {
  /**
   * @param time invalid where the frame's head can't be read
   * @param flags 32 bits, as the web service sent them
   * @param isIframe whether the frame can be decoded by itself
   */
  constructor(
    readonly time: Date,
    readonly flags: number,
    readonly isIframe: boolean,
    readonly data: Uint8Array<ArrayBuffer>,
  ) {}
}

/** Live video of one camera over a WebSocket: every message is one frame. Can be started again after a stop. */
export class VideoStream {
  readonly #reader = new FrameReader();
  #close: (() => void) | undefined;

  constructor(
    readonly url: string,
    readonly format: string,
  ) {}

  /**
   * Does nothing until an earlier start has been stopped, even if its connection is long gone.
   * @param onError may be called twice for one break, for the error and for the close: call `stop` in the first
   */
  start(onFrame: (frame: VideoFrame) => void, onError: () => void): void {
    if (this.#close) return;
    const socket = new WebSocket(this.url);
    socket.binaryType = 'arraybuffer';
    socket.onmessage = ({ data }: MessageEvent<ArrayBuffer>) => onFrame(this.#read(data));
    socket.onerror = socket.onclose = () => onError();
    this.#close = () => {
      socket.onmessage = socket.onerror = socket.onclose = null; // closing on purpose is no error
      socket.close();
    };
  }

  stop(): void {
    this.#close?.();
    this.#close = undefined;
  }

  #read(message: ArrayBuffer): VideoFrame {
    const { time, flags, isIframe, data } =
      this.format === cameraFormats.h264 ? this.#reader.readH264(message) : this.#reader.readPlain(message);
    return new VideoFrame(time, flags, isIframe, data);
  }
}
