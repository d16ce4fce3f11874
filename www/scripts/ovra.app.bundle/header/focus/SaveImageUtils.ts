import type { Frame } from '@brinmoor/renderer';
import { frameRenderDimensions } from '../../libs/video/VideoUtils';

/** The media type of every picture that is saved or shared. */
export const FRAME_MIME_TYPE = 'image/png';

/** The picture as it is at this moment: what a player has handed over goes on showing its video. */
export function copyFrame(frame: Omit<Frame, 'moveTo'>): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = frame.width;
  canvas.height = frame.height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no memory left to draw on.');
  frame.drawOn(context);
  return canvas;
}

/** The same for a picture that was loaded for that, and is closed. Half its lines make a whole one. */
export function takeStill(still: ImageBitmap): HTMLCanvasElement {
  try {
    return copyFrame({
      ...frameRenderDimensions(still),
      drawOn: (context) => context.drawImage(still, 0, 0, context.canvas.width, context.canvas.height),
    });
  } finally {
    still.close();
  }
}

export async function toPng(canvas: HTMLCanvasElement): Promise<Blob> {
  const picture = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, FRAME_MIME_TYPE));
  if (!picture?.size) throw new Error('The picture could not be encoded.');
  return picture;
}
