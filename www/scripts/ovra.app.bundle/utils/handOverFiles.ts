import type { Clock } from '@brinmoor/recordings';
import ApplicationActions from '../actions/ApplicationActions';
import { exportFiles, fileNameDateTime, fileNameOf } from '../libs/device/FileUtils';
import ApplicationStore from '../stores/ApplicationStore';
import { askForTap } from './askForTap';

export type HandedFile = {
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

/** Hands files to the user, all at once. Fails while others are on their way to them. */
export async function handOverFiles(
  files: readonly HandedFile[] | Promise<readonly HandedFile[]>,
): Promise<void> {
  if (ApplicationStore.isSharing()) throw new Error('Another file is still being shared.');
  ApplicationActions.setSharingState(true); // the share sheet is no pause
  try {
    const handed = await files;
    const message = handed.flatMap((file) => file.message ?? []).join('\n\n');
    await exportFiles(handed.map(toFile), message ? { message } : undefined, askForTap);
  } finally {
    ApplicationActions.setSharingState(false);
  }
}

function toFile({ content, title, time, clock, extension, mimeType }: HandedFile): File {
  const name = fileNameOf(title, `-${fileNameDateTime(time, clock)}.${extension}`);
  return new File([content], name, { type: mimeType });
}
