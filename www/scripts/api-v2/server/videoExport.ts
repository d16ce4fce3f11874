import { SerialDevice } from '../events';
import { urls } from '../head/urls';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import { Date2IETF } from '../util/dates';
import { AudioDevice, Camera, VideoExport } from '../video';
import { withItems } from './itemQuery';

/** What can be exported. */
export type ExportInput = Camera | AudioDevice | SerialDevice;

type ExportReply = { export_id?: string; filenames?: string[] };

export function videoExport(
  server: Server,
  callback: Callback<[VideoExport]> | undefined,
  inputs: readonly ExportInput[],
  format: string,
  start: Date,
  end: Date,
  name: string,
): void {
  const path = withItems(urls.videoexport, inputs, {
    camera: Camera,
    audio: AudioDevice,
    serial: SerialDevice,
  });
  const data = { s: server.sessionId, start: Date2IETF(start), end: Date2IETF(end), name, format };
  const read = ({ export_id, filenames }: ExportReply): [VideoExport] => {
    if (!export_id) throw new TypeError('an id was expected'); // without it nobody could fetch the files
    return [new VideoExport(server, export_id, inputs, format, start, end, listOf(filenames))];
  };
  call(server.service, { path, data }, callback, read);
}
