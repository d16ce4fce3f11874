import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { Camera } from '../video';
export function getCameras(
  _server: Server,
  _callback: Callback<[Camera[], Server]>,
  _showAll: boolean,
): void {
  throw new Error('not built yet');
}
