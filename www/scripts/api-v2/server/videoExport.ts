import { SerialDevice } from '../events';
import { urls } from '../head/urls';
import type { ItemId } from '../ItemId';
import { type Callback, call, listOf } from '../request/call';
import type { Server } from '../Server';
import { Date2IETF } from '../util/dates';
import { AudioDevice, Camera, VideoExport } from '../video';
import type { RecordedInput } from './inputs';
import { withItems } from './itemQuery';

type ExportReply = { export_id?: ItemId; filenames?: string[] };

export function videoExport(
  server: Server,
  callback: Callback<[VideoExport]> | undefined,
  inputs: readonly RecordedInput[],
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
    const id = `${export_id ?? ''}`;
    if (!id) throw new TypeError('an id was expected'); // without it nobody could fetch the files
    return [new VideoExport(server, id, inputs, format, start, end, listOf(filenames))];
  };
  call(server.service, { path, data }, callback, read);
}
