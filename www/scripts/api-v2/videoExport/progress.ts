import { urls } from '../head/urls';
import { ask, type Callback, call, confirmed, readConfirmation } from '../request/call';
import { GENERAL_ERROR } from '../request/errorText';
import { withFields } from '../request/mediaAddress';
import { numberOf } from '../request/reading';
import { checkerOf } from '../server/session';
import type { VideoExport } from '../video';
import { VideoExportStatus } from '../video/VideoExportStatus';

const options = { refusalText: GENERAL_ERROR };

export function getExportStatus(videoExport: VideoExport, callback: Callback<[VideoExportStatus]>): void {
  const { id, server } = videoExport;
  const request = { path: urls.videoexport, data: { export: id }, checkService: checkerOf(server) };
  const read = confirmed(({ status, progress, size }): [VideoExportStatus] => [
    new VideoExportStatus(videoExport, numberOf(status), numberOf(progress), numberOf(size)),
  ]);
  ask(server.service, request, callback, read, options);
}

export function getDownloadAddress({ server, id, filenames }: VideoExport, file: number): string {
  if (filenames[file] === undefined) throw new Error('File index is not generated for this export.');
  return withFields(server.service.url() + urls.videoexport, { export: id, action: 'download', file }, '&');
}

export function endExport({ server, id }: VideoExport, callback?: Callback): void {
  const request = { path: urls.videoexport, data: { export: id, action: 'finish' }, outlivesPage: true };
  call(server.service, request, callback, readConfirmation, options);
}
