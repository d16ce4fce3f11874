import type { Clock } from '@brinmoor/recordings';
import ApplicationActions from '../actions/ApplicationActions';
import { exportDataAsFile, fileNameDateTime, fileNameOf } from '../libs/device/FileUtils';
import ApplicationStore from '../stores/ApplicationStore';

type HandedFile = {
  content: BlobPart;
  /** The name begins with this, and ends with the extension. The time stands between them. */
  title: string;
  time: Date;
  /** By which the name tells the time; that of this device unless told otherwise. */
  clock?: Clock;
  extension: string;
  mimeType: string;
  /** What goes with the file in an e-mail. */
  message?: string;
};

/** Hands a file to the user. Fails while another one is on its way to them. */
export async function handOverFile(file: HandedFile | Promise<HandedFile>): Promise<void> {
  if (ApplicationStore.isSharing()) throw new Error('Another file is still being shared.');
  ApplicationActions.setSharingState(true); // the share sheet is no pause
  try {
    const { content, title, time, clock, extension, mimeType, message } = await file;
    const name = fileNameOf(title, `-${fileNameDateTime(time, clock)}.${extension}`);
    await exportDataAsFile(content, name, mimeType, message ? { message } : undefined);
  } finally {
    ApplicationActions.setSharingState(false);
  }
}
