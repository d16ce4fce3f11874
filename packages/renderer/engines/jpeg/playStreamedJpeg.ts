import { Delay } from '../Delay';
import type { Task } from '../Engine';
import { receiveFrames } from '../receiveFrames';
import { JpegViewer } from './JpegViewer';

/** Live JPEG that the web service sends over a WebSocket. */
export function playStreamedJpeg(task: Task): void {
  const viewer = new JpegViewer(task);
  const delay = new Delay();
  receiveFrames(task, ({ data }, time) => {
    const now = performance.now();
    delay.note(time, now);
    if (delay.isTooLong(time, now)) return; // a busy page passes over what has queued up, and is back in the present
    if (isWholeJpeg(data)) viewer.show(new Blob([data], { type: 'image/jpeg' }), time);
    else viewer.skip();
  });
}

const MARKER = 0xff;
const START_OF_IMAGE = 0xd8;
const END_OF_IMAGE = 0xd9;

/** Rubbish must not push a good frame aside, and some browsers would draw half a picture. Padding may follow the end. */
function isWholeJpeg(data: Uint8Array): boolean {
  if (data[0] !== MARKER || data[1] !== START_OF_IMAGE) return false;
  return data.findLastIndex((byte, at) => byte === END_OF_IMAGE && data[at - 1] === MARKER) !== -1;
}
