import { StreamFailure } from '../../network/StreamFailure';

const NO_CONTENT = 204;

/** In bytes. A picture of one pixel is smaller, whatever else its file says. */
const SMALLEST_FRAME = 4096;

/** A picture of one pixel is how some web services say that there is none. */
export const isFrame = ({ width, height }: { width: number; height: number }): boolean =>
  width > 1 && height > 1;

/**
 * The file with which a web service has answered, to be saved, shared or drawn later. None where there is no picture. Rejects what
 * is something else, such as the log-in page of a hotel's network.
 */
export async function readJpeg(response: Response): Promise<Blob | undefined> {
  const file = await readFile(response);
  if (!file) return undefined;
  if (!file.type.startsWith('image/')) throw new StreamFailure('retrievalError');
  if (file.size >= SMALLEST_FRAME) return file; // nobody has to decode it for that
  const picture = await createImageBitmap(file).catch(() => undefined);
  const isNone = picture !== undefined && !isFrame(picture);
  picture?.close();
  return isNone ? undefined : file;
}

/** The same, decoded; whoever gets it closes it. Rejects what can't be drawn. */
export async function readPicture(response: Response): Promise<ImageBitmap | undefined> {
  const file = await readFile(response);
  const picture = file && (await createImageBitmap(file));
  if (!picture || isFrame(picture)) return picture;
  picture.close();
  return undefined;
}

async function readFile(response: Response): Promise<Blob | undefined> {
  const file = response.status === NO_CONTENT ? undefined : await response.blob();
  return file?.size ? file : undefined;
}
