/*
 * Turns the messages of one socket into frames for a callback, until the task's signal aborts.
 * Errors from reading a frame or from the callback, and a socket that closes by itself, all end in
 * `task.fail`.
 */
import { FrameReader, type StreamFrame } from '../frameHead';
import { noteFirstWait } from '../network/capacity';
import { noteSocketFrame } from '../network/sockets';
import type { Task } from './Engine';

/** Opens the WebSocket of a task, and hands on every frame with its time. */
export function receiveFrames(task: Task, onFrame: (frame: StreamFrame, time: number) => void): void {
  const reader = new FrameReader();
  const isH264 = task.source.type === 'video/x-kzws-H264';
  const socket = new WebSocket(task.source.src);
  socket.binaryType = 'arraybuffer';
  let openedAt: number | undefined;
  socket.onopen = () => {
    openedAt = performance.now();
  };
  socket.onmessage = ({ data }: MessageEvent<ArrayBuffer | string>) => {
    if (typeof data === 'string') return;
    try {
      const frame = isH264 ? reader.readH264(data) : reader.readPlain(data);
      noteSocketFrame(task.source.src);
      // Noted once per socket, as `openedAt` is cleared with the first frame that can be read.
      if (openedAt !== undefined) noteFirstWait(task.source.src, performance.now() - openedAt);
      openedAt = undefined;
      const time = frame.time.getTime();
      // A time of 0 or NaN counts as undated, and the page's own clock stands in.
      if (!time) task.noteUndated();
      onFrame(frame, time || Date.now());
    } catch (error) {
      task.fail(error);
    }
  };
  socket.onerror = socket.onclose = () => task.fail();
  task.signal.addEventListener('abort', () => {
    // The handlers go first, else closing would itself report a failure.
    socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null;
    socket.close();
  });
}
