import type { Frame } from '@brinmoor/renderer';

/** The media type of every picture that is saved or shared. */
export const FRAME_MIME_TYPE = 'image/png';

/** A picture as a file. It is taken at once, since what a player has handed over goes on showing its video. */
export async function frameToBlob(frame: Frame): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = frame.width;
  canvas.height = frame.height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no memory left to draw on.');
  frame.drawOn(context);
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, FRAME_MIME_TYPE));
  if (!picture?.size) throw new Error('The picture could not be encoded.');
  return picture;
}
