import type { Frame } from '@brinmoor/renderer';
import { frameRenderDimensions } from '../../libs/video/VideoUtils';

/** The media type of every picture that is saved or shared. */
export const FRAME_MIME_TYPE = 'image/png';

/** The pixels of a canvas on which every device can draw. */
const SAFE_PIXELS = 4096 * 4096;

/**
 * The picture as it is at this moment: what a player has handed over goes on showing its video. One that is too large for the
 * device is made smaller.
 */
export function copyFrame(frame: Omit<Frame, 'moveTo'>): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = frame.width;
  canvas.height = frame.height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no memory left to draw on.');
  if (!takesDrawings(context)) {
    const scale = Math.min(1, Math.sqrt(SAFE_PIXELS / (frame.width * frame.height)));
    canvas.width = Math.floor(frame.width * scale);
    canvas.height = Math.floor(frame.height * scale);
  }
  frame.drawOn(context);
  return canvas;
}

/** A canvas beyond the limit of its device stays empty, without an error. Phones have the lowest limits, and none tells its own. */
function takesDrawings(context: CanvasRenderingContext2D): boolean {
  context.fillRect(0, 0, 1, 1);
  return context.getImageData(0, 0, 1, 1).data[3] !== 0;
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
