import type { SerialDevice } from '../events';
import type { Callback } from '../request/call';
import type { Server } from '../Server';
import type { AudioDevice, Camera, VideoExport } from '../video';

/** What can be exported. */
export type ExportInput = Camera | AudioDevice | SerialDevice;

export function videoExport(
  _server: Server,
  _callback: Callback<[VideoExport]> | undefined,
  _inputs: readonly ExportInput[],
  _format: number,
  _start: Date,
  _end: Date,
  _name: string,
): void {
  throw new Error('not built yet');
}
