import { endingWith } from '../../timing/endingWith';
import type { Task } from '../Engine';
import { receiveFrames } from '../receiveFrames';
import { decodeH264, type FrameReceiver } from './decodeH264';

/** What refuses one video element refuses all: a phone that saves power, for as long as nobody touches the page. */
let areElementsRefused = false;

/** Live H.264 from a WebSocket. Where no video element may play, the browser's codecs decode it, if it has any. */
export function playH264(task: Task): void {
  const element = endingWith(task.signal);
  const onRefused = (error: DOMException) => {
    if (element.signal.aborted) return;
    if (!globalThis.VideoDecoder) return task.fail(error);
    noteRefusal();
    element.abort();
    decode = loadCodecs(task);
  };
  let decode: FrameReceiver = areElementsRefused
    ? loadCodecs(task)
    : decodeH264({ ...task, signal: element.signal }, onRefused);
  receiveFrames(task, (frame, time) => decode(frame, time));
}

/** A touch may allow them again, and whoever has left the page may have ended the mode: the next stream finds out. */
function noteRefusal(): void {
  areElementsRefused = true;
  const forget = () => {
    areElementsRefused = false;
  };
  for (const event of ['pointerup', 'visibilitychange'])
    document.addEventListener(event, forget, { once: true, capture: true });
}

/** Hardly any browser needs them. What comes before they are there waits for them. */
function loadCodecs(task: Task): FrameReceiver {
  const waiting: Parameters<FrameReceiver>[] = [];
  let decode: FrameReceiver = (...received) => waiting.push(received);
  import('./decodeWithCodecs')
    .then(({ decodeWithCodecs }) => {
      if (task.signal.aborted) return;
      decode = decodeWithCodecs(task);
      for (const received of waiting) decode(...received);
    })
    .catch(task.fail);
  return (...received) => decode(...received);
}
