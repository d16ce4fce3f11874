import ApplicationActions from '../../../actions/ApplicationActions';
import { exportDataAsFile, fileNameDateTime } from '../../../libs/device/FileUtils';
import ApplicationStore from '../../../stores/ApplicationStore';

type FileKind = {
  /** The name begins with this, and ends with the extension. The time stands between them. */
  title: string;
  extension: string;
  mimeType: string;
  /** What goes with the file in an e-mail. */
  describe?: (time: Date) => string;
};

/** Hands a text to the user as a file. Fails while the share sheet is still open. */
export async function handOverFile(
  text: string,
  { title, extension, mimeType, describe }: FileKind,
): Promise<void> {
  if (ApplicationStore.isSharing()) throw new Error('Another file is still being shared.');
  const time = new Date();
  // iOS would share an empty file if there were a blank in the name.
  const name = `${title}-${fileNameDateTime(time)}.${extension}`.replace(/\s/g, '_');
  ApplicationActions.setSharingState(true); // the share sheet is no pause
  try {
    await exportDataAsFile(text, name, mimeType, describe && { message: describe(time) });
  } finally {
    ApplicationActions.setSharingState(false);
  }
}
