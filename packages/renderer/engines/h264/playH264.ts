import type { Task } from '../Engine';
import { receiveFrames } from '../receiveFrames';
import { decodeH264 } from './decodeH264';

/** Live H.264 from a WebSocket. */
export function playH264(task: Task): void {
  receiveFrames(task, decodeH264(task));
}
