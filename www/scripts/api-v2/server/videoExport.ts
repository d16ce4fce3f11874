import { SerialDevice } from '../events';
import { urls } from '../head/urls';
import { type Callback, call } from '../request/call';
import { idOf, listOf, needed, type Sent, textOf } from '../request/reading';
import type { Server } from '../Server';
import { Date2IETF } from '../util/dates';
import { AudioDevice, Camera, VideoExport } from '../video';
import type { RecordedInput } from './inputs';
import { withItems } from './itemQuery';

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
  const read = (reply: Sent): [VideoExport] => {
    const id = `${needed(idOf)(reply.export_id, 'export_id')}`;
    // Files are fetched by their place in this list, so one without a name keeps its own.
    const filenames = listOf((sent) => textOf(sent) ?? '')(reply.filenames, 'filenames');
    return [new VideoExport(server, id, inputs, format, start, end, filenames)];
  };
  const reach = server.keepInReach();
  const close = ({ export_id }: Sent) => {
    const id = textOf(export_id);
    if (id) new VideoExport(reach(), id).endExport();
  };
  call(server.service, { path, data, rank: 'urgent', takesLong: true }, callback, read, { close });
}
